/*
 * Fills the options card that slides in from the right and carries out what its buttons ask for.
 * OnStart lets the base start first, then binds the buttons and lists the hosts; the card is
 * fitted after that, because both steps decide which entries are visible. The entrance shifts the
 * card out by its own width and slides it back, and Outro slides it out again.
 */
#include "client/features/options/popup_configuration.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/options/configurable_button.h"
#include "client/servers/net/users/currency_type.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/log_out.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"

namespace TandrelRudivirod::Presentation {
namespace {

using KestrowLib::IAdminMenu;
using KestrowLib::IConnectionStateService;
using KestrowLib::ILocales;
using KestrowLib::IMessages;
using KestrowLib::IPopups;
using KestrowLib::IStore;

constexpr const char* HELP_URL = "game.url_help";
constexpr const char* HOW_TO_PLAY_URL = "game.url_howto";

constexpr float SlideSeconds = 0.33f;
constexpr float FoldTurn = -180;  ///< degrees: the arrow shows where the card goes

// Asks for the popups first, so the locales aren't consulted when there are none. A no to either
// question hides the button, through Bind.
bool HasPage(const char* url) { return IPopups::HasCurrent() && ILocales::Current().HasKey(url); }
void OpenPage(const char* url) { KestrowLib::Utils::OpenInWebView(ILocales::Current().Get(url)); }

}  // namespace

void PopupConfiguration::Describe(engine::ClassBuilder<PopupConfiguration>& type) {
    using Self = PopupConfiguration;
    type.Base<OptionsPopup>()
        .Field("buttons", &Self::buttons_)
        .Field("hosts", &Self::hosts_)
        .Field("fold", &Self::fold_)
        .Field("version", &Self::version_)
        .Field("host", &Self::host_)
        .Field("currentHost", &Self::currentHost_);
}

void PopupConfiguration::OnStart() {
    OptionsPopup::OnStart();
    BindButtons();
    ShowHosts();
    version_->SetText(KestrowLib::ProjectSettings::GetGameVersionLabel());
    FitCard({buttons_.Get(), hosts_.Get()});

    group_->SetAlpha(0);
    engine::FadeTo(*group_, 1, SlideSeconds);
    const float width = card_->Size().x;
    // Moved out before the tween begins: a card that rests at x = 100 and is 400 wide starts at
    // 500, and Slide(-400) brings it back to 100.
    card_->SetAnchoredPosition(card_->AnchoredPosition() + engine::Vec2{width, 0});
    Slide(-width);
}

// The way counts from where the card is at the moment of the call, not from a fixed resting place.
// The arrow turns alongside, and only the tween of the card is returned.
engine::Tween PopupConfiguration::Slide(float way) {
    engine::RotateBy(*fold_, FoldTurn, SlideSeconds);
    return engine::MoveAnchoredTo(*card_, card_->AnchoredPosition() + engine::Vec2{way, 0}, SlideSeconds)
        .SetEase(engine::Ease::OutCubic);
}

// The fade isn't returned, but it takes the same SlideSeconds as the slide, so waiting for the
// slide covers both.
engine::Tween PopupConfiguration::Outro() {
    engine::FadeTo(*group_, 0, SlideSeconds);
    return Slide(card_->Size().x);
}

void PopupConfiguration::BindButtons() {
    const auto& connection = IConnectionStateService::Current();
    const bool hasConnection = connection.HasAccounts();
    // HasCurrent belongs to the condition because the tap handler below calls
    // IAdminMenu::Current() without asking again.
    const bool isAdmin = KestrowLib::IGameClient::Current().IsPlayerAdmin() && IAdminMenu::HasCurrent();
    const auto bind = [this](const char* name, const char* captionKey, bool leadsSomewhere, OnTap onTap) {
        Bind(buttons_->FindChild(name), captionKey, leadsSomewhere, std::move(onTap));
    };
    bind("ButtonHelp", "Settings.Help", HasPage(HELP_URL), OnTap::Free([] { OpenPage(HELP_URL); }));
    bind("ButtonHowToPlay", "Settings.HowToPlay", HasPage(HOW_TO_PLAY_URL),
         OnTap::Free([] { OpenPage(HOW_TO_PLAY_URL); }));
    bind("ButtonMoreCoins", "Settings.MoreCoins", IStore::HasCurrent(),
         OnTap::Of<&PopupConfiguration::OnMoreCoins>(this));
    bind("ButtonFbMatch", "Settings.ConnectAccount", hasConnection && !connection.IsLoggedWithFacebook(),
         OnTap::Of<&PopupConfiguration::OnFbMatch>(this));
    bind("ButtonAdminMenu", "Settings.Admin", isAdmin, OnTap::Free([] { IAdminMenu::Current().Open(true); }));
    bind("ButtonLogout", "Settings.LogOut", hasConnection, OnTap::Of<&PopupConfiguration::OnLogout>(this));
}

void PopupConfiguration::OnMoreCoins() {
    Exit();
    IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins);
}

void PopupConfiguration::OnFbMatch() {
    IConnectionStateService::Current().MergeToFacebook({}, {});
    Exit();
}

/// The scene of a match asks by itself, and says what it costs.
void PopupConfiguration::OnLogout() {
    auto* const scene = KestrowLib::CurrentScene::Get();
    // Without a scene, or in one that isn't a game, the question is asked here and Exit isn't
    // called.
    if (!scene || !scene->BaseScene().IsGame()) return KestrowLib::AskToLogOut(*this);
    Exit();
    scene->ExitGame(true);
}

void PopupConfiguration::ShowHosts() {
    const auto hosts = IConnectionStateService::Current().GetAvailableHosts();
    // A single host leaves nothing to choose, so the list shows from two on and isn't filled
    // otherwise.
    hosts_->SetActive(hosts.size() > 1);
    if (!hosts_->IsActive()) return;
    for (const KestrowLib::HostItem& host : hosts) {
        auto& button = KestrowLib::IOC::ActiveContainer::Instantiate(host_, hosts_.Get(), {}, true, false);
        if (host.IsCurrentHost()) button.Get<engine::SpriteRenderer>()->SetSprite(currentHost_);
        button.Get<ConfigurableButton>()->SetText(host.Name);
        // The handler takes a copy of host, since the list it comes from is a local that is gone
        // when the tap comes.
        Bind(&button, "", true, {*this, [this, host] { OnHostChosen(host); }});
    }
}

void PopupConfiguration::OnHostChosen(const KestrowLib::HostItem& host) {
    // Choosing the host already in use gives a neutral message, starts no migration and leaves the
    // popup open.
    if (host.IsCurrentHost())
        return IMessages::Current().ShowMessage(
            ILocales::Current().Get("PopupConfiguration.MigrateSameServer", {host.Name}),
            KestrowLib::FeedbackType::Neutral);
    IConnectionStateService::Current().MigrateHost(
        host.Id, engine::Delegate<void(bool)>::Of<&PopupConfiguration::OnMigrationFinished>(this));
}

// The popup closes whether or not the move succeeded; a failure adds the message afterwards.
void PopupConfiguration::OnMigrationFinished(bool success) {
    Exit();
    if (!success)
        IMessages::Current().ShowMessage(ILocales::Current().Get("PopupConfiguration.RoomNotAvailable"),
                                         KestrowLib::FeedbackType::Error);
}

}  // namespace TandrelRudivirod::Presentation
