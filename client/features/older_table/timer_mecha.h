#pragma once

#include <vector>

#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// The time of a turn as a bar with a figure at its tip, beside the seat whose turn it is. Its parts are named in the
/// template, or are the children "Mecha", "TimerLabel", "TimerMecha" (what moves to the seat; else the whole) and
/// "AnimatedMecha".
///   timer->StartCountdown(20, table.ToTablePosition(seat));
class TimerMecha : public Node {
public:
    static void Describe(engine::ClassBuilder<TimerMecha>& type);

    /// Seconds, and where the seat is seen from the local player's: 0 is their own.
    virtual void StartCountdown(float turnDuration, int tablePosition);
    virtual void StopCountdown();

    static engine::Rotation GetTimerRotation(int tablePosition);
    static engine::Vec3 GetTimerLabelOffset(int tablePosition);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void FindParts();
    void Show(bool show);
    void ShowSeconds();
    void PlaceAt(int tablePosition);
    void PlaceFigure();

    std::vector<engine::Ref<engine::Transform>> timerPositions_;  ///< by place at the table
    engine::Ref<engine::SpriteRenderer> mecha_;
    engine::Ref<engine::TextRenderer> timerLabel_;
    engine::Ref<engine::SceneObject> timer_, animatedMecha_;
    float mechaSeconds_ = 0, turnDuration_ = 0;
    int remainingSeconds_ = 0;
    float counterTime_ = 0;
    float originalXScale_ = 1;
    bool timerActive_ = false;
};

}  // namespace KestrowLib
