#pragma once

#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Questions that need no scene: while the game starts, while it travels. Without anybody to show them the log has the
/// question, and after a moment the first button is taken for the answer.
class INativeDialogs : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<INativeDialogs>& type);

    /// In the player's words. Answers with the number of the button. Once nobody is left to hear the answer, the
    /// question goes away.
    virtual void Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
                     engine::Delegate<void(int button)> onAnswer) = 0;
};

}  // namespace KestrowLib
