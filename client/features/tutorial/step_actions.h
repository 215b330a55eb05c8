#pragma once

#include "client/features/tutorial/step_records.h"

namespace Kestrow::SDK::Tutorial {

class TutorialStep;

/// What a step can do to the screen, by the names that servers use. An unknown one is told to the log and does nothing.
void Execute(const TutorialAction& action, TutorialStep& step);

/// It points at something that the player is to touch.
bool AsksForTouch(const TutorialAction& action);

}  // namespace Kestrow::SDK::Tutorial
