/*
 * Shows the seats of a table and runs the countdown of the player whose turn it is. The base class
 * keeps the player's variables, the seat numbers and the flag of the running turn; while that flag
 * is set, each frame's OnUpdate calls UpdateTime, which the class with the clock uses to change
 * its label. The small and the big box add names, avatars and amounts on top. Init comes first, as
 * it looks up the children and empties the variables that UpdateUserVariables then fills. Times
 * come from the GameScene given to Init.
 */
#include "client/features/older_table/player_boxes.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/servers/net/facade/room_info.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Extensions::MiscExt::ToStringLocale;

namespace {

constexpr engine::Color Cyan{0, 1, 1, 1};
constexpr float SmallAvatarScale = 0.35f, BigAvatarScale = 0.72f, DefaultAvatarScale = 0.89f;
constexpr engine::Vec3 BigAvatarPosition{2, 5, 0};

void Write(const engine::Ref<engine::TextRenderer>& label, const std::string& text) {
    if (label) label->SetText(text);
}

}  // namespace

void WidgetPlayerBox::Describe(engine::ClassBuilder<WidgetPlayerBox>& type) { type.Base<WidgetContainer>(); }

void WidgetPlayerBox::Init(GameScene* gameScene) {
    // Empties the variables and stops the clock, but leaves the seat numbers, the pairs flag and
    // the sorting order as they were.
    gameScene_ = gameScene;
    timerActive_ = false;
    userVars_ = UserVariables();
}

void WidgetPlayerBox::OnUpdate() {
    WidgetContainer::OnUpdate();
    if (timerActive_) UpdateTime();
}

void WidgetPlayerBox::UpdatePlayerStatusInfo(const PlayerStatusDataWrapper& player) {
    // Changes the id alone within the variables; the rest waits for UpdateUserVariables, which
    // replaces them all, this id included.
    userVars_.PlayerId = player.PlayerId;
    playerPosition_ = player.Position;
}

void WidgetPlayerBox::UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) {
    userVars_ = variables;
    pairsGame_ = arePairs;
    orderInLayer_ = sortingOrder;
}

void WidgetPlayerBox::SetTablePosition(int position) {
    tablePosition_ = position;
    SetBoxTablePosition();
}

void WidgetPlayerBox::SetBoxTablePosition() {
    // Seat 2 looks for "PlayerBox2Vp". If the scene has no such object, the box stays where it is.
    const auto* const place = Children::FindInScenes("PlayerBox" + std::to_string(tablePosition_) + "Vp");
    if (place) Transform().SetPosition(place->Transform().Position());
}

void WidgetPlayerBox::StartCountdown(bool) { timerActive_ = true; }
void WidgetPlayerBox::StopCountdown(bool) { timerActive_ = false; }

std::int64_t WidgetPlayerBox::GetRemainingTurnTime() const {
    // Rounds up from milliseconds: 4001 left gives 5, 4000 gives 4, and 0 comes up when nothing is
    // left.
    return gameScene_ ? (gameScene_->TurnTimeProgressLeft() + 999) / 1000 : -1;
}

std::int64_t WidgetPlayerBox::GetTotalTurnTime() const {
    // Rounds down, unlike the remaining time: a turn of 15999 milliseconds counts as 15 seconds.
    return gameScene_ ? (gameScene_->TurnTimeGoal() - gameScene_->TurnTimeStart()) / 1000 : -1;
}

std::string WidgetPlayerBox::ToString() const {
    return Extensions::MiscExt::Fmt("Player position: {0}, table position: {1}, timer: {2}\n{3}", playerPosition_,
                                    tablePosition_, timerActive_, userVars_.ToString());
}

// With a clock

void WidgetTimerPlayerBox::Describe(engine::ClassBuilder<WidgetTimerPlayerBox>& type) { type.Base<WidgetPlayerBox>(); }

void WidgetTimerPlayerBox::Init(GameScene* gameScene) {
    WidgetPlayerBox::Init(gameScene);
    InitComponents();
}

void WidgetTimerPlayerBox::InitComponents() {
    labelTimer_ = GetChildWidget<Label>("LabelTimer");
    // Kept so that StartCountdown can give the label its first colour back. Without a label,
    // starting or stopping the countdown looks for it again and then takes the colour from it.
    originalLabelTimerColor_ = labelTimer_ ? labelTimer_->GetColor() : Cyan;
}

/// Each second bounces in.
void WidgetTimerPlayerBox::UpdateTime() {
    const std::int64_t seconds = std::max<std::int64_t>(GetRemainingTurnTime(), 0);
    // The exchange stores the new second and hands back the old one. With 5 shown and 4 left it
    // returns 5, and the label bounces; in the next frame it returns 4, and nothing happens until
    // the second changes.
    if (!labelTimer_ || std::exchange(shownSeconds_, seconds) == seconds) return;
    // A bounce takes 0.7 seconds, but the time left can jump sooner, and two bounces at once would
    // both work on the scale.
    labelTimer_->StopAllActions();
    // Runs 0.25 seconds later, when the label has shrunk to nothing, so the change of digits isn't
    // seen. The second is captured by value to stay the one that this bounce was started for.
    const auto show = [this, seconds] {
        if (labelTimer_) labelTimer_->SetText(ToStringLocale(seconds));
    };
    labelTimer_->RunAction(NodeActionSequence::Create(
        {NodeActionScaleTo::Create(0.25f, 0)->SetInterpolator(Interpolator::ElasticInInst),
         NodeActionInvoke::Create({*this, show}),
         NodeActionScaleTo::Create(0.45f, 1.1f)->SetInterpolator(Interpolator::Elastic05OutInst)}));
}

void WidgetTimerPlayerBox::StartCountdown(bool showLabel) {
    // Covers a countdown that starts before Init has found the label.
    if (!labelTimer_) InitComponents();
    WidgetPlayerBox::StartCountdown(showLabel);
    if (!labelTimer_) return;
    labelTimer_->StopAllActions();
    // Remembered so that UpdateTime, while still in the same second, doesn't bounce the number
    // that is written here.
    shownSeconds_ = GetRemainingTurnTime();
    labelTimer_->SetText(ToStringLocale(shownSeconds_));
    labelTimer_->SetColor(originalLabelTimerColor_);
    // A bounce ends at 1.1, and one that was stopped leaves the scale somewhere in between, so
    // each turn starts from 1.
    labelTimer_->Transform().SetLocalScale({1, 1, 1});
    ShowTimer(showLabel);
}

void WidgetTimerPlayerBox::StopCountdown(bool isInitial) {
    WidgetPlayerBox::StopCountdown(isInitial);
    if (!labelTimer_) InitComponents();
    // An initial stop ends the counting but leaves the label as visible or hidden as it was.
    if (!isInitial) ShowTimer(false);
}

void WidgetTimerPlayerBox::ShowTimer(bool show) { SetActive(labelTimer_, show); }

// In a top bar

void WidgetSmallPlayerBox::Describe(engine::ClassBuilder<WidgetSmallPlayerBox>& type) {
    type.Base<WidgetTimerPlayerBox>();
}

void WidgetSmallPlayerBox::Init(GameScene* gameScene) {
    WidgetTimerPlayerBox::Init(gameScene);
    avatar_ = GetChildWidget<Avatar>("Avatar");
    circleAvatar_ = GetChildWidget<WidgetUserCircleAvatar>("WidgetUserCircleAvatar");
    teamIcon_ = GetChildSprite("TeamIcon");
    spritePot_ = GetChildSprite("SpritePot");
    labelName_ = GetChildLabel("LabelName");
    labelPoints_ = GetChildLabel("LabelNumPoints");
    // Both stay hidden until there is something to tell: UpdateUserVariables shows the team icon
    // in a game of pairs, and UpdatePot shows the pot.
    SetActive(teamIcon_, false);
    SetActive(spritePot_, false);
}

void WidgetSmallPlayerBox::UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) {
    // Has to come first: it stores the sorting order that InitAvatar reads through OrderInLayer.
    WidgetTimerPlayerBox::UpdateUserVariables(variables, arePairs, sortingOrder);
    Write(labelName_, IGameClient::Current().GetNickname(variables.PlayerId));
    InitAvatar(variables.KestrowId());
    if (circleAvatar_) circleAvatar_->Init(variables.KestrowId());
    if (arePairs) SetActive(teamIcon_, true);
}

void WidgetSmallPlayerBox::InitAvatar(std::int64_t kestrowId) {
    if (!avatar_) return;
    // The picture gets the sorting layer that the avatar has now, while its order within the layer
    // comes from the last UpdateUserVariables.
    const std::string layer = Extensions::MiscExt::GetSortingLayer(*avatar_);
    avatar_->InitImage(kestrowId,
                       {.scale = SmallAvatarScale, .sortingLayerName = layer, .sortingOrder = OrderInLayer()});
}

void WidgetSmallPlayerBox::UpdatePoints(int points, int totalPoints) {
    const std::string total = totalPoints == 0 ? "" : "/" + std::to_string(totalPoints);
    Write(labelPoints_, std::to_string(points) + total);
}

void WidgetSmallPlayerBox::UpdatePot(bool hasPot) { SetActive(spritePot_, hasPot); }

// A game of rounds goes back to "0", as points are counted there; in other games the label is
// emptied.
void WidgetSmallPlayerBox::ClearGameState() { Write(labelPoints_, RoomInfo::Current().IsRoundsGame() ? "0" : ""); }

// With everything

void WidgetBigPlayerBox::Describe(engine::ClassBuilder<WidgetBigPlayerBox>& type) { type.Base<WidgetTimerPlayerBox>(); }

void WidgetBigPlayerBox::Init(GameScene* gameScene) {
    WidgetTimerPlayerBox::Init(gameScene);
    labelName_ = GetChildLabel("LabelName");
    labelLevel_ = GetChildLabel("LabelLevel");
    labelCoins_ = GetChildLabel("LabelCoins");
    avatar_ = GetChildWidget<Avatar>("SpriteBox");
    if (!avatar_) avatar_ = GetWidget<Avatar>("SpriteBox");
    // The placeholder has one of two names. AvatarLook takes the avatar's place and size from it;
    // without either, the constants at the top are used.
    defaultAvatar_ = GetChildSprite("DefaultAvatar");
    if (!defaultAvatar_) defaultAvatar_ = GetChildSprite("Avatar_default");
}

void WidgetBigPlayerBox::UpdateUserVariables(const UserVariables& variables, bool arePairs, int sortingOrder) {
    WidgetTimerPlayerBox::UpdateUserVariables(variables, arePairs, sortingOrder);
    Write(labelName_, IGameClient::Current().GetNickname(variables.PlayerId));
    ShowBalance(variables);
    if (avatar_) avatar_->InitImage(variables.KestrowId(), AvatarLook());
}

void WidgetBigPlayerBox::ShowBalance(const UserVariables& variables) {
    // Needs nothing but the level and the coins, so a new balance can be shown without setting up
    // the avatar again.
    Write(labelLevel_, ToStringLocale(variables.Level()));
    Write(labelCoins_, ToStringLocale(variables.Coins));
}

Avatar::Look WidgetBigPlayerBox::AvatarLook() const {
    if (!defaultAvatar_) return {.scale = BigAvatarScale, .position = BigAvatarPosition, .sortingOrder = -1};
    const engine::Transform& place = defaultAvatar_->Transform();
    // The two axes of the placeholder serve two different scales: with a local scale of 2 by 1 the
    // picture gets 1.78 and the default one 0.89.
    return {.scale = place.LocalScale().x * DefaultAvatarScale,
            .scaleDefault = place.LocalScale().y * DefaultAvatarScale,
            .position = place.LocalPosition(),
            .sortingOrder = -1};
}

}  // namespace KestrowLib
