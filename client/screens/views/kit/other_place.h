#pragma once

#include "client/base/core/game_names.h"
#include "engine/math/vec.h"

namespace TandrelRudivirod::Presentation {

/// Another place for its rectangle while something about the screen holds. Data gives it as it gives the rectangle:
///   {"class": "LyingPlace", "anchorMin": [0, 1], "anchorMax": [0, 1], "position": [466, 56], "size": [672, 116]}
/// An object may have several, of which no two hold on the same screen.
class OtherPlace : public Actor {
public:
    static void Describe(ClassBuilder<OtherPlace>& type);

protected:
    void OnAwake() override {
        Actor::OnAwake();
        Frame();
    }
    /// After the canvas and what arranges the whole screen, before whatever fits itself into the rectangle.
    int PassOrder() const override { return -997; }
    void Frame() override;

    virtual bool Holds() const = 0;
    /// Of the rectangle around it. Endless without one.
    float WidthAround() const;
    /// What it needs there, unless it goes with what is around it.
    float LeastWidthThere() const;

private:
    void ChangePlaces();

    // As those of the rectangle, with which they change places.
    engine::Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, position_, size_;
    float scale_ = 0;  ///< 0: as it is
    bool isThere_ = false;
};

/// While the screen is wider than high, and what is around it is wide enough.
class LyingPlace : public OtherPlace {
public:
    static void Describe(ClassBuilder<LyingPlace>& type);

protected:
    bool Holds() const override;
};

/// While what is around it is narrower than so many units.
class NarrowPlace : public OtherPlace {
public:
    static void Describe(ClassBuilder<NarrowPlace>& type);

protected:
    bool Holds() const override { return WidthAround() < below_; }

private:
    float below_ = 0;
};

/// On screens that stand, while what is around it is at least so many units wide: for tablets.
class WidePlace : public OtherPlace {
public:
    static void Describe(ClassBuilder<WidePlace>& type);

protected:
    bool Holds() const override;

private:
    float from_ = 840;
};

/// As large as fits into what is around it.
class FittedScale : public Actor {
public:
    static void Describe(ClassBuilder<FittedScale>& type);

protected:
    int PassOrder() const override { return -996; }
    void Frame() override;
};

/// Lets all that is below it, on an object with a CanvasGroup, come in anew when the screen was turned: by then it has
/// other places.
class TurnFade : public Actor {
public:
    static void Describe(ClassBuilder<TurnFade>& type);

protected:
    void OnStart() override;
    void Frame() override;

private:
    bool lies_ = false;
};

}  // namespace TandrelRudivirod::Presentation
