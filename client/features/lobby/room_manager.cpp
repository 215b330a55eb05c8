/*
 * Switches the home tab between the modes and the rooms of one mode. A chosen mode hides what has
 * no place beside the rooms, sets the title, passes the mode to the room list and plays the
 * entrance, whose end is announced with RoomsLoadedSignal. Going back reverses the visibility and
 * the effects. hasRooms_ remembers which side is seen, and ShowBeside reads it again each frame.
 */
#include "client/features/lobby/room_manager.h"

#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace TandrelRudivirod::Presentation {

void RoomManager::Describe(ClassBuilder<RoomManager>& type) {
    type.Base<FooterMenu>()
        .Inject(&RoomManager::features_)
        .Field("roomInEffect", &RoomManager::roomInEffect_)
        .Field("roomOutEffect", &RoomManager::roomOutEffect_)
        .Field("roomSelector", &RoomManager::roomSelector_)
        .Field("remoteButtons", &RoomManager::remoteButtons_)
        .Field("dailyMissionsButton", &RoomManager::dailyMissionsButton_)
        .Field("objectsToDisable", &RoomManager::objectsToDisable_)
        .Field("besideModes", &RoomManager::besideModes_)
        .Field("gameModeLabel", &RoomManager::gameModeLabel_)
        .Field("gameModeTmp", &RoomManager::gameModeTmp_)
        .Field("iconTransform", &RoomManager::iconTransform_)
        .Field("gameModeTransitionTime", &RoomManager::gameModeTransitionTime_);
}

void RoomManager::OnSelectedMode(const SelectModeSignal& signal) {
    ShowAround(false);
    // Pairs are named without a number; "TWO" gives 2 players and other modes 4.
    if (gameModeLabel_ && signal.GameMode == "PAIRS")
        gameModeLabel_->SetLabelText("Generic.Pairs");
    else if (gameModeLabel_)
        gameModeLabel_->SetLabelText("Generic.PlayersNum", {GetNumPlayers(signal.GameMode)});
    DecorationEffects(true);
    if (roomSelector_) roomSelector_->SetFilteredByGameMode(signal.GameMode);
    // The signal goes out however the effect ends, and at once when there is no effect, since Play
    // then calls the delegate itself.
    Play(roomInEffect_, roomOutEffect_, {*this, [this](bool) { signalBus_->Publish(RoomsLoadedSignal()); }});
}

void RoomManager::BackToGameModes() {
    ShowAround(true);
    DecorationEffects(false);
    Play(roomOutEffect_, roomInEffect_);
}

/// What has no place beside the rooms.
void RoomManager::ShowAround(bool isShown) {
    // Has to be set before ShowBeside, which reads it.
    hasRooms_ = !isShown;
    ShowBeside();
    if (remoteButtons_) remoteButtons_->SetActive(isShown);
    // Going back must not bring up a button whose feature is switched off.
    if (dailyMissionsButton_) dailyMissionsButton_->SetActive(isShown && features_->IsEnabled("DailyMissions"));
    for (const auto& object : objectsToDisable_)
        if (object) object->SetActive(isShown);
}

void RoomManager::ShowBeside() {
    // Wider than high. On an upright screen these objects stay beside the rooms.
    const bool isLying = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    for (const auto& object : besideModes_)
        if (object) object->SetActive(!hasRooms_ || !isLying);
}

void RoomManager::DecorationEffects(bool showsRooms) {
    if (gameModeTmp_) {
        // A quick change back and forth would otherwise leave two fades working on the same text.
        engine::KillTweensOf(*gameModeTmp_);
        engine::FadeTo(*gameModeTmp_, showsRooms ? 1 : 0, gameModeTransitionTime_);
    }
    if (iconTransform_) {
        engine::KillTweensOf(*iconTransform_);
        // A turn cut short leaves the icon askew, and RotateBy counts from where it stands. From 0
        // a whole turn ends upright.
        iconTransform_->SetAngle(0);
        engine::RotateBy(*iconTransform_, showsRooms ? 360 : -360, gameModeTransitionTime_);
    }
}

/// One at a time: what the other one still moves goes to where it began.
void RoomManager::Play(const Ref<Sequencer>& sequence, const Ref<Sequencer>& other,
                       engine::Delegate<void(bool)> onEnd) {
    // Stopped first, so that it can't move things again after the reset.
    if (other && other->IsPlaying()) {
        other->Stop();
        other->ResetTransform();
    }
    // The sequence takes over the delegate; without one the change counts as finished right away.
    if (sequence) return sequence->Execute(std::move(onEnd));
    onEnd(true);
}

}  // namespace TandrelRudivirod::Presentation
