/*
 * Turns the progress of single steps into one bar that never moves back between two calls of
 * Start.
 */
#include "client/shell/travel/travel_progress.h"

#include <algorithm>

namespace KestrowLib {

void TravelProgress::Start(int steps, float initialProgress) {
    steps_ = steps;
    currentStep_ = 0;
    furthest_ = -1;
    initialProgress_ = std::clamp(initialProgress, 0.f, 1.f);
    show_(initialProgress_);
}

void TravelProgress::SetProgress(float fraction) {
    if (initialProgress_ >= 1 || steps_ <= 0) return;
    const float way = std::min((float(currentStep_) + fraction) / float(steps_), 1.f);
    if (way <= furthest_) return;
    furthest_ = way;
    // With 4 steps, a start at 0.2 and the second step half done, way is 1.5 / 4 = 0.375 and the
    // bar shows 0.2 + 0.375 * 0.8 = 0.5.
    show_(initialProgress_ + way * (1 - initialProgress_));
}

void TravelProgress::NextDownload() {
    SetProgress(1);
    currentStep_ = std::clamp(currentStep_ + 1, 0, steps_);
}

}  // namespace KestrowLib
