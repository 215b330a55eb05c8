#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/game_names.h"
#include "client/shell/progress_bar.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::Ui {

namespace Sliders {

/// How near the next milestone of the season is, and which one that is.
class BattlePassSlider : public Actor {
public:
    static void Describe(ClassBuilder<BattlePassSlider>& type);

    void UpdateCurrentMilestoneText();
    void UpdateProgress();

private:
    Ref<ProgressBar> bar_;
    Ref<KestrowLib::LocalizedLabel> progress_;
    Ref<engine::TextRenderer> milestone_;
};

}  // namespace Sliders
}  // namespace TandrelRudivirod::Presentation::Ui
