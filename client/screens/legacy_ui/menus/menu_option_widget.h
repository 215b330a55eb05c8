#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/servers/settings/server/menu_metro_server_settings.h"

namespace KestrowLib {

class PopupMenuOptions;

/// A tile of the options menu: it looks, and does when it is tapped, what the server says. Its parts are the children
/// "SpriteBackgroundColor", "LabelTitle", "SpriteIcon", "SpriteIconCheckBox" and "SpriteAvatar". The templates say what
/// lies on the tiles for tournaments, friends and messages.
class MenuOptionWidget : public Button {
public:
    using Cell = Settings::MetroPropertiesCellHash;

    static void Describe(engine::ClassBuilder<MenuOptionWidget>& type);

    /// `offsetX` is the distance of two columns.
    void Init(PopupMenuOptions& menu, const Cell& cell, float offsetX);

    /// Its check box only shows.
    UITypes::InputHandlers GenerateInputList() override { return {}; }

private:
    void ShowTitle();
    void ShowFace();
    void ShowExternalImage();
    void ShowCheckBox();
    void AddOverlay();
    /// False, and no change, without such a sprite.
    bool SetSpriteOf(const char* child, const std::string& sprite);
    void SetShown(const char* child, bool isShown);
    int CountFriendRequests();

    void OnTap(Button&);
    void ToggleCheckBox();
    void OpenPopup();
    void RequestMoreGames();
    void OpenUrl(bool inWebView);
    void LaunchAction();
    void ChangeRoom();
    void Ask(const char* question, engine::Delegate<void()> onAccept);

    bool Is(const char* element) const;
    bool IsType(const char* type) const;

    std::shared_ptr<const engine::SceneObject> tournamentNotification_, friendsOnlineNotification_, inboxNotification_;
    Cell cell_;
    engine::Ref<PopupMenuOptions> menu_;
    Badge badge_;
};

}  // namespace KestrowLib
