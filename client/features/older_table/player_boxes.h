#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/texts/label.h"

namespace KestrowLib {

/// A seat of an older table: who sits there, and whether their turn runs. The table fills it, see GameScene.
class WidgetPlayerBox : public WidgetContainer, public IPlayerBox {
public:
    static void Describe(engine::ClassBuilder<WidgetPlayerBox>& type);

    /// Without a table it knows nothing of time.
    void Init(GameScene* gameScene) override;
    void UpdatePlayerStatusInfo(const PlayerStatusDataWrapper& player) override;
    void UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) override;
    const UserVariables& UserVars() const override { return userVars_; }

    /// The number of the seat at the server's table.
    int PlayerPosition() const { return playerPosition_; }
    int TablePosition() const { return tablePosition_; }
    void SetTablePosition(int position) override;
    /// Goes to the place that the scene has for it: "PlayerBox0Vp" and so on.
    virtual void SetBoxTablePosition();

    void StartCountdown(bool showLabel) override;
    void StopCountdown(bool isInitial) override;
    /// In seconds, with the one that has begun; -1 without a table.
    std::int64_t GetRemainingTurnTime() const;
    std::int64_t GetTotalTurnTime() const;

    /// The match is over.
    virtual void ClearGameState() {}
    /// For the log.
    std::string ToString() const;

protected:
    void OnUpdate() override;
    /// In each frame of the seat's turn.
    virtual void UpdateTime() {}
    bool PairsGame() const { return pairsGame_; }
    int OrderInLayer() const { return orderInLayer_; }

private:
    UserVariables userVars_;
    engine::Ref<GameScene> gameScene_;
    int playerPosition_ = 0, tablePosition_ = 0;
    bool timerActive_ = false;
    bool pairsGame_ = false;
    int orderInLayer_ = 0;
};

/// The seats of a table, by their numbers.
using PlayerBoxList = std::vector<engine::Ref<WidgetPlayerBox>>;

/// Also counts the seconds that the turn has left, in the label "LabelTimer".
class WidgetTimerPlayerBox : public WidgetPlayerBox {
public:
    static void Describe(engine::ClassBuilder<WidgetTimerPlayerBox>& type);

    void Init(GameScene* gameScene) override;
    void StartCountdown(bool showLabel) override;
    void StopCountdown(bool isInitial) override;

protected:
    void UpdateTime() override;
    virtual void ShowTimer(bool show);

private:
    void InitComponents();

    engine::Ref<Label> labelTimer_;
    engine::Color originalLabelTimerColor_;
    std::int64_t shownSeconds_ = -1;
};

/// A seat in a top bar. Children, all of which may be missing: "Avatar", "WidgetUserCircleAvatar", "TeamIcon",
/// "LabelName", "LabelNumPoints", "SpritePot".
class WidgetSmallPlayerBox : public WidgetTimerPlayerBox {
public:
    static void Describe(engine::ClassBuilder<WidgetSmallPlayerBox>& type);

    void Init(GameScene* gameScene) override;
    void UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) override;
    /// "12/50"; without a total "12".
    void UpdatePoints(int points, int totalPoints);
    void UpdatePot(bool hasPot);
    void ClearGameState() override;

protected:
    virtual void InitAvatar(std::int64_t kestrowId);

private:
    engine::Ref<Avatar> avatar_;
    engine::Ref<WidgetUserCircleAvatar> circleAvatar_;
    engine::Ref<engine::SpriteRenderer> teamIcon_, spritePot_;
    engine::Ref<engine::TextRenderer> labelName_, labelPoints_;
};

/// A seat with everything about the player: "LabelName", "LabelLevel", "LabelCoins", and the avatar "SpriteBox", which
/// takes its place and size from the sprite "DefaultAvatar" or "Avatar_default".
class WidgetBigPlayerBox : public WidgetTimerPlayerBox {
public:
    static void Describe(engine::ClassBuilder<WidgetBigPlayerBox>& type);

    void Init(GameScene* gameScene) override;
    void UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) override;
    void ShowBalance(const UserVariables& variables);

private:
    Avatar::Look AvatarLook() const;

    engine::Ref<engine::TextRenderer> labelName_, labelLevel_, labelCoins_;
    engine::Ref<Avatar> avatar_;
    engine::Ref<engine::SpriteRenderer> defaultAvatar_;
};

}  // namespace KestrowLib
