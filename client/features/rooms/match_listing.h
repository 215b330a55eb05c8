#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/facade/room_info.h"
#include "engine/net/game_server_room.h"

namespace KestrowLib {

class Spinner;

/// A game that waits for players.
struct MatchListing : UITypes::DataProvider {
    explicit MatchListing(engine::GameServerRoomPtr room);

    const engine::GameServerRoomPtr Room;
    RoomInfo R;                  ///< what is played there
    bool IsPairListing = false;  ///< the first, third … of the list, which have another background

    int NumPlayers() const { return Room->maxUsers; }
    bool IsVip() const { return R.Special == "vip"; }
    bool PlayerCanPlayVip() const;
    /// Whether the player may join it just so, for more than the least stake that the server has listed.
    bool IsValidListing() const;
    /// From 1 to 5, by the stake.
    int StakeClass() const;
    void JoinRoom() const;
    /// What the server knows it by.
    std::string RoomName() const;
};
using MatchListingProvider = UITypes::ListDataProvider<MatchListing>;

/// The rooms that can be listed, the highest stakes first, no more than fit.
MatchListingProvider::Items ListMatches(const std::vector<engine::GameServerRoomPtr>& rooms);

/// What is played, how many play, for how much, and the way in: "ButtonJoin".
class WidgetMatchListingRow : public UI::ScrollListElement<MatchListing> {
public:
    static void Describe(engine::ClassBuilder<WidgetMatchListingRow>& type);

protected:
    void UpdateElements() override;

private:
    std::vector<engine::Color> bgColors_;
};

class WidgetMatchListingList : public UI::ScrollList<WidgetMatchListingRow> {
public:
    static void Describe(engine::ClassBuilder<WidgetMatchListingList>& type);
    void ScrollToStart() { SetScrollPosition(1, Axis2D::Y); }

protected:
    void OnViewsInitialized() override { ScrollToStart(); }
};

/// Follows the rooms of a group and lists them, anew every five seconds. Who doesn't touch the screen for half a minute
/// is asked before it goes on. Lies on the object of its list; the two notices lie over that, beside the object: while
/// they are there the list takes no touches, nor does anything in it.
class WidgetMatchListingContent : public Node {
public:
    static void Describe(engine::ClassBuilder<WidgetMatchListingContent>& type);

    void Init(const std::string& groupName);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDie() override;
    void RegisterServerCommands() override;

private:
    void OnGroupSubscribed(const ServerCommand& command);
    void OnError(const ServerCommand& command);
    void Subscribe(bool subscribes);
    void RetrieveValidMatchingsOrdered();
    void ShowNotices();

    std::string groupName_;
    engine::Ref<Spinner> loadingSpinner_;  ///< until the rooms have come
    engine::Ref<engine::SceneObject> layoutAfk_, layoutNoGames_;
    engine::Ref<WidgetMatchListingList> list_;
    std::shared_ptr<MatchListingProvider> matches_ = std::make_shared<MatchListingProvider>();
    bool isAfk_ = false;
    bool isSubscribed_ = false;
    float lastInteraction_ = 0;  ///< by the game's clock, as the next one
    float nextRefresh_ = 0;
};

/// The open games, and the way to a new one: "ButtonNewGame". Opened by its name.
class PopupMatchListing : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupMatchListing>& type);

protected:
    void OnAwake() override;
    void IntroTweenFinished() override;
};

}  // namespace KestrowLib
