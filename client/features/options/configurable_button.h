#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "engine/input/button.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A button whose caption may be set by the program, where the scene allows it.
class ConfigurableButton : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ConfigurableButton>& type);

    engine::TapButton* Button() const { return button_.Get(); }
    void SetText(const std::string& text);

private:
    engine::Ref<engine::TapButton> button_;
    engine::Ref<engine::TextRenderer> buttonText_;
    bool configurableText_ = false;
};

}  // namespace TandrelRudivirod::Presentation
