#pragma once

#include "client/screens/legacy_ui/controls/progress_bar.h"

namespace KestrowLib::UI::Widgets {

/// How far something has been loaded, with a tip to read meanwhile. Children: "LoadingProgress",
/// "LoadingProgressLabel", "LoadingTips".
class LoadingBar : public Widget {
public:
    static void Describe(engine::ClassBuilder<LoadingBar>& type);

    /// From 0 to 1.
    void UpdateProgress(float progress);
    /// Any of those in the string tables, "LoadingScreen.Tips.1" and so on.
    void SetRandomTip();
    /// The same in a label elsewhere, which is hidden when there are none.
    static void ShowRandomTip(engine::TextRenderer& label);

protected:
    void OnAwake() override;

private:
    engine::Ref<engine::TextRenderer> tip_, percentage_;
    engine::Ref<ProgressBar> progress_;
};

}  // namespace KestrowLib::UI::Widgets
