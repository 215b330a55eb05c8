#pragma once

#include <vector>

#include "client/screens/legacy_ui/input/input_data.h"

namespace KestrowLib {

/// Touches that nobody does: what is pushed here takes the place of the player's own, the last one first, each when its
/// time has come.
class SpriteInput {
public:
    struct SpriteInputData {
        float TriggerTime = 0;  ///< seconds of game time
        UITypes::InputData InputData;
    };

    static void Push(const SpriteInputData& input) { Stack().push_back(input); }
    static bool HasInput();
    static bool TryGetInput(UITypes::InputData& data);

private:
    static std::vector<SpriteInputData>& Stack();
};

}  // namespace KestrowLib
