#pragma once

#include <memory>
#include <vector>

#include "client/screens/legacy_ui/scenes/game_scene.h"

namespace KestrowLib {

class CheckBox;

/// A seat of a room that waits for its players: who has taken it, or that it is free. Children: "PlayerInfo" with
/// "LabelNickname", "LabelLevel", "LabelWinValue" and "WidgetUserCircleAvatar", "WaitingPlayer", "SpriteHost", and the
/// box "CheckboxSelect", by which whoever made a room for pairs chooses a partner.
class WaitingUsersPlayerBoxWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<WaitingUsersPlayerBoxWidget>& type);

    void SetPlayerData(const UserVariables& user);
    void SetHost(bool isHost);
    /// Only who made the room ever sees the box.
    void ShowSelect(bool canSelect);
    /// The partner's box is the one that isn't checked: there the template shows the tick.
    void SelectPartner(bool isPartner);

    std::int32_t GetPlayerId() const { return playerId_; }
    std::int64_t GetKestrowId() const { return kestrowId_; }
    bool IsUser() const { return kestrowId_ != 0; }

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void RequestPartner(Button&);

    std::int32_t playerId_ = -1;
    std::int64_t kestrowId_ = 0;
    engine::Ref<CheckBox> checkBoxSelect_;
    bool isHost_ = false;
};

/// All seats of such a room, at the places "VirtualPositionPlayer1", "VirtualPositionPlayer2" …
class WaitingUsersPlayerWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<WaitingUsersPlayerWidget>& type);

    /// In front of a popup of that depth.
    void InitWidget(int seats, int depth);
    void UpdatePlayers(const GameScene::Seats& players);
    /// By the id at the game server.
    void UpdateHost(std::int32_t owner);
    void UpdatePartner();
    int GetNumPlayers() const;

private:
    std::shared_ptr<const engine::SceneObject> playerBoxTemplate_;
    std::vector<engine::Ref<WaitingUsersPlayerBoxWidget>> playerBoxes_;
};

}  // namespace KestrowLib
