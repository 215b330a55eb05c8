#pragma once

#include "client/features/tutorial/step_records.h"

namespace Kestrow::SDK::Tutorial {

class TutorialStep;

/// What a step can do to the screen, by the names that servers use. An unknown one is told to the log and does nothing.
void Execute(const TutorialAction& action, TutorialStep& step);

/// For what happens once and leaves nothing on the screen, whether or not the step is seen by then: it comes that many
/// seconds from now, and its own delay later. False for all other actions.
bool ExecuteAlone(const TutorialAction& action, float delay);

/// The action points at something that the player is to touch.
bool AsksForTouch(const TutorialAction& action);

/// The action can't do its part without what it speaks of. Words with a place of their own can.
bool NeedsTarget(const TutorialAction& action);

}  // namespace Kestrow::SDK::Tutorial
