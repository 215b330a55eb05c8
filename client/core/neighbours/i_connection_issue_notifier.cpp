#include "client/core/neighbours/i_connection_issue_notifier.h"

#include "client/core/ioc/active_container.h"
#include "client/core/neighbours/i_locales.h"
#include "client/core/neighbours/i_native_dialogs.h"

namespace KestrowLib {
namespace {

const char* MessageKey(RequestErrorCode code) {
    switch (code) {
        case RequestErrorCode::Maintenance:
            return "PopupError.Maintenance";
        case RequestErrorCode::LoginError:
            return "PopupError.Login";
        default:
            return "PopupError.ConnectionLost";
    }
}

/// A plain question, until the screens of the accounts have a better one.
class IssueQuestion : public IConnectionIssueNotifier {
public:
    void NotifyError(const RequestError& error, engine::Delegate<void()> onClosed,
                     engine::Delegate<void()> onIgnored) override {
        const ILocales& texts = ILocales::Current();
        std::vector<std::string> buttons{texts.Get("System.Buttons.TryAgain")};
        if (onIgnored) buttons.push_back(texts.Get("System.Buttons.Continue"));
        const std::string message = error.ErrorCode == RequestErrorCode::SpecifiedInMessage
                                        ? error.ErrorMessage
                                        : texts.Get(MessageKey(error.ErrorCode));
        const auto onAnswer = [onClosed, onIgnored](int button) { button == 0 ? onClosed() : onIgnored(); };
        IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(texts.Get("PopupError.GenericTitle"), message, buttons,
                                                             engine::Delegate<void(int)>::Free(onAnswer));
    }
};

}  // namespace

void IConnectionIssueNotifier::Describe(engine::ClassBuilder<IConnectionIssueNotifier>& type) {
    type.With(IOC::ServiceAttribute().Null<IssueQuestion>());
}

}  // namespace KestrowLib
