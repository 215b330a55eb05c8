#pragma once

#include <functional>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Whoever waits for a server sees a picture that says nothing. After ten seconds this says what is missing, and offers
/// to begin anew. What is under way goes on meanwhile; when it is there, End() takes the notice away.
class WaitingNotice : public virtual engine::Tracked {
public:
    /// `missing` gives the key of the text, at the moment when it is shown.
    WaitingNotice(IOC::ServiceBridge<IConnectionIssueNotifier> issues, std::function<const char*()> missing,
                  engine::Delegate<void()> onAgain)
        : issues_(std::move(issues)), missing_(std::move(missing)), onAgain_(std::move(onAgain)) {}

    /// The seconds count from the first call on.
    void Begin();
    void End();

private:
    engine::Task<> Tell(int wait);

    IOC::ServiceBridge<IConnectionIssueNotifier> issues_;
    std::function<const char*()> missing_;
    engine::Delegate<void()> onAgain_;
    int wait_ = 0;  ///< counts them
    bool isWaiting_ = false;
    bool isShown_ = false;
};

}  // namespace KestrowLib
