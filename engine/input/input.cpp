#include "engine/input/input.h"

#include <algorithm>
#include <utility>

#include "engine/console/console.h"

namespace engine {

const Pointer* Input::Find(int id) const {
    for (const Pointer& pointer : pointers_)
        if (pointer.id == id) return &pointer;
    return nullptr;
}

void Input::Press(int id, Vec2 position, int button) { reports_.push_back({Report::Press, id, button, position}); }
void Input::Move(int id, Vec2 position) {
    if (id == 0) mouse_ = position;
    reports_.push_back({Report::Move, id, 0, position});
}
void Input::Release(int id, Vec2 position) { reports_.push_back({Report::Release, id, 0, position}); }
void Input::PressKey(Key key) { nextDown_[std::size_t(key)] = true; }
void Input::Scroll(Vec2 amount) { nextWheel_ += amount; }
void Input::Type(const std::string& text) { nextTyped_ += text; }
void Input::Compose(const std::string& text) { composing_ = text; }

void Input::CancelAll() {
    reports_.clear();
    for (const Pointer& pointer : pointers_) reports_.push_back({Report::Cancel, pointer.id, 0, pointer.position});
}

void Input::OnBack(Delegate<bool()> taker) {
    std::erase_if(backTakers_, [](const auto& gone) { return !gone.IsAlive(); });
    backTakers_.push_back(std::move(taker));
}

void Input::OfferBackKey() {
    const auto takers = backTakers_;
    for (auto taker = takers.rbegin(); taker != takers.rend() && WentDown(Key::Escape); ++taker) {
        // One that was asked before may have closed this one.
        if (std::find(backTakers_.begin(), backTakers_.end(), *taker) == backTakers_.end()) continue;
        try {
            down_[std::size_t(Key::Escape)] = !(*taker)();
        } catch (...) {
            LogException(std::current_exception());
        }
    }
}

void Input::BeginFrame(float seconds) {
    down_ = std::exchange(nextDown_, {});
    wheel_ = std::exchange(nextWheel_, {});
    typed_ = std::exchange(nextTyped_, {});
    const auto isOver = [](const Pointer& pointer) {
        return pointer.phase == PointerPhase::Ended || pointer.phase == PointerPhase::Cancelled;
    };
    std::erase_if(pointers_, isOver);
    for (Pointer& pointer : pointers_) {
        pointer.phase = PointerPhase::Resting;
        pointer.delta = {};
        pointer.pressedFor += seconds;
    }
    // A quick tap has its press and release in one frame: the release waits for the next, so that nobody misses it.
    std::vector<Report> later;
    for (const Report& report : reports_) {
        const auto known = std::find_if(pointers_.begin(), pointers_.end(), [&](auto& p) { return p.id == report.id; });
        const bool waits = std::any_of(later.begin(), later.end(), [&](auto& r) { return r.id == report.id; });
        if (waits || (known != pointers_.end() && known->phase == PointerPhase::Began && report.kind != Report::Move) ||
            (known != pointers_.end() && isOver(*known))) {
            later.push_back(report);
        } else if (report.kind == Report::Press) {
            if (known == pointers_.end())
                pointers_.push_back(
                    {report.id, report.button, report.position, report.position, {}, PointerPhase::Began, 0});
        } else if (known != pointers_.end()) {
            known->delta += report.position - known->position;
            known->position = report.position;
            if (report.kind == Report::Release)
                known->phase = PointerPhase::Ended;
            else if (report.kind == Report::Cancel)
                known->phase = PointerPhase::Cancelled;
            else if (known->phase == PointerPhase::Resting)
                known->phase = PointerPhase::Moved;
        }
    }
    reports_.assign(later.begin(), later.end());  // keeps its room
    wentBack_ = WentDown(Key::Escape);
    if (wentBack_) OfferBackKey();
}

}  // namespace engine
