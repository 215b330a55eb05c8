/*
 * Fills a row with the rooms of one game mode. A new filter and the opening of the list both lead
 * to LoadWhenDue, which reloads only if the mode or the player's level differs from the last
 * request. The answer ends in ParseRooms or in ShowRoomsError, which sends the player back to the
 * modes. While a room item is processing, the whole group takes no input.
 */
#include "client/lobby/room_selection.h"

#include "client/core/diagnostics/rudivirod_logger.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/net/users/user_variables.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/turn/signals/trigger_atom_signal.h"

namespace TandrelRudivirod::Presentation {

using Application::ServerRequests::RESTApi::Rooms::Room;
using Application::ServerRequests::RESTApi::Rooms::RoomsRequests;

void RoomSelectionScroll::Describe(ClassBuilder<RoomSelectionScroll>& type) {
    type.Base<ItemSelectionScroll>()
        .Inject(&RoomSelectionScroll::signalBus_)
        .Field("roomTemplate", &RoomSelectionScroll::roomTemplate_)
        .Field("empty", &RoomSelectionScroll::empty_)
        .Field("group", &RoomSelectionScroll::group_);
}

void RoomSelectionScroll::SetFilteredByGameMode(const std::string& mode) {
    filter_ = mode;
    // A hidden list only remembers the filter; OnActiveChanged makes up for it when the list is
    // shown.
    if (IsActive()) LoadWhenDue();
}

void RoomSelectionScroll::OnActiveChanged(bool active) {
    ItemSelectionScroll::OnActiveChanged(active);
    if (active) LoadWhenDue();
}

void RoomSelectionScroll::LoadWhenDue() {
    const auto* player = KestrowLib::IGameClient::Current().PlayerVariables();
    const std::int64_t level = player ? player->Level() : 0;
    // Both must match to skip the request: after "TWO" at level 5, "TWO" at level 6 loads again.
    // Without a player the level counts as 0.
    if (filter_.empty() || (cachedGameMode_ == filter_ && playerLevelCache_ == level)) return;
    // Stored before the answer comes, so a second call during the load doesn't start another.
    // ShowRoomsError takes the mode back.
    cachedGameMode_ = filter_;
    playerLevelCache_ = level;
    Reload();
}

void RoomSelectionScroll::ClearData() {
    data_.clear();
    if (empty_) empty_->SetActive(false);
    // Frees the group, since a panel destroyed while processing could no longer report its end.
    OnProcessingChanged(false);
}

// An empty or missing list falls through to the error with the plain text, while an exception adds
// its own message. ParseRooms runs inside the try, so what it throws is reported in the same way.
engine::Task<> RoomSelectionScroll::LoadData(int load) {
    std::string problem = "Cannot retrieve rooms. Check with server.";
    try {
        const bool isRookie = Domain::ILobbyMode::Current().IsTutorialActive();
        const engine::Table answer = co_await RoomsRequests::GetRooms(isRookie);
        if (!IsNewest(load)) co_return;
        const auto* rooms = answer["rooms"].If<engine::ValueList>();
        if (rooms && !rooms->empty()) co_return ParseRooms(*rooms);
    } catch (const std::exception& error) {
        problem += std::string(" ") + error.what();
    }
    // Asked again because an exception skips the first test, and a failed older load must not send
    // the player away from a newer one.
    if (IsNewest(load)) ShowRoomsError(problem);
}

void RoomSelectionScroll::ParseRooms(const engine::ValueList& rooms) {
    for (const engine::Value& entry : rooms) {
        const auto* table = entry.If<engine::Table>();
        if (!table) continue;
        const auto* mode = (*table)["mode"].If<std::string>();
        // A room without a mode counts as "TWO".
        if ((mode ? *mode : "TWO") != filter_) continue;
        data_.emplace_back(Room::CreateOrNull<Room>(*table, true));
        // The number counts the rooms that were kept: with the filter "TWO", the modes FOUR, TWO,
        // TWO give "Room 0" and "Room 1".
        AddRoomView(data_.back(), data_.size() - 1);
    }
    // Seen when rooms came but none of this mode; an answer without any rooms is treated as an
    // error instead.
    if (empty_) empty_->SetActive(data_.empty());
    ShowPanels();
    Domain::Signals::TriggerAtomSignal atom;
    atom.Atom = Domain::Signals::AtomTypes::SelectRoom;
    signalBus_->Publish(atom);
}

void RoomSelectionScroll::AddRoomView(const RoomViewItemData& data, std::size_t number) {
    if (!roomTemplate_) return;
    SceneObject& panel = AddPanel(roomTemplate_);
    panel.SetName("Room " + std::to_string(number));
    auto* const item = panel.Get<RoomViewItem>();
    if (!item) return;
    // Added before SetData, so a change of processing during that call is heard too.
    item->OnProcessingChanged.AddListener<&RoomSelectionScroll::OnProcessingChanged>(this);
    item->SetData(data);
}

void RoomSelectionScroll::OnProcessingChanged(bool isProcessing) {
    if (group_) group_->SetInteractable(!isProcessing);
}

void RoomSelectionScroll::ShowRoomsError(const std::string& reason) {
    RudivirodLogger::Rudivirod().Error()("{0}", reason);
    cachedGameMode_.clear();  // the next choice asks again
    const auto& texts = KestrowLib::ILocales::Current();
    KestrowLib::IToasts::Current().FireErrorToast(texts.Get("Lobby.NoRooms.Title"), texts.Get("Lobby.NoRooms.Message"));
    signalBus_->Publish(BackToModesSignal());
}

}  // namespace TandrelRudivirod::Presentation
