#pragma once

#include "client/features/lobby/item_selection_scroll.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/features/lobby/room_view_item.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/servers/net/users/player_follower.h"

namespace TandrelRudivirod::Presentation {

/// The rooms of the mode that the player has chosen. They are asked for when they come into view, unless they are there
/// already: another mode, a new level and another account change them. When they don't come the lobby goes back to the
/// modes.
class RoomSelectionScroll : public ItemSelectionScroll, public KestrowLib::PlayerFollower {
public:
    static void Describe(ClassBuilder<RoomSelectionScroll>& type);

    /// "TWO", "FOUR" or "PAIRS"; empty until the player has chosen.
    const std::string& FilteredByGameMode() const { return filter_; }
    void SetFilteredByGameMode(const std::string& mode);
    const std::vector<RoomViewItemData>& Data() const { return data_; }

    int Count(const BaseScrollView&) const override { return roomTemplate_ ? int(data_.size()) : 0; }
    IScrollViewItem& GetViewItem(BaseScrollView& row, int dataIndex, int viewIndex) override;

protected:
    void OnStart() override;
    void OnActiveChanged(bool active) override;
    void OnPlayerChanged(const KestrowLib::UserVariables&, bool) override { LoadWhenDue(); }
    engine::Task<> LoadData(int load) override;
    void ClearData() override;

private:
    /// What rooms are offered for.
    struct Guest {
        std::string mode{};
        std::int64_t level = 0, account = 0;
        bool operator==(const Guest&) const = default;
    };

    void LoadWhenDue();
    void OnTutorialRestarted(const Domain::Signals::TutorialRestartedSignal&) { TellOfRooms(); }
    /// The player can choose one now.
    void TellOfRooms();
    void ParseRooms(const engine::ValueList& rooms);
    void ShowRoomsError(const std::string& reason);

    ServiceBridge<ISignalBus> signalBus_;
    std::shared_ptr<const SceneObject> roomTemplate_;
    Ref<SceneObject> empty_;  ///< seen when the mode has no rooms
    std::string filter_;
    Guest loadedFor_;
    bool isTablePrepared_ = false;
    std::vector<RoomViewItemData> data_;
};

}  // namespace TandrelRudivirod::Presentation
