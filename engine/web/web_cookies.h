#pragma once

#include <memory>

namespace engine {

/// The cookies that several requests have in common: each gets those that fit its address, and adds what its answer
/// sets. Kept in memory.
class WebCookies {
public:
    WebCookies();

    /// For WebTransfer.
    void* Handle() const { return share_.get(); }

private:
    std::shared_ptr<void> share_;
};

}  // namespace engine
