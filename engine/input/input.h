#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/math/vec.h"

namespace engine {

enum class PointerPhase { Began, Moved, Resting, Ended, Cancelled };

/// One finger, or the mouse, in this frame. Positions are pixels from the lower left.
struct Pointer {
    int id = 0;  ///< 0 is the mouse or the first finger
    int button = 0;
    Vec2 position;
    Vec2 pressPosition;
    Vec2 delta;
    PointerPhase phase = PointerPhase::Resting;
    float pressedFor = 0;  ///< unscaled seconds
};

/// The last four stand for their shortcuts, whatever keys those have.
enum class Key { Escape, Enter, Backspace, Delete, Left, Right, Home, End, Tab, SelectAll, Copy, Cut, Paste, Count };

/// What the player does with the device, frame by frame: `Application::Current().Get<Input>()`. The main loop feeds it;
/// so do tests.
class Input {
public:
    /// The fingers that touch the screen, or left it in this frame.
    const std::vector<Pointer>& Pointers() const { return pointers_; }
    const Pointer* Find(int id) const;
    bool WentDown(Key key) const { return down_[std::size_t(key)]; }
    /// The back key went down, whoever took it.
    bool WentBack() const { return wentBack_; }
    bool IsShiftHeld() const { return isShiftHeld_; }
    /// The back key of a phone, which is Escape at a desk, is offered to each of these, the newest first, until one
    /// answers that it took it. Nobody sees the key go down then. A window in front adds itself while it is open:
    ///   input.OnBack(Delegate<bool()>::Of<&Question::Close>(this));
    void OnBack(Delegate<bool()> taker);
    void RemoveOnBack(const Delegate<bool()>& taker) { std::erase(backTakers_, taker); }
    /// Mouse wheel of this frame, and where the mouse was last heard of, pressed or not.
    Vec2 Wheel() const { return wheel_; }
    Vec2 MousePlace() const { return mouse_; }
    /// Typed in this frame, as UTF-8; also the part of a word that is still being composed.
    const std::string& Typed() const { return typed_; }
    const std::string& Composing() const { return composing_; }

    // What the device reports. It counts from the next frame on.
    void Press(int id, Vec2 position, int button = 0);
    void Move(int id, Vec2 position);
    void Release(int id, Vec2 position);
    void CancelAll();
    void PressKey(Key key);
    void HoldShift(bool held) { isShiftHeld_ = held; }
    void Scroll(Vec2 amount);
    void Type(const std::string& text);
    void Compose(const std::string& text);

    /// Takes what was reported since the last frame.
    void BeginFrame(float seconds);

private:
    struct Report {
        enum { Press, Move, Release, Cancel } kind;
        int id;
        int button;
        Vec2 position;
    };

    void OfferBackKey();

    std::vector<Pointer> pointers_;
    std::vector<Report> reports_;
    std::vector<Delegate<bool()>> backTakers_;
    std::array<bool, std::size_t(Key::Count)> down_{}, nextDown_{};
    bool isShiftHeld_ = false;
    bool wentBack_ = false;
    Vec2 wheel_, nextWheel_, mouse_;
    std::string typed_, nextTyped_, composing_;
};

}  // namespace engine
