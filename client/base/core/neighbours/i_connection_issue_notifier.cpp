/*
 * Registers a null notifier; the inherited defaults run onClosed or onAccepted before they return.
 */
#include "client/base/core/neighbours/i_connection_issue_notifier.h"

namespace KestrowLib {
namespace {

class SilentNotifier : public IConnectionIssueNotifier {};

}  // namespace

// Pure virtual, yet derived destructors call it, so it needs a body.
IConnectionIssueNotifier::~IConnectionIssueNotifier() = default;

void IConnectionIssueNotifier::Describe(engine::ClassBuilder<IConnectionIssueNotifier>& type) {
    type.With(IOC::ServiceAttribute().Null<SilentNotifier>());
}

}  // namespace KestrowLib
