#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Asks in dialogs that need no scene, since a lost connection is no matter of the screen that happens to be on. During
/// a travel errors wait for its end.
class ConnectionIssueNotifier : public IConnectionIssueNotifier {
public:
    static void Describe(engine::ClassBuilder<ConnectionIssueNotifier>& type);

    void NotifyError(const RequestError& error, engine::Delegate<void()> onClosed,
                     engine::Delegate<void()> onIgnored) override;
    void NotifyIssue(RequestIssueCode issue, engine::Delegate<void()> onAccepted,
                     engine::Delegate<void()> onCancelled) override;
    void ShowLoading(bool show) override;
    void RemoveNotifications() override;

private:
    struct Question {
        const char* title;
        std::string message;  ///< its key
        std::vector<const char*> buttons;
    };
    /// What the player is asked now. Without it nobody hears the answer, and the dialog goes away.
    struct OpenDialog : virtual engine::Tracked {
        engine::CompletionSource<int> answer;
    };
    void Withdraw();
    engine::Task<int> Ask(Question question, bool waitsForTravel);
    engine::Task<> TellError(RequestError error, engine::Delegate<void()> onClosed, engine::Delegate<void()> onIgnored);
    engine::Task<> TellIssue(RequestIssueCode issue, engine::Delegate<void()> onAccepted,
                             engine::Delegate<void()> onCancelled);

    IOC::ServiceBridge<INativeDialogs> dialogs_;
    int dialog_ = 0;  ///< counts them
    std::unique_ptr<OpenDialog> open_;
};

}  // namespace KestrowLib
