/*
 * Draws the reels of the slot machine and the rows of its paytable. A reel is an endless strip of
 * numbered places, of which the last four are kept in a ring. Each update moves the position on;
 * MoveTo gives symbols to the places that come near, and Show lays the four sprites around the
 * line. StopOn names a place that has no symbol yet, the reel runs up to it, dips below the line
 * for a moment, and Rest then reports the stop.
 */
#include "client/features/minigames/slots/slots_parts.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/types/type.h"

namespace KestrowLib::Minigames {

namespace {

constexpr float Distance = 130;  ///< from symbol to symbol
constexpr float Size = 112, SizeOnLine = 124;

/// From 0 up to `height` and back to 0 within `seconds`.
float Bump(float time, float seconds, float height) {
    // Infinity, which the reel uses for "never", fails the comparison and gives 0. Half way
    // through the sine is 1: 0.09 of 0.18 seconds with a height of 12 gives 12.
    return time < seconds ? height * std::sin(std::numbers::pi_v<float> * time / seconds) : 0;
}

/// In the shortest form: x2.5, x10. A third has only as many digits as there is room for.
std::string Times(double multiplier) {
    std::array<char, 64> text{'x'};
    // As a float a third takes the digits 0.33333334, as a double it would take twice as many. Any
    // finite float in fixed notation fits into the 63 characters after the x.
    const auto end =
        std::to_chars(text.data() + 1, text.data() + text.size(), float(multiplier), std::chars_format::fixed);
    return {text.data(), end.ptr};
}

std::string SymbolSprite(int symbol) { return "symbol" + std::to_string(symbol); }

}  // namespace

// A reel

void MinigameSlotsColumnWidget::Describe(engine::ClassBuilder<MinigameSlotsColumnWidget>& type) {
    type.Base<Node>()
        .Field("numSymbols", &MinigameSlotsColumnWidget::numSymbols_)
        .Field("maxSpeed", &MinigameSlotsColumnWidget::maxSpeed_);
}

void MinigameSlotsColumnWidget::OnAwake() {
    Node::OnAwake();
    for (std::size_t i = 0; i < sprites_.size(); ++i)
        sprites_[i] = GetChildSprite("SpriteMSMachineSymbol" + std::to_string(i));
    // MoveTo starts to fill at place 1, because lastPlace_ is 0 at first, so place 0 gets its
    // symbol here.
    symbols_[0] = engine::Application::Current().Random().Below(numSymbols_);
    MoveTo(position_);
    UpdateHandlers::RegisterUpdateCallback(*this);
}

void MinigameSlotsColumnWidget::RunCarrousel() {
    isRunning_ = true;
    end_.reset();
    sinceEnd_ = sinceHop_ = Never;
}

/// Further on than what is in sight already.
void MinigameSlotsColumnWidget::StopOn(int symbol, float seconds) {
    if (!isRunning_) RunCarrousel();
    // A place that has its symbol already can't be given another, hence at least lastPlace_ + 1.
    // From position 1 at 20 symbols a second, half a second leads to place 11; with 0 seconds it
    // would be place 4, since 3 is the last one filled.
    end_ = std::max(lastPlace_ + 1, int(std::ceil(position_ + maxSpeed_ * seconds)));
    endSymbol_ = symbol;
}

void MinigameSlotsColumnWidget::QuickStop() {
    if (!isRunning_ || !end_) return;
    // MoveTo also fills the places that are skipped, so the end symbol stands on the line just as
    // after a full run.
    MoveTo(float(*end_));
    Rest();
}

void MinigameSlotsColumnWidget::OnUpdate() {
    constexpr float Overshooting = 0.18f;
    Node::OnUpdate();
    const float seconds = engine::Application::Current().Clock().Delta();
    sinceHop_ += seconds;
    if (isRunning_ && sinceEnd_ == Never) {
        const float next = position_ + maxSpeed_ * seconds;
        // The minimum makes the reel land exactly on the end however long the frame was, which the
        // comparison for equality below relies on.
        MoveTo(end_ ? std::min(next, float(*end_)) : next);
        if (end_ && position_ == float(*end_)) sinceEnd_ = 0;
    } else if (isRunning_) {
        sinceEnd_ += seconds;
        if (sinceEnd_ >= Overshooting) Rest();
    }
    Show();
}

/// Counts places anew from time to time, so that the numbers stay exact however long it turns.
void MinigameSlotsColumnWidget::Rest() {
    isRunning_ = false;
    sinceEnd_ = Never;
    // Takes off whole rounds of four, so that place % InSight still finds the same symbols and
    // sprites. At position 11 that is 8: the position becomes 3 and lastPlace_ goes from 13 to 5.
    // The - 1 keeps the position at 1 or more, so the place below the line never gets negative.
    const int turns = (int(position_) - 1) / InSight * InSight;
    position_ -= float(turns);
    lastPlace_ -= turns;
    end_.reset();
    Show();
    // Comes last, so that a listener finds the reel at rest and may start it again.
    OnCarrouselStopped();
}

int MinigameSlotsColumnWidget::Place() const { return int(std::lround(position_)); }

void MinigameSlotsColumnWidget::MoveTo(float position) {
    position_ = position;
    // Keeps two places above the line filled, before they come into sight. Without an end the
    // comparison below is false for each place, and the symbol is a random one.
    while (lastPlace_ < int(std::floor(position)) + 2) {
        ++lastPlace_;
        symbols_[std::size_t(lastPlace_ % InSight)] =
            end_ == lastPlace_ ? *endSymbol_ : engine::Application::Current().Random().Below(numSymbols_);
    }
}

void MinigameSlotsColumnWidget::Show() {
    constexpr float Overshoot = 12, Hopping = 0.35f, HopHeight = 18;
    // The dip lasts as long as Overshooting in OnUpdate; the two values have to change together,
    // or Rest cuts it short or comes late.
    const float shift = sinceEnd_ == Never ? 0 : Bump(sinceEnd_, 0.18f, Overshoot);
    const int first = lastPlace_ - InSight + 1;
    for (int place = first; place <= lastPlace_; ++place) {
        engine::SpriteRenderer* const sprite = sprites_[std::size_t(place % InSight)].Get();
        if (!sprite) continue;
        ShowSprite(sprite, SymbolSprite(At(place)));
        const float away = float(place) - position_;
        const float hop = place == Place() ? Bump(sinceHop_, Hopping, HopHeight) : 0;
        auto& transform = sprite->Transform();
        transform.SetLocalPosition({0, away * Distance - shift + hop, transform.LocalPosition().z});
        // Shrinks evenly from 124 on the line to 112 one place away; half a place away it is 118.
        // The scale is relative to the size on the line, so there it is 1.
        const float size = Size + (SizeOnLine - Size) * std::max(0.f, 1 - std::abs(away));
        transform.SetLocalScale(engine::Vec3(size / SizeOnLine, size / SizeOnLine, 1));
    }
}

// The paytable

void MinigameSlotsCombinationWidget::Describe(engine::ClassBuilder<MinigameSlotsCombinationWidget>& type) {
    type.Base<Node>();
}

void MinigameSlotsCombinationWidget::Init(const REST::Minigames::PaytableCombinationWrapper& combination) {
    for (std::size_t i = 0; i < 3; ++i) {
        engine::SpriteRenderer* const sprite = GetChildSprite("SpriteSymbol" + std::to_string(i));
        // A negative symbol, or one missing from a short combination, switches its sprite off:
        // with two symbols the third sprite is hidden.
        const bool isSeen = i < combination.Symbols.size() && combination.Symbols[i] >= 0;
        if (sprite) sprite->Object().SetActive(isSeen);
        if (isSeen) ShowSprite(sprite, SymbolSprite(combination.Symbols[i]));
    }
    if (auto* const label = GetChildLabel("LabelMultiplier")) label->SetText(Times(combination.Multiplier));
}

}  // namespace KestrowLib::Minigames
