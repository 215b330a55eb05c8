/*
 * Loads the rooms for the chosen mode and fills the scrolling list with them. A new filter, coming
 * into view and a change of the player all lead to LoadWhenDue, which reloads just when mode,
 * level or account differ from the last load. LoadData asks the backend, ParseRooms keeps the
 * entries of the mode and builds the panels, and a failure sends the lobby back to the modes.
 * Answers that a newer load has overtaken are dropped.
 */
#include "client/features/lobby/room_selection.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/scene/scene_preparation.h"

namespace TandrelRudivirod::Presentation {

using Application::ServerRequests::RESTApi::Rooms::Room;
using Application::ServerRequests::RESTApi::Rooms::RoomsRequests;

namespace {

/// Whoever looks at rooms will soon sit in one.
engine::Task<> PrepareTable() {
    const auto& scenes = KestrowLib::Settings::SceneSettings::Current();
    const std::vector<std::string> parts = scenes.GetAdditiveScenesName(scenes.GameSceneName);
    // One part after the other, each awaited before the next begins.
    for (const std::string& part : parts) co_await engine::PrepareScene(part);
}

}  // namespace

void RoomSelectionScroll::Describe(ClassBuilder<RoomSelectionScroll>& type) {
    type.Base<ItemSelectionScroll>()
        .Inject(&RoomSelectionScroll::signalBus_)
        .Field("roomTemplate", &RoomSelectionScroll::roomTemplate_)
        .Field("empty", &RoomSelectionScroll::empty_);
}

void RoomSelectionScroll::SetFilteredByGameMode(const std::string& mode) {
    filter_ = mode;
    LoadWhenDue();
}

void RoomSelectionScroll::OnStart() {
    ItemSelectionScroll::OnStart();
    FollowPlayer();
    signalBus_->Subscribe<&RoomSelectionScroll::OnTutorialRestarted>(this);
}

void RoomSelectionScroll::OnActiveChanged(bool active) {
    ItemSelectionScroll::OnActiveChanged(active);
    LoadWhenDue();
    TellOfRooms();
}

void RoomSelectionScroll::LoadWhenDue() {
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    // Without a player, level and account count as 0, so the rooms are asked for again once one is
    // known.
    const Guest guest{filter_, player ? player->Level() : 0, player ? player->KestrowId() : 0};
    // Loaded for "TWO" at level 4, the list stays as it is when shown again; reaching level 5
    // makes the guest differ and loads anew.
    if (!IsActive() || filter_.empty() || guest == loadedFor_) return;
    // Noted before the answer is there, so further player changes during the load don't start a
    // second one.
    loadedFor_ = guest;
    Reload();
}

void RoomSelectionScroll::ClearData() {
    data_.clear();
    if (empty_) empty_->SetActive(false);
}

engine::Task<> RoomSelectionScroll::LoadData(int load) {
    std::string problem = "Cannot retrieve rooms. Check with server.";
    try {
        const bool isRookie = Domain::ILobbyMode::Current().IsTutorialActive();
        const engine::Table answer = co_await RoomsRequests::GetRooms(isRookie);
        // The filter may have changed during the wait, and these rooms would then be sorted by the
        // wrong mode.
        if (!IsNewest(load)) co_return;
        const auto* rooms = answer["rooms"].If<engine::ValueList>();
        // A missing or empty list counts as a failure, unlike a list that merely has no room of
        // this mode.
        if (rooms && !rooms->empty()) co_return ParseRooms(*rooms);
    } catch (const engine::OperationCanceledException&) {
        co_return;  // somebody else plays by now
    } catch (const std::exception& error) {
        problem += std::string(" ") + error.what();
    }
    // Asked again because an exception skips the check above; an outdated failure must not throw
    // the player out of newer rooms.
    if (IsNewest(load)) ShowRoomsError(problem);
}

void RoomSelectionScroll::ParseRooms(const engine::ValueList& rooms) {
    for (const engine::Value& entry : rooms) {
        const auto* table = entry.If<engine::Table>();
        if (!table) continue;
        const auto* mode = (*table)["mode"].If<std::string>();
        // An entry without a mode is taken as one for "TWO".
        if ((mode ? *mode : "TWO") == filter_) data_.emplace_back(Room::CreateOrNull<Room>(*table, true));
    }
    if (empty_) empty_->SetActive(data_.empty());
    Instantiate();
    // Once in the life of this list, and not awaited, so the rooms are usable while the scenes are
    // prepared.
    if (!std::exchange(isTablePrepared_, true)) PrepareTable();
    TellOfRooms();
}

void RoomSelectionScroll::TellOfRooms() {
    // Called from several places, as rooms may arrive before or after the list is seen; it speaks
    // up when both hold.
    if (!IsActive() || data_.empty()) return;
    signalBus_->Publish(Domain::Signals::TriggerAtomSignal{.Atom = Domain::Signals::AtomTypes::SelectRoom});
}

RoomSelectionScroll::IScrollViewItem& RoomSelectionScroll::GetViewItem(BaseScrollView& row, int dataIndex, int) {
    // The template is there, since Count gives 0 rows without one.
    auto& panel = MakePanel<RoomViewItem>(row, *roomTemplate_, "Room " + std::to_string(dataIndex));
    panel.SetData(data_[std::size_t(dataIndex)]);
    return panel;
}

void RoomSelectionScroll::ShowRoomsError(const std::string& reason) {
    RudivirodLogger::Rudivirod().Error()("{0}", reason);
    // The next choice asks again, and nothing else does.
    filter_.clear();
    // Otherwise choosing the same mode again would match the failed load, and LoadWhenDue would do
    // nothing.
    loadedFor_ = {};
    const auto& texts = KestrowLib::ILocales::Current();
    KestrowLib::IToasts::Current().FireErrorToast(texts.Get("Lobby.NoRooms.Title"), texts.Get("Lobby.NoRooms.Message"));
    signalBus_->Publish(BackToModesSignal());
}

}  // namespace TandrelRudivirod::Presentation
