#pragma once

#include <functional>

#include "engine/web/web.h"
#include "tests/support/test_application.h"

namespace test_support {

/// Steps the application, and the servers that work on this very thread, until the condition holds. The frames have no
/// duration, so that no time-out depends on the speed of this computer.
inline bool StepUntil(TestApplication& app, const std::function<void()>& updateServers,
                      const std::function<bool()>& condition) {
    for (int i = 1; i <= 20'000 && !condition(); ++i) {
        updateServers();
        app.Step(1, 0);
        // A busy system may be slow to carry what was sent.
        if (i % 100 == 0) engine::Web::Current().WaitForActivity(std::chrono::milliseconds(10));
    }
    return condition();
}

}  // namespace test_support
