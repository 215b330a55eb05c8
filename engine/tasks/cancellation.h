#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/errors.h"

namespace engine {

/// Leaves a routine whose wait was cancelled. Not a failure: nobody logs it.
class OperationCanceledException : public EngineException {
public:
    OperationCanceledException() : EngineException("The operation was canceled") {}
};

/// Tells running work that it is no longer wanted. The default token is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;

    bool IsCancelled() const { return state_ && state_->cancelled; }
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw OperationCanceledException();
    }

    /// Calls the function inside Cancel(), at once when that already happened. 0 when there is nothing to undo.
    std::uint64_t Register(std::function<void()> onCancel) const;
    void Unregister(std::uint64_t registration) const;

private:
    friend class CancellationSource;
    struct State {
        bool cancelled = false;
        std::uint64_t lastId = 0;
        std::vector<std::pair<std::uint64_t, std::function<void()>>> callbacks;
    };
    explicit CancellationToken(std::shared_ptr<State> state) : state_(std::move(state)) {}

    std::shared_ptr<State> state_;
};

/// Held by the object that the work belongs to: what waits for its token ends when the source is cancelled, replaced or
/// destroyed.
class CancellationSource {
public:
    CancellationSource();
    ~CancellationSource() { Cancel(); }
    CancellationSource(CancellationSource&& other) noexcept : state_(std::exchange(other.state_, nullptr)) {}
    CancellationSource& operator=(CancellationSource&& other) noexcept;

    CancellationToken Token() const { return CancellationToken(state_); }
    bool IsCancelled() const { return state_->cancelled; }
    void Cancel();
    /// In game time, on the current scheduler.
    void CancelAfter(float seconds);

private:
    std::shared_ptr<CancellationToken::State> state_;
};

}  // namespace engine
