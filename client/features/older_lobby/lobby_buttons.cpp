#include "client/features/older_lobby/lobby_buttons.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/lobby/doors.h"
#include "client/match/frame/buttons/buttons_preferences.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/screens/legacy_ui/menus/menu_metro_button.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {

namespace LobbyExt = Extensions::MiscExt;

// With the options menu

void LobbyMenuMetroButton::Describe(engine::ClassBuilder<LobbyMenuMetroButton>& type) { type.Base<LobbyButton>(); }

void LobbyMenuMetroButton::OnStart() {
    LobbyButton::OnStart();
    if (!OnTouched) {  // the backend has nothing to say about it
        Settings::ButtonComponent menu;
        menu.Visible = true;
        menu.GameUIComponentActionType = Settings::ButtonComponent::ActionType::COMMAND;
        Init(menu);
    }
    badge_.Attach(*this, Badge::Corner::UpperRight, 15);
    if (auto* scene = CurrentScene::Get()) {
        scene->BaseScene().OnGatherUnreadCount.push_back(
            engine::Delegate<int()>::Of<&LobbyMenuMetroButton::UpdateNotificationCount>(this));
        scene->BaseScene().UpdateNotifications();
    }
    if (RoomInfo::Current().HidesButtons()) Object().SetActive(false);
}

void LobbyMenuMetroButton::LaunchCommand() {
    LobbyButton::LaunchCommand();
    MenuMetroButton::ToggleMenu(*this);
}

int LobbyMenuMetroButton::UpdateNotificationCount() {
    const int requests = IMenuDestinations::Current().FriendRequests();
    badge_.SetCount(requests);
    return requests;
}

// One that lies over another

void GenericLobbyButton::Describe(engine::ClassBuilder<GenericLobbyButton>& type) { type.Base<Button>(); }

void GenericLobbyButton::OnAwake() {
    Button::OnAwake();
    UseMaxBounds = ContainsEvenIfNotVisible = true;  // it is its picture that is seen
    Transform().SetLocalScale({0, 0, 1});
}

void GenericLobbyButton::Configure(const engine::Table& parameters, engine::SceneObject* objToOverride) {
    if (!objToOverride) return;
    parameters_ = parameters;
    covered_ = objToOverride;
    const engine::Vec3 place = objToOverride->Transform().Position();
    Object().SetParent(objToOverride->Parent());
    Transform().SetPosition({place.x + float(LobbyExt::GetInt(parameters, "offsetX")),
                             place.y + float(LobbyExt::GetInt(parameters, "offsetY")), 0});
    if (const auto* const area = objToOverride->Transform().AsRect())
        Object().MakeTransform<engine::RectTransform>().SetSize(area->Size());
    OnTouched = Callback::Of<&GenericLobbyButton::OnTap>(this);

    auto& picture = Object().GetOrAdd<RemoteSprite>();
    const std::string image = LobbyExt::GetString(parameters, "imageToUse");
    const auto onPicture = RemoteSprite::Finished::Of<&GenericLobbyButton::OnPicture>(this);
    if (LobbyExt::GetBool(parameters, "localizedImage"))
        picture.SetSpriteLocale("graphicsResources/mobile/common/lobbyButtons/" + image,
                                ILocales::Current().LocaleCode(), onPicture);
    else
        picture.SetSprite("graphicsResources/mobile/common/menuMetro/" + image, onPicture);
}

void GenericLobbyButton::OnPicture(bool success) {
    if (!success) return;
    LobbyExt::SetActive(covered_, false);
    RunAction(NodeActionScaleTo::Create(0.5f, 1)->SetInterpolator(Interpolator::BounceOutInst));
}

void GenericLobbyButton::OnTap(Button&) {
    const std::string type = LobbyExt::GetString(parameters_, "type");
    const std::string url = LobbyExt::GetString(parameters_, "url");
    IMenuDestinations& destinations = IMenuDestinations::Current();
    if (type == "link" && !url.empty()) {
        const std::string address = ILocales::Current().Get(url);
        if (address.starts_with("https://") || address.starts_with("http://")) Utils::OpenInWebView(address);
    } else if (type == "lobbyPlay") {
        ICampaigns::Current().KnockDecisionPoint("LOBBY_PLAY", parameters_);
    } else if (type == "lobbyOffer") {
        ICampaigns::Current().KnockDecisionPoint("OPEN_OFFERS_LOBBY", parameters_);
    } else if (type == "inviteFriends") {
        Doors::Current().Open("invite");
    } else if (type == "tournament") {
        destinations.OpenTournament();
    } else if (type == "friendsAndMatches") {
        IFriends::Current().ShowList();
    } else if (type == "matchListing") {
        IPopups::Current().Open({.popup = "PopupMatchListing", .unique = true});
    } else if (type == "store") {
        destinations.Open("store_webview");
    }
}

// The column at the side

void LobbyButtonsManager::Describe(engine::ClassBuilder<LobbyButtonsManager>& type) { type.Base<Node>(); }

void LobbyButtonsManager::Configure(const engine::Table& content, engine::SceneObject*) {
    Init(LobbyExt::GetBool(content, "newbie"));
}

void LobbyButtonsManager::Init(bool newbie) {
    const auto& options = Settings::DefaultGameServerSettings::Current().Options.LobbyButtons;
    const auto& variants = newbie ? options.Newbie : options.Normal;
    const UserVariables* const player = IGameClient::Current().PlayerVariables();
    const std::int32_t group = player ? player->GetTestANIndex(std::int32_t(variants.size())) : 0;
    std::vector<std::string> names;
    if (!variants.empty()) names = variants[std::size_t(std::max(group, 0))].Buttons;
    std::erase(names, "Community");

    buttons_.clear();
    for (const std::string& name : names)
        if (auto* button = GetChildSceneObject("Button" + name)) buttons_.emplace_back(button);
    for (const auto& child : std::vector(Object().Children())) child->SetActive(false);
    for (const auto& button : buttons_) {
        button->SetActive(true);
        button->SetParent(nullptr, true);
        button->SetParent(&Object(), true);  // the grid follows the order of the children
        button->Transform().SetLocalScale({1, 1, 1});
    }
    GridLayout& grid = Object().GetOrAdd<GridLayout>();
    grid.MaxCols = 1;
    grid.Layout();
    ConfigureOffers();
}

engine::Task<> LobbyButtonsManager::ConfigureOffers() {
    if (Object().GetAllInTree<LobbyButton>().empty()) co_return;
    std::vector<Settings::ButtonComponent> components;
    try {
        const auto zone = ButtonsPreferencesManager::GameUIZones::LOBBY;
        const Settings::ButtonsConfiguration found = co_await ButtonsPreferencesManager::GetButtonsConfiguration(zone);
        components = found.Components;
    } catch (const std::exception& error) {  // they do what they do by themselves
        KWLog::E(CommonLogCategories::UI)("The buttons of the lobby can't be configured: {0}", error.what());
    }
    for (LobbyButton* const button : Object().GetAllInTree<LobbyButton>()) {
        const auto isOfButton = [button](const Settings::ButtonComponent& component) {
            return LobbyExt::GetString(component.JsonHash, "button") == button->Object().Name();
        };
        const auto found = std::ranges::find_if(components, isOfButton);
        Settings::ButtonComponent own;
        own.Visible = true;
        own.GameUIComponentActionType = Settings::ButtonComponent::ActionType::COMMAND;
        button->Init(found == components.end() ? own : *found);
    }
}

// The player

void LobbyUserAvatarWidget::Describe(engine::ClassBuilder<LobbyUserAvatarWidget>& type) {
    type.Base<UserAvatarWidget>();
}

void LobbyUserAvatarWidget::SetAvatar(Avatar& thumb) {
    thumb.InitImage(IGameClient::Current().GetPlayerKestrowId(),
                    {.scale = 0.75f,
                     .scaleDefault = 0.75f,
                     .position = {2.7f, 2.7f, 0},
                     .sortingLayerName = LobbyExt::GetSortingLayer(thumb),
                     .sortingOrder = LobbyExt::GetSortingOrder(thumb) - 1});
}

}  // namespace KestrowLib
