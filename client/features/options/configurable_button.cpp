#include "client/features/options/configurable_button.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Presentation {

void ConfigurableButton::Describe(engine::ClassBuilder<ConfigurableButton>& type) {
    type.Base<Actor>()
        .Field("button", &ConfigurableButton::button_)
        .Field("buttonText", &ConfigurableButton::buttonText_)
        .Field("configurableText", &ConfigurableButton::configurableText_);
}

void ConfigurableButton::SetText(const std::string& text) {
    if (configurableText_ && buttonText_) return buttonText_->SetText(text);
    RudivirodLogger::Rudivirod().Error()("Trying to set text to not configurable text for object {0}", Object().Name());
}

}  // namespace TandrelRudivirod::Presentation
