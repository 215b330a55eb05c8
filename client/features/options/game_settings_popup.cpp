#include "client/features/options/game_settings_popup.h"

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/features/lobby/doors.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"
#include "client/shell/app/log_out.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::SceneObject;
using KestrowLib::Doors;
using KestrowLib::IAdminMenu;
using KestrowLib::ICampaigns;
using KestrowLib::IConnectionStateService;
using KestrowLib::IGameClient;
using KestrowLib::ILocales;

constexpr const char* TERMS_URL = "system.tos.url";
constexpr const char* PRIVACY_URL = "system.privacy.url";

constexpr float OpenSeconds = 0.18f, CloseSeconds = 0.12f;

bool HasAnswer(const char* door) { return ICampaigns::HasCurrent() || Doors::Current().IsThere(door); }

/// Campaigns also know what to do when they have nothing to say.
void Ask(const char* decisionPoint, const engine::Table& data, const char* door) {
    if (ICampaigns::HasCurrent())
        ICampaigns::Current().KnockDecisionPoint(decisionPoint, data);
    else
        Doors::Current().Open(door);
}

}  // namespace

void GameSettingsPopup::Describe(engine::ClassBuilder<GameSettingsPopup>& type) {
    using Self = GameSettingsPopup;
    type.Base<OptionsPopup>()
        .Field("topSettingsButtons", &Self::topSettingsButtons_)
        .Field("mainSettingsButtons", &Self::mainSettingsButtons_)
        .Field("accountButtons", &Self::accountButtons_)
        .Field("gameVersionText", &Self::gameVersionText_)
        .Field("playerIdText", &Self::playerIdText_);
}

void GameSettingsPopup::OnStart() {
    OptionsPopup::OnStart();
    const auto& settings = Domain::TandrelRudivirodGameSettings::Current();
    ArrangeButtons(*topSettingsButtons_, settings.TopSettings);
    ArrangeButtons(*mainSettingsButtons_, settings.MainSettings);
    BindButtons();
    ShowInfo();
    FitCard({topSettingsButtons_.Get(), mainSettingsButtons_.Get(), accountButtons_.Get()});

    group_->SetAlpha(0);
    engine::FadeTo(*group_, 1, OpenSeconds);
    const engine::Vec3 scale = card_->LocalScale();
    card_->SetLocalScale(scale * 0.9f);
    engine::ScaleTo(*card_, scale, OpenSeconds).SetEase(engine::Ease::OutBack);
}

engine::Tween GameSettingsPopup::Outro() { return engine::FadeTo(*group_, 0, CloseSeconds); }

void GameSettingsPopup::ArrangeButtons(SceneObject& list, const ButtonSettings& settings) {
    for (const auto& button : list.Children()) button->SetActive(false);
    for (std::size_t i = 0; i < settings.size(); ++i) {
        SceneObject* const button = list.FindChild(settings[i].UId);
        if (!button) continue;
        button->SetActive(settings[i].Enabled);
        button->SetSiblingIndex(i);
    }
}

SceneObject* GameSettingsPopup::FindButton(const std::string& uid) const {
    for (const auto& list : {topSettingsButtons_, mainSettingsButtons_, accountButtons_})
        if (SceneObject* const button = list->FindDescendant(uid)) return button;
    return nullptr;
}

void GameSettingsPopup::BindButtons() {
    using Self = GameSettingsPopup;
    const bool hasCampaigns = ICampaigns::HasCurrent();
    const bool isAdmin = IGameClient::Current().IsPlayerAdmin() && IAdminMenu::HasCurrent();
    const bool canMerge =
        IConnectionStateService::Current().HasAccounts() && !IConnectionStateService::Current().IsLoggedWithFacebook();
    const ILocales& locales = ILocales::Current();

    Bind(FindButton("help"), "Settings.Help", HasAnswer("help"), OnTap::Of<&Self::OnHelpButtonClicked>(this));
    Bind(FindButton("support"), "Settings.Support", HasAnswer("support"),
         OnTap::Of<&Self::OnSupportButtonClicked>(this));
    Bind(FindButton("follow"), "Settings.FollowUs", hasCampaigns, OnTap::Of<&Self::OnFollowButtonClicked>(this));
    Bind(FindButton("facebook"), "Settings.ConnectAccount", canMerge, OnTap::Of<&Self::OnFbButtonClicked>(this));
    Bind(FindButton("tos"), "Settings.Terms", locales.HasKey(TERMS_URL), OnTap::Of<&Self::OnTosButtonClicked>(this));
    Bind(FindButton("privacy"), "Settings.Privacy", locales.HasKey(PRIVACY_URL),
         OnTap::Of<&Self::OnPrivacyButtonClicked>(this));
    Bind(FindButton("admin"), "Settings.Admin", isAdmin, OnTap::Of<&Self::OnAdminButtonClicked>(this));
    Bind(FindButton("logout"), "Settings.LogOut", IConnectionStateService::Current().HasAccounts(),
         OnTap::Of<&Self::OnLogOutButtonClicked>(this));
}

void GameSettingsPopup::ToggleButtonsInteraction(bool interactable) {
    for (const char* uid : {"facebook", "music", "sound", "tos", "privacy", "logout"})
        if (SceneObject* const button = FindButton(uid))
            button->Get<engine::TapButton>()->SetInteractable(interactable);
}

void GameSettingsPopup::ShowInfo() {
    gameVersionText_->SetText(KestrowLib::ProjectSettings::GetBundleVersion() + "(" +
                              std::to_string(KestrowLib::Settings::BuildSettings::Current().BuildNumber) + ")");
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    playerIdText_->SetText(player > 0 ? ILocales::Current().Get("Generic.UserID") + " " + std::to_string(player) : "");
}

void GameSettingsPopup::OnHelpButtonClicked() { Ask("HELP", {{"help_name", "game_options"}}, "help"); }
void GameSettingsPopup::OnSupportButtonClicked() { Ask("CONTACT_SUPPORT", {}, "support"); }
void GameSettingsPopup::OnFollowButtonClicked() {
    ICampaigns::Current().KnockDecisionPoint("SOCIAL_NETWORK_FOLLOW_US");
}
void GameSettingsPopup::OnTosButtonClicked() { KestrowLib::Settings::WebPageSettings::OpenMakerPage(TERMS_URL); }
void GameSettingsPopup::OnPrivacyButtonClicked() { KestrowLib::Settings::WebPageSettings::OpenMakerPage(PRIVACY_URL); }
void GameSettingsPopup::OnAdminButtonClicked() { IAdminMenu::Current().Open(true, true); }

void GameSettingsPopup::OnLogOutButtonClicked() { KestrowLib::AskToLogOut(*this); }

void GameSettingsPopup::OnFbButtonClicked() {
    ToggleButtonsInteraction(false);
    // Whoever has closed the options meanwhile has the new account all the same, or hears why not.
    const auto onMerged = [self = engine::Ref<GameSettingsPopup>(this)] {
        if (self) self->Exit();
        IGameClient& gameClient = IGameClient::Current();
        gameClient.RequestUserVariables(gameClient.GetPlayerKestrowId());
        KestrowLib::ITraveler::Current().TravelToScene("RecoverLobbyHelper");
    };
    const auto onFailed = [self = engine::Ref<GameSettingsPopup>(this)](const KestrowLib::RequestError& error) {
        if (self) self->ToggleButtonsInteraction(true);
        IConnectionStateService::Current().NotifyError(error);
    };
    IConnectionStateService::Current().MergeToFacebook(engine::Delegate<void()>::Free(onMerged),
                                                       IConnectionStateService::OnFailed::Free(onFailed));
}

}  // namespace TandrelRudivirod::Presentation
