/*
 * Puts a slot machine into a popup and fits that popup to a match that may lie beneath it. Awaking
 * finds the machine and hooks up closing and opening; after that Init, directly or through
 * ShowData, hands the machine its uid and room. When the popup opens, the answers of the match are
 * lifted in front of it. A small actor at the end closes the door "slots" as the room demands.
 */
#include "client/features/minigames/slots/popup_minigame.h"

#include <algorithm>
#include <array>

#include "client/base/core/extensions/misc_ext.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/slots/minigame_slots.h"
#include "client/match/ui/match_questions.h"
#include "client/servers/net/facade/room_info.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

void PopupMiniGame::Describe(engine::ClassBuilder<PopupMiniGame>& type) { type.Base<Popup>(); }

bool PopupMiniGame::IsSlotMachine(std::string_view uid) {
    constexpr std::array<std::string_view, 4> Machines{"minislots", "minislots_v2", "minislots_v2_zuruvev",
                                                       "minislots_v2_quv"};
    // The whole uid has to match, so a further version of the machine needs its own entry here.
    return std::ranges::find(Machines, uid) != Machines.end();
}

void PopupMiniGame::OnAwake() {
    Popup::OnAwake();
    machine_ = GetChildWidget<Minigames::MinigameSlots>("VirtualMiniGame");
    OnChildTouched("ButtonClose", [this] { Close(); });
    OnOpen += Callback(*this, [this](Popup&) { LiftAnswers(); });
}

/// In front of the popup, behind whatever opens next, such as the results.
void PopupMiniGame::LiftAnswers() {
    constexpr std::int32_t Above = 1;
    const auto drawn = Object().GetAllInTree<engine::Renderer>(true);
    // The layer is taken from the popup's own renderers, so without one there is nothing to lift
    // the answers to.
    if (drawn.empty()) return;
    answers_ =
        TandrelRudivirod::Presentation::MatchQuestions::LiftAnswers(drawn.front()->SortingLayer(), DefaultZ() + Above);
}

engine::Vec2 PopupMiniGame::FindMiddle() const {
    const engine::Camera* const camera = engine::Camera::Main();
    // The place beside the answers depends on the camera's view; without a main camera the usual
    // middle of a popup serves.
    if (!camera) return Popup::FindMiddle();
    return TandrelRudivirod::Presentation::MatchQuestions::MiddleBesideAnswers(camera->WorldView());
}

void PopupMiniGame::Init(const std::string& uid, const std::string& roomName) {
    if (!machine_) return;
    // A uid that isn't in the list goes on as an empty string, not as it came.
    machine_->Init(IsSlotMachine(uid) ? uid : "");
    machine_->SetRoomName(roomName);
}

void PopupMiniGame::ShowData(const engine::Table& data) {
    using Extensions::MiscExt::GetString;
    Init(GetString(data, "uid"), GetString(data, "room"));
}

void IngameMinislotsWidget::OnAwake() {
    Actor::OnAwake();
    Doors::Current().SetClosed("slots", RoomInfo::Current().HidesButtons());
}

}  // namespace KestrowLib
