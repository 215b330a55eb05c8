#pragma once

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/request_error.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// A situation that needs the player's word.
enum class RequestIssueCode {
    None,
    MergeNewUser,
    MergeLeavesMatch,
    ReconnectingToGameServer,
    DisconnectingToLoginScene,
    RefreshingSession
};

/// Tells the player what is wrong with the connection. Each dialog has one answer. When a newer one takes its place, or
/// it has lost its reason, that is the last of those it offers: "cancelled", "ignored", or else "closed".
/// Without anybody to show them everything is closed, and accepted, at once.
class IConnectionIssueNotifier : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IConnectionIssueNotifier>& type);
    ~IConnectionIssueNotifier() override = 0;

    /// Calls back when the player has closed it: the time to try again, if there is something to try. With `onIgnored`
    /// they may also leave it as it is. "SpecifiedInMessage" brings the key of its own text.
    virtual void NotifyError(const RequestError& /*error*/, engine::Delegate<void()> onClosed,
                             engine::Delegate<void()> /*onIgnored*/ = {}) {
        onClosed();
    }
    virtual void NotifyIssue(RequestIssueCode /*issue*/, engine::Delegate<void()> onAccepted,
                             engine::Delegate<void()> /*onCancelled*/) {
        onAccepted();
    }
    /// Shows that the game connects again.
    virtual void ShowLoading(bool /*show*/) {}
    /// The open dialog has lost its reason.
    virtual void RemoveNotifications() {}
};

}  // namespace KestrowLib
