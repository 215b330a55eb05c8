#pragma once

#include <memory>

namespace engine {

/// Base of everything that a callback or a Ref may outlive. Derive virtually, so that a class with several such
/// bases has one life. Main thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() = default;

    /// Expires when this object dies, or earlier when it calls EndWatch().
    std::weak_ptr<const void> Watch() const {
        if (!life_ && !ended_) life_ = std::make_shared<char>();
        return life_;
    }
    bool IsWatchable() const { return !ended_; }

protected:
    /// From now on every Ref and Delegate to this object reads as dead, though its memory may live a little longer.
    void EndWatch() {
        ended_ = true;
        life_.reset();
    }

private:
    mutable std::shared_ptr<const void> life_;
    bool ended_ = false;
};

}  // namespace engine
