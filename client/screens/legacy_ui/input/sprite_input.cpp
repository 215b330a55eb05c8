#include "client/screens/legacy_ui/input/sprite_input.h"

#include "engine/app/application.h"

namespace KestrowLib {

std::vector<SpriteInput::SpriteInputData>& SpriteInput::Stack() {
    struct SpriteInputStack {
        std::vector<SpriteInputData> inputs;
    };
    return engine::Application::Current().Get<SpriteInputStack>().inputs;
}

bool SpriteInput::HasInput() {
    return !Stack().empty() && engine::Application::Current().Clock().Time() >= Stack().back().TriggerTime;
}

bool SpriteInput::TryGetInput(UITypes::InputData& data) {
    if (!HasInput()) return false;
    data = Stack().back().InputData;
    Stack().pop_back();
    return true;
}

}  // namespace KestrowLib
