#pragma once

#include <functional>
#include <list>

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/views/ui_view_service.h"

namespace Kestrow::SDK::Views {

/// What comes to the player unasked: presents, new levels, pages of campaigns, notices of purchases. They come one
/// after the other, each when nothing else is open and the player is in the lobby, or in a match that asks nothing at
/// that moment. What waited for one account isn't shown to the next.
///   IPopups::Current().Open({.popup = "PopupPromo", .data = gift, .moment = ScreenMoment::InLobby});
///   ScreenQueue::Current().Add(*views_, levelUpRequest, ScreenMoment::InLobby);
///   ScreenQueue::Current().Add(*this, [this] { return OpenChests(); }, ScreenMoment::InLobby);
class ScreenQueue : public virtual engine::Tracked {
public:
    using PopupWish = KestrowLib::PopupWish;
    using ScreenMoment = KestrowLib::ScreenMoment;

    static ScreenQueue& Current();

    /// False when nobody has built it, and for a unique one that waits already.
    bool Add(const PopupWish& wish);
    void Add(IUIViewService& views, ViewRequestPtr request, ScreenMoment moment);
    /// Whatever it is: its task ends when the player has closed it. Forgotten when the owner dies.
    void Add(const engine::Tracked& owner, std::function<engine::Task<>()> show, ScreenMoment moment);
    /// Before all that waits: what explains the others, as a new level does the presents that it brings.
    void AddFirst(const engine::Tracked& owner, std::function<engine::Task<>()> show, ScreenMoment moment);

    /// How many wait; the one that is shown doesn't count.
    std::size_t Count() const { return waiting_.size(); }

private:
    struct Entry {
        std::function<engine::Task<>()> show;
        ScreenMoment moment;
        std::int64_t account;
        std::weak_ptr<const void> owner;
        std::string popup = {};  ///< of a wish
        double notBefore = 0;
    };

    void Insert(std::list<Entry>::iterator before, Entry entry);
    engine::Task<> ShowAll();
    /// Has been for a moment: what was asked for in the last frames has had the time to appear.
    bool IsPlayerFree();
    std::list<Entry>::iterator FindNext();
    bool IsNextDue();

    std::list<Entry> waiting_;
    bool isRunning_ = false;
    double busyUntil_ = 0;
};

/// A view, the options or anything else with a scene of its own lies on top of the scene.
bool IsScreenCovered();

/// A popup, a view or a dialog lies on top of the scene or is on its way, or the player leaves the scene.
bool IsSceneCovered();

/// The player is in a scene that is ready, connected, and nothing lies on top of it; or of the screen in front, if this
/// object belongs to that.
bool IsScreenFree(const engine::SceneObject* inFront = nullptr);

/// Makes room for what the player is led to: nothing hides that, and what was open before can be opened again from
/// there. Messages, questions and the checkout stay, in a layer of their own.
void CloseScreens();

/// Opens a view, and ends when it is gone.
engine::Task<> ShowView(IUIViewService& views, ViewRequestPtr request);

}  // namespace Kestrow::SDK::Views
