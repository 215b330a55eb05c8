#include "client/screens/legacy_ui/menus/menu_option_widget.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/util/text/open_utils.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/pictures/avatar_address.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/shell/app/log_out.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

namespace {

engine::Task<> Quit() {
    co_await SaveSettings();
    engine::Application::Current().Quit();
}

}  // namespace

bool MenuOptionWidget::Is(const char* element) const { return EqualsIgnoreCase(cell_.Name, element); }
bool MenuOptionWidget::IsType(const char* type) const { return EqualsIgnoreCase(cell_.Type, type); }

void MenuOptionWidget::Describe(engine::ClassBuilder<MenuOptionWidget>& type) {
    type.Base<Button>()
        .Field("tournamentNotificationTemplate", &MenuOptionWidget::tournamentNotification_)
        .Field("friendsOnlineNotificationTemplate", &MenuOptionWidget::friendsOnlineNotification_)
        .Field("inboxNotificationTemplate", &MenuOptionWidget::inboxNotification_);
}

// What it looks like

void MenuOptionWidget::Init(PopupMenuOptions& menu, const Cell& cell, float offsetX) {
    menu_ = &menu;
    cell_ = cell;
    Object().SetName(cell.Name.empty() ? "MenuOptionWidget" : cell.ElementName());
    // Only the face becomes wider, not what stands on it.
    if (auto* const place = Transform().AsRect())
        place->SetSize(place->Size() + engine::Vec2{float(std::max(0, cell.ColumnSize - 1)) * offsetX, 0});
    SetShown("SpriteAvatar", false);
    SetShown("SpriteIconCheckBox", IsType("checkbox"));
    SetShown("SpriteBand", cell.HasSpriteBand);
    ShowTitle();
    if (IsType("checkbox")) ShowCheckBox();
    if (cell.ExternalImage.empty())
        ShowFace();
    else
        ShowExternalImage();
    AddOverlay();
    if (cell.HasNotifications && !Is("notifications")) {
        badge_.Attach(*this, Badge::Corner::UpperLeft, 13);
        if (auto* scene = CurrentScene::Get()) {
            if (EqualsIgnoreCase(cell.NotificationType, "friends"))
                scene->BaseScene().OnGatherUnreadCount.push_back(
                    engine::Delegate<int()>::Of<&MenuOptionWidget::CountFriendRequests>(this));
            scene->BaseScene().UpdateNotifications();
        }
    }
    OnTouched = Callback::Of<&MenuOptionWidget::OnTap>(this);
    if (!cell.Enabled) Disable();
}

void MenuOptionWidget::SetShown(const char* child, bool isShown) {
    if (auto* object = GetChildSceneObject(child)) object->SetActive(isShown);
}

bool MenuOptionWidget::SetSpriteOf(const char* child, const std::string& sprite) {
    auto* const renderer = GetChildSprite(child);
    const auto found = engine::Application::Current().Assets().Load<const engine::Sprite>(sprite);
    if (renderer && found) renderer->SetSprite(found);
    return found != nullptr;
}

void MenuOptionWidget::ShowTitle() {
    const bool hasTitle = !cell_.Title.empty();
    const bool hasIcon = hasTitle && !IsType("checkbox") && !(Is("tournament") && !cell_.ExternalImage.empty());
    SetShown("LabelTitle", hasTitle && !(Is("tournament") && !cell_.ExternalImage.empty()));
    SetShown("SpriteIcon", hasIcon && !Is("profile"));
    const auto next = Is("changeRoom") ? IConnectionStateService::Current().GetNextAvailableHost() : std::nullopt;
    const engine::ValueList names = next ? engine::ValueList{next->Name} : engine::ValueList();
    const bool isNameless = Is("changeRoom") && !next;  // the text would have a hole
    auto* const scene = CurrentScene::Get();
    const bool leavesTable = Is("exit") && scene && scene->BaseScene().IsGame();  // in the lobby it logs out
    const std::string title = leavesTable ? "PopupEndGame.ToLobby" : "PopupMenuOptions." + cell_.Title;
    if (auto* label = GetChildLabel("LabelTitle"); label && hasTitle && !isNameless)
        label->SetText(ILocales::Current().Get(title, names));
    const bool isColored = Is("tournament") && scene && scene->HasTournamentNext();
    const std::string icon = "Metro" + (EqualsIgnoreCase(cell_.Title, "Quit") ? "Logout" : cell_.Title) + "Icon";
    const char* const looks = !cell_.Enabled ? "-disabled" : isColored ? "-color" : "";
    if (!SetSpriteOf("SpriteIcon", icon + looks)) SetSpriteOf("SpriteIcon", icon);
}

void MenuOptionWidget::ShowFace() {
    if (Is("profile")) {
        SetShown("SpriteAvatar", true);
        SetShown("SpriteBackgroundColor", false);
        const std::string face =
            AvatarAddress::Of(IGameClient::Current().GetPlayerKestrowId(), AvatarType::MediumAvatar);
        if (!face.empty()) DownloadImage(face, GetChildSceneObject("SpriteAvatar"));
        return;
    }
    const bool isBlue = cell_.Background == "blue" || IsType("checkbox");
    SetSpriteOf("SpriteBackgroundColor", !cell_.Enabled ? "MetroGrayMenuButton"
                                         : isBlue       ? "MetroBlueMenuButton"
                                                        : "MetroGreenMenuButton");
}

void MenuOptionWidget::ShowExternalImage() {
    std::string image = cell_.ExternalImage;
    const auto* scene = CurrentScene::Get();
    if (Is("tournament") && !cell_.Enabled)
        image += "-disabled";
    else if (Is("tournament") && scene && scene->HasTournamentNext())
        image += "-color";
    SetShown("SpriteBackgroundColor", false);
    ContainsEvenIfNotVisible = true;  // the picture takes the place of what is drawn on the tile's own object
    auto& picture = Object().GetOrAdd<RemoteSprite>();
    const RemoteSprite::Finished onFinished{*this, [this, &picture](bool) { picture.PutBelowOthers(); }};
    const std::string resource = "graphicsResources/mobile/common/menuMetro/" + image;
    // Without a title the picture has a text of its own, for each language.
    cell_.Title.empty() ? picture.SetSpriteLocale(resource, {}, onFinished) : picture.SetSprite(resource, onFinished);
}

void MenuOptionWidget::ShowCheckBox() {
    auto* const box = GetChildCheckBox("SpriteIconCheckBox");
    if (!box) return;
    box->UpdateSprite("Metro" + cell_.Title + "Icon");
    const auto& audio = Settings::AudioUserSettings::Current();
    if (Is("effects")) box->SetChecked(audio.IsSfxEnabled());
    if (Is("music")) box->SetChecked(audio.IsMusicEnabled());
    if (Is("chatbutton")) box->SetChecked(IMenuDestinations::Current().IsChatOn());
    const bool isKnown = Is("effects") || Is("music") || Is("chatbutton") || Is("fullscreen");
    if (!isKnown && !cell_.RemoteResource.empty())
        box->AddRemoteSprite(cell_.RemoteResource, CacheType::VersionMem, SpinnerType::Default);
}

/// In the upper right corner.
void MenuOptionWidget::AddOverlay() {
    constexpr float Inset = 13;
    const auto& original = Is("friends")         ? friendsOnlineNotification_
                           : Is("notifications") ? inboxNotification_
                           : Is("tournament")    ? tournamentNotification_
                                                 : nullptr;
    if (!original || (Is("tournament") && !cell_.Enabled)) return;
    const engine::Vec3 size = Extensions::MiscExt::GetLocalBounds(*this).size;
    engine::SceneObject& overlay = InstantiateObject(*original, &Object(), {size.x / 2 - Inset, size.y / 2 - Inset, 0});
    Extensions::MiscExt::SetSortingLayerRecursively(overlay, "Game popups");
}

int MenuOptionWidget::CountFriendRequests() {
    const int requests = IMenuDestinations::Current().FriendRequests();
    badge_.SetCount(requests);
    return requests;
}

// What it does

void MenuOptionWidget::OnTap(Button&) {
    static const std::pair<const char*, void (*)(MenuOptionWidget&)> types[] = {
        {"checkbox", [](MenuOptionWidget& tile) { tile.ToggleCheckBox(); }},
        {"popup", [](MenuOptionWidget& tile) { tile.OpenPopup(); }},
        {"knock_campaign",
         [](MenuOptionWidget& tile) { ICampaigns::Current().KnockDecisionPoint(tile.cell_.DecisionPoint); }},
        {"zendesk", [](MenuOptionWidget&) { IMenuDestinations::Current().OpenHelpDesk(); }},
        {"minigame",
         [](MenuOptionWidget& tile) { IMenuDestinations::Current().OpenMinigame(tile.cell_.DefaultValue); }},
        {"link", [](MenuOptionWidget& tile) { tile.OpenUrl(true); }},
        {"link_external", [](MenuOptionWidget& tile) { tile.OpenUrl(false); }},
        {"link_store",
         [](MenuOptionWidget& tile) {
             if (!tile.cell_.Link.empty()) Utils::OpenAppStore(tile.cell_.Link);
         }},
        {"widget",
         [](MenuOptionWidget& tile) {
             if (tile.Is("tournament")) IMenuDestinations::Current().OpenTournament();
         }},
        {"action", [](MenuOptionWidget& tile) { tile.LaunchAction(); }}};
    for (const auto& [type, run] : types)
        if (cell_.Type == type) return run(*this);
}

void MenuOptionWidget::ToggleCheckBox() {
    auto* const box = GetChildCheckBox("SpriteIconCheckBox");
    if (!box || cell_.Name.empty()) return;
    box->ToggleChecked();
    auto* const audio = Settings::AudioUserSettings::Instance();
    if (audio && Is("effects")) audio->SetSfxEnabled(box->IsChecked());
    if (audio && Is("music")) audio->SetMusicEnabled(box->IsChecked());
    if (Is("chatbutton")) IMenuDestinations::Current().SetChatOn(box->IsChecked());
}

void MenuOptionWidget::OpenPopup() {
    const std::string name = cell_.ElementName();
    auto* const scene = CurrentScene::Get();
    if (name == "credits_store") return IStore::Current().OpenWithCurrency(CurrencyType::Credits);
    if (name == "coins_store") return IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    if (name == "more_games") return RequestMoreGames();
    if (name == "profile" && scene) return scene->OpenPlayerProfile(IGameClient::Current().GetPlayerKestrowId());
    if (name == "notifications" && scene) return scene->OpenInbox();
    if (!name.empty()) IMenuDestinations::Current().Open(name);
    if (name == "friends" && menu_) menu_->Close();
}

void MenuOptionWidget::RequestMoreGames() {
    const auto& project = IProjectSettings::Current();
    const std::string url = project.GetGameHost() + "/home/game/otherGames";
    KWLog::L(CommonLogCategories::UI)("MoreGame URL: {0}", url);
    // The tile is gone by the time of the answer if the menu was closed; nobody wants it then.
    const HTTPClient::Completion onAnswer(*this, [url](const WebResponse& response) {
        if (response.HasError())
            KWLog::E(CommonLogCategories::UI)("Error requesting other games. Url: {0} Error: {1}", url,
                                              response.Error());
        else if (const auto& games = response.GetResultArray())
            IMenuDestinations::Current().OpenMoreGames(*games);
    });
    if (auto* http = HTTPClient::Instance())
        http->Get(url, {{"environment", project.GetEnvironmentLabel()}}, onAnswer, 60);
}

void MenuOptionWidget::OpenUrl(bool inWebView) {
    if (cell_.Link.empty()) return;
    const std::string url = ILocales::Current().Get(cell_.Link);
    if (!inWebView) return Utils::OpenInBrowser(url);
    if (!menu_) return;
    menu_->OnPreDestroy += Popup::Callback::Free([url](Popup&) { Utils::OpenInWebView(url); });
    menu_->Close();
}

void MenuOptionWidget::LaunchAction() {
    const std::string name = cell_.ElementName();
    if (name == "exit") {
        auto* const scene = CurrentScene::Get();
        if (scene && scene->BaseScene().IsGame()) {
            ICampaigns::Current().ForgetLastShown();
            scene->OnBackButtonPressed();
        } else {
            AskToLogOut(*this);
        }
    } else if (name == "changeroom") {
        ChangeRoom();
    } else if (name == "quit") {
        Ask("PopupGeneric.Exit", engine::Delegate<void()>::Free([] { Quit(); }));
    } else if (name == "backtoguest") {
        Ask("PopupGeneric.BackToGuest", engine::Delegate<void()>::Free([] { LogOut(); }));
    }
}

void MenuOptionWidget::ChangeRoom() {
    const auto host = IConnectionStateService::Current().GetNextAvailableHost();
    if (!host) return;
    IConnectionStateService::Current().MigrateHost(host->Id, {*this, [this](bool success) {
                                                                  if (success && menu_) menu_->Close();
                                                              }});
}

void MenuOptionWidget::Ask(const char* question, engine::Delegate<void()> onAccept) {
    ShowDialog("", question, OnResult::Free([onAccept](DialogResult result) {
                   if (result == DialogResult::Accept) onAccept();
               }));
}

}  // namespace KestrowLib
