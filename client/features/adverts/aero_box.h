#pragma once

#include "client/base/core/behaviour/actor.h"

namespace KestrowLib {

/// A present that crosses the rectangle around it from left to right, each time at other heights. A tap on it leads to
/// the video that pays for it. It rests out of sight until it is sent off:
///   box.SetMovingDelay(60);
class AeroWidgetCanvas : public Kestrow::SDK::Behaviour::Actor {
public:
    enum class AeroState { INIT, MOVING, REACHED_END, SELECTED };

    static void Describe(engine::ClassBuilder<AeroWidgetCanvas>& type);

    void SetMovingDelay(float seconds);
    AeroState State() const { return state_; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void Frame() override;

private:
    void Init();
    void Place();
    void Select();
    void End(AeroState state);

    // Of its template: in canvas units, and a second.
    float moveSpeed_ = 120, verticalOffsetBottom_ = 0, verticalOffsetTop_ = 0, horizontalOffset_ = 0;
    bool cyclable_ = false;
    int cycleCount_ = 1;

    AeroState state_ = AeroState::INIT;
    int cycle_ = 0;
    float x_ = 0, firstHeight_ = 0, lastHeight_ = 0;  ///< heights are parts of what the offsets leave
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
    engine::Ref<AeroWidgetCanvas> widget_;
    bool isAsking_ = false;
};

}  // namespace KestrowLib
