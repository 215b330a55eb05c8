#pragma once

#include "client/lobby/item_selection_scroll.h"
#include "client/lobby/lobby_signals.h"
#include "client/lobby/room_view_item.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// The rooms of the mode that the player has chosen. They are asked for when they come into view, unless the ones of
/// this mode are there already and the player's level is the same. When they don't come the lobby goes back to the
/// modes.
class RoomSelectionScroll : public ItemSelectionScroll {
public:
    static void Describe(ClassBuilder<RoomSelectionScroll>& type);

    /// "TWO", "FOUR" or "PAIRS"; empty until the player has chosen.
    const std::string& FilteredByGameMode() const { return filter_; }
    void SetFilteredByGameMode(const std::string& mode);
    const std::vector<RoomViewItemData>& Data() const { return data_; }

protected:
    void OnActiveChanged(bool active) override;
    engine::Task<> LoadData(int load) override;
    void ClearData() override;

private:
    void LoadWhenDue();
    void ParseRooms(const engine::ValueList& rooms);
    void AddRoomView(const RoomViewItemData& data, std::size_t number);
    void ShowRoomsError(const std::string& reason);
    /// One table at a time: while a room waits for the server the others can't be played.
    void OnProcessingChanged(bool isProcessing);

    ServiceBridge<ISignalBus> signalBus_;
    std::shared_ptr<const SceneObject> roomTemplate_;
    Ref<SceneObject> empty_;  ///< seen when the mode has no rooms
    Ref<engine::CanvasGroup> group_;
    std::string filter_, cachedGameMode_;
    std::int64_t playerLevelCache_ = 0;
    std::vector<RoomViewItemData> data_;
};

}  // namespace TandrelRudivirod::Presentation
