#pragma once

#include <algorithm>

#include "client/base/core/extensions/callback_extensions.h"

namespace KestrowLib {

/// Opens at the last of so many knocks, at least one: `MultiGate(3, Delegate<void()>::Of<&Lobby::Show>(this))`.
class MultiGate {
public:
    explicit MultiGate(int requiresKnocks, engine::Delegate<void()> onOpen = {}, engine::Delegate<void()> onClose = {})
        : requiresKnocks_(std::max(1, requiresKnocks)), onOpen_(std::move(onOpen)), onClose_(std::move(onClose)) {}

    int RequiresKnocks() const { return requiresKnocks_; }
    int Knocks() const { return knocks_; }
    bool IsOpen() const { return knocks_ == requiresKnocks_; }

    /// Answers whether the gate is open now.
    bool Knock() {
        if (!IsOpen()) SetKnocks(knocks_ + 1);
        return IsOpen();
    }
    void Open() {
        if (!IsOpen()) SetKnocks(requiresKnocks_);
    }
    /// Calls back also when the gate was closed.
    void Close() {
        knocks_ = 0;
        Kestrow::SDK::Extensions::SafeInvoke(onClose_);
    }

private:
    void SetKnocks(int knocks) {
        knocks_ = knocks;
        if (IsOpen()) Kestrow::SDK::Extensions::SafeInvoke(onOpen_);
    }

    int requiresKnocks_;
    int knocks_ = 0;
    engine::Delegate<void()> onOpen_;
    engine::Delegate<void()> onClose_;
};

}  // namespace KestrowLib
