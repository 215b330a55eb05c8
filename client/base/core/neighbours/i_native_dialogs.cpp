/*
 * Supplies the service that answers when no real dialog is registered, so that code waiting for a
 * choice still goes on.
 */
#include "client/base/core/neighbours/i_native_dialogs.h"

#include "engine/app/application.h"
#include "engine/console/console.h"

namespace KestrowLib {
namespace {

constexpr float SecondsToThink = 2;

class LoggedQuestions : public INativeDialogs {
public:
    void Ask(const std::string& title, const std::string& message, const std::vector<std::string>&,
             engine::Delegate<void(int button)> onAnswer) override {
        engine::LogWarning(title + ": " + message);
        // Ask returns before the answer comes, so the task keeps its own copy of the delegate. The
        // answer is 0 whatever the buttons are.
        engine::TaskScheduler::Current().Call(SecondsToThink, [onAnswer] { onAnswer(0); });
    }
};

}  // namespace

void INativeDialogs::Describe(engine::ClassBuilder<INativeDialogs>& type) {
    type.With(IOC::ServiceAttribute().Null<LoggedQuestions>());
}

}  // namespace KestrowLib
