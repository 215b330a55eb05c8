#pragma once

#include <optional>

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/community/profile/player_face.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"

namespace engine {
class GameServerObject;
}

namespace KestrowLib {

/// Somebody who plays here.
class WelcomeFriendWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<WelcomeFriendWidget>& type);

    /// Without a level there is no star for it.
    void Init(std::optional<std::int32_t> level, const std::string& nickname, std::int64_t id);

private:
    engine::Ref<PlayerFace> avatar_;
    engine::Ref<engine::TextRenderer> labelName_, labelLevel_;
    engine::Ref<engine::SceneObject> spriteStar_;
};

/// Greets a new player in older lobbies: the first coins, five people who play here, and the way into a match.
class PopupWelcome : public Kestrow::SDK::Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<PopupWelcome>& type);

    engine::Task<> Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) override;
    /// The way out is into a match.
    void OnInputOutOfView() override {}

private:
    void ShowFriends();
    /// Without them the card is shorter.
    void ShowRows(bool show);
    void OnLobbyUsers(const engine::GameServerObject& params);
    void PlayNow();

    engine::Ref<LocalizedLabel> labelCoins_;
    engine::Ref<engine::RectTransform> friends_;
    float height_ = 0;  ///< of the card with its rows
    std::vector<engine::Ref<WelcomeFriendWidget>> rows_;
    engine::Ref<Kestrow::SDK::UI::RemoteImage> background_;
    engine::Ref<Kestrow::SDK::UI::Button> buttonPlayNow_;
};

}  // namespace KestrowLib
