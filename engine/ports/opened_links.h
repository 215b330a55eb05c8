#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"

namespace engine {

/// Links by which the player comes into the program, at its start and later. There is one for each application:
///   Application::Current().Get<OpenedLinks>().Open(link);      // whoever hears of one
class OpenedLinks {
public:
    using Listener = Delegate<void(const std::string& link)>;

    void Open(std::string link) {
        if (!listener_) return waiting_.push_back(std::move(link));
        const Listener listener = listener_;
        listener(link);
    }
    /// Gets those of before, too.
    void SetListener(Listener listener) {
        listener_ = std::move(listener);
        for (std::string& link : std::exchange(waiting_, {})) Open(std::move(link));
    }

private:
    Listener listener_;
    std::vector<std::string> waiting_;
};

}  // namespace engine
