#pragma once

#include "engine/base/delegate.h"

namespace KestrowLib {

/// How far a travel has come, in equal steps. The bar that it moves never goes back.
class TravelProgress {
public:
    explicit TravelProgress(engine::Delegate<void(float)> show) : show_(std::move(show)) {}

    /// Begins with a part of the bar filled already, from 0 to 1; the steps fill the rest.
    void Start(int steps, float initialProgress);
    /// Of the present step, from 0 to 1. What is beyond counts for the next ones.
    void SetProgress(float fraction);
    /// The present step is done.
    void NextDownload();

    int CurrentStep() const { return currentStep_; }
    /// Goes back to a step that has to be done again. What is shown stays.
    void ReturnTo(int step) { currentStep_ = step; }

private:
    engine::Delegate<void(float)> show_;
    int steps_ = 0;
    int currentStep_ = 0;
    float furthest_ = -1;
    float initialProgress_ = 0;
};

}  // namespace KestrowLib
