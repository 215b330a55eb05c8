#include "client/settings/options/game_settings_popup.h"

#include "client/core/neighbours/i_campaigns.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/settings/options/audio_user_settings.h"
#include "client/settings/project/build_time_settings.h"
#include "client/settings/project_settings.h"
#include "client/settings/server/tandrel_rudivirod_game_settings.h"
#include "client/util/text/open_utils.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/audio/audio.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::RectTransform;
using engine::SceneObject;
using KestrowLib::ICampaigns;
using KestrowLib::ILocales;
using KestrowLib::Settings::AudioUserSettings;

constexpr const char* TERMS_URL = "system.tos.url";
constexpr const char* PRIVACY_URL = "system.privacy.url";

constexpr float Gap = 14;  ///< between two buttons
constexpr float OpenSeconds = 0.18f, CloseSeconds = 0.12f;

/// A text in the player's language, or in English while there are no string tables.
std::string Localize(const std::string& key, const char* english) {
    const ILocales& locales = ILocales::Current();
    return locales.HasKey(key) ? locales.Get(key) : english;
}

void PlaySound(const char* name) { engine::Application::Current().Get<engine::Audio>().Play(name); }

/// One below the other; answers how high they are together.
float Stack(SceneObject& list) {
    float height = 0;
    for (const auto& child : list.Children()) {
        auto* place = dynamic_cast<RectTransform*>(&child->Transform());
        if (!place || !child->IsActive()) continue;
        place->SetAnchoredPosition({0, -height});
        height += place->Size().y + Gap;
    }
    return height;
}

bool HasCampaigns() { return ICampaigns::HasCurrent(); }
bool HasTerms() { return ILocales::Current().HasKey(TERMS_URL); }
bool HasPrivacy() { return ILocales::Current().HasKey(PRIVACY_URL); }
bool Always() { return true; }

}  // namespace

struct GameSettingsPopup::Button {
    const char* uid;
    const char* caption;  ///< none: it says by itself what it does
    void (GameSettingsPopup::*onTap)();
    bool (*leadsSomewhere)();
};

const GameSettingsPopup::Button GameSettingsPopup::Buttons[] = {
    {"sound", nullptr, &GameSettingsPopup::OnSoundButtonClicked, Always},
    {"music", nullptr, &GameSettingsPopup::OnMusicButtonClicked, Always},
    {"help", "Help", &GameSettingsPopup::OnHelpButtonClicked, HasCampaigns},
    {"support", "Support", &GameSettingsPopup::OnSupportButtonClicked, HasCampaigns},
    {"follow", "Follow us", &GameSettingsPopup::OnFollowButtonClicked, HasCampaigns},
    {"tos", "Terms of use", &GameSettingsPopup::OnTosButtonClicked, HasTerms},
    {"privacy", "Privacy", &GameSettingsPopup::OnPrivacyButtonClicked, HasPrivacy},
};

void GameSettingsPopup::Describe(engine::ClassBuilder<GameSettingsPopup>& type) {
    using Self = GameSettingsPopup;
    type.Base<Actor>()
        .Field("group", &Self::group_)
        .Field("shade", &Self::shade_)
        .Field("card", &Self::card_)
        .Field("close", &Self::close_)
        .Field("topSettingsButtons", &Self::topSettingsButtons_)
        .Field("mainSettingsButtons", &Self::mainSettingsButtons_)
        .Field("soundButton", &Self::soundButton_)
        .Field("musicButton", &Self::musicButton_)
        .Field("gameVersionText", &Self::gameVersionText_)
        .Field("playerIdText", &Self::playerIdText_);
}

void GameSettingsPopup::OnStart() {
    Actor::OnStart();
    const auto& audio = AudioUserSettings::Current();
    EnableSoundButton(audio.IsSfxEnabled());
    EnableMusicButton(audio.IsMusicEnabled());
    close_->OnTap(engine::Delegate<void()>::Of<&GameSettingsPopup::Exit>(this));

    const auto& settings = Domain::TandrelRudivirodGameSettings::Current();
    ArrangeButtons(*topSettingsButtons_, settings.TopSettings);
    ArrangeButtons(*mainSettingsButtons_, settings.MainSettings);
    BindButtons();
    ShowInfo();
    FitCard();

    group_->SetAlpha(0);
    engine::FadeTo(*group_, 1, OpenSeconds);
    card_->SetLocalScale({0.9f, 0.9f, 1});
    engine::ScaleTo(*card_, {1, 1, 1}, OpenSeconds).SetEase(engine::Ease::OutBack);
}

void GameSettingsPopup::ArrangeButtons(SceneObject& list, const ButtonSettings& settings) {
    if (settings.empty()) return;  // no server has spoken yet: the player still needs the switches
    for (const auto& button : list.Children()) button->SetActive(false);
    for (std::size_t i = 0; i < settings.size(); ++i) {
        SceneObject* const button = list.FindChild(settings[i].UId);
        if (!button) continue;
        button->SetActive(settings[i].Enabled);
        button->SetSiblingIndex(i);
    }
}

void GameSettingsPopup::BindButtons() {
    for (const Button& known : Buttons) {
        SceneObject* button = topSettingsButtons_->FindChild(known.uid);
        if (!button) button = mainSettingsButtons_->FindChild(known.uid);
        if (!button) continue;
        if (!known.leadsSomewhere()) button->SetActive(false);
        if (known.caption) button->FindChild("Label")->Get<engine::TextRenderer>()->SetText(known.caption);
        button->GetOrAdd<engine::TapButton>().OnTap({*this, [this, onTap = known.onTap] {
                                                         PlaySound("button_press");
                                                         (this->*onTap)();
                                                     }});
    }
}

void GameSettingsPopup::ShowInfo() {
    gameVersionText_->SetText(KestrowLib::ProjectSettings::GetBundleVersion() + " (" +
                              std::to_string(KestrowLib::Settings::BuildSettings::Current().BuildNumber) + ")");
    const std::int64_t player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
    playerIdText_->SetText(player > 0 ? Localize("Generic.UserID", "Player") + " " + std::to_string(player) : "");
}

/// Around the buttons that are shown.
void GameSettingsPopup::FitCard() {
    const float rest = card_->SizeDelta().y;
    const float top = Stack(*topSettingsButtons_);
    auto& main = dynamic_cast<RectTransform&>(mainSettingsButtons_->Transform());
    main.SetAnchoredPosition(main.AnchoredPosition() - engine::Vec2{0, top});
    card_->SetSizeDelta({card_->SizeDelta().x, rest + top + Stack(*mainSettingsButtons_)});
}

void GameSettingsPopup::Frame() {
    if (engine::Application::Current().Get<engine::Input>().WentDown(engine::Key::Escape)) Exit();
}

void GameSettingsPopup::Tapped(const engine::TouchEvent& event) {
    if (event.area && &event.area->Object() == shade_.Get()) Exit();
}

void GameSettingsPopup::Exit() {
    if (!group_->IsInteractable()) return;
    ToggleButtonsInteraction(false);
    PlaySound("panel_close");
    engine::FadeTo(*group_, 0, CloseSeconds).OnComplete([this] {
        engine::Application::Current().Scenes().Unload(*Object().Scene());
    });
}

void GameSettingsPopup::EnableSoundButton(bool value) {
    soundButton_->Show(value,
                       value ? Localize("Settings.SoundOn", "Sound on") : Localize("Settings.SoundOff", "Sound off"));
}

void GameSettingsPopup::EnableMusicButton(bool value) {
    musicButton_->Show(value,
                       value ? Localize("Settings.MusicOn", "Music on") : Localize("Settings.MusicOff", "Music off"));
}

void GameSettingsPopup::OnSoundButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetSfxEnabled(!audio->IsSfxEnabled());
    EnableSoundButton(audio->IsSfxEnabled());
}

void GameSettingsPopup::OnMusicButtonClicked() {
    auto* const audio = AudioUserSettings::Instance();
    if (!audio) return;
    audio->SetMusicEnabled(!audio->IsMusicEnabled());
    EnableMusicButton(audio->IsMusicEnabled());
}

void GameSettingsPopup::OnHelpButtonClicked() {
    ICampaigns::Current().KnockDecisionPoint("HELP", {{"help_name", "game_options"}});
}
void GameSettingsPopup::OnSupportButtonClicked() { ICampaigns::Current().KnockDecisionPoint("CONTACT_SUPPORT"); }
void GameSettingsPopup::OnFollowButtonClicked() {
    ICampaigns::Current().KnockDecisionPoint("SOCIAL_NETWORK_FOLLOW_US");
}
void GameSettingsPopup::OnTosButtonClicked() { KestrowLib::Utils::OpenInBrowser(ILocales::Current().Get(TERMS_URL)); }
void GameSettingsPopup::OnPrivacyButtonClicked() {
    KestrowLib::Utils::OpenInBrowser(ILocales::Current().Get(PRIVACY_URL));
}

}  // namespace TandrelRudivirod::Presentation
