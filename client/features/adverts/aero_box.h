#pragma once

#include <optional>

#include "client/base/core/behaviour/actor.h"

namespace KestrowLib {

/// A present that crosses the screen from left to right, each time at other heights. A tap on it leads to the video
/// that pays for it. It rests out of sight until it is sent off:
///   box.SetMovingDelay(60);
class AeroFlight {
public:
    enum class AeroState { INIT, MOVING, REACHED_END, SELECTED };

    virtual ~AeroFlight() = default;

    void SetMovingDelay(float seconds) { delay_ = seconds; }
    AeroState State() const { return state_; }

protected:
    template <class Widget>
    static void DescribeFlight(engine::ClassBuilder<Widget>& type) {
        type.Field("moveSpeed", &Widget::moveSpeed_)
            .Field("verticalOffsetBottom", &Widget::verticalOffsetBottom_)
            .Field("verticalOffsetTop", &Widget::verticalOffsetTop_)
            .Field("horizontalOffset", &Widget::horizontalOffset_)
            .Field("cyclable", &Widget::cyclable_)
            .Field("cycleCount", &Widget::cycleCount_);
    }

    void Init();
    /// In every frame.
    void Fly();
    void Select();

    /// How large the part of the screen is that it crosses. The screen may turn meanwhile.
    virtual engine::Vec2 Sky() const = 0;
    /// From the lower left corner of that part.
    virtual void MoveTo(engine::Vec2 place) = 0;
    virtual engine::SceneObject& Box() = 0;

private:
    void Place();
    void End(AeroState state);

    // Of its template: in units of the screen that it is on, and a second.
    float moveSpeed_ = 120, verticalOffsetBottom_ = 0, verticalOffsetTop_ = 0, horizontalOffset_ = 0;
    bool cyclable_ = false;
    int cycleCount_ = 1;

    AeroState state_ = AeroState::INIT;
    std::optional<float> delay_;  ///< seconds until it moves; none before it is sent off
    int cycle_ = 0;
    float x_ = 0, firstHeight_ = 0, lastHeight_ = 0;  ///< heights are parts of what the offsets leave
};

/// Such a present on a newer screen, in the rectangle around it.
class AeroWidgetCanvas : public Kestrow::SDK::Behaviour::Actor, public AeroFlight {
public:
    static void Describe(engine::ClassBuilder<AeroWidgetCanvas>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
    void Frame() override { Fly(); }

    engine::Vec2 Sky() const override;
    void MoveTo(engine::Vec2 place) override;
    engine::SceneObject& Box() override { return Object(); }
};

/// Where such presents fly: in the lobby, one at a time, as often as campaigns say so, and only while a video brings
/// the player something.
class AeroManager : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AeroManager>& type);

protected:
    void OnAwake() override;

private:
    engine::Task<> ShowAeroWidget(float delay);

    std::shared_ptr<const engine::SceneObject> template_;
    engine::Ref<engine::SceneObject> widget_;
    bool isAsking_ = false;
};

}  // namespace KestrowLib
