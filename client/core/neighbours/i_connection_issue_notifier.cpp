/*
 * Attaches the service attribute to the notifier's type description, with the interface itself as
 * null type.
 */
#include "client/core/neighbours/i_connection_issue_notifier.h"

namespace KestrowLib {

void IConnectionIssueNotifier::Describe(engine::ClassBuilder<IConnectionIssueNotifier>& type) {
    type.With(IOC::ServiceAttribute().Null<IConnectionIssueNotifier>());
}

}  // namespace KestrowLib
