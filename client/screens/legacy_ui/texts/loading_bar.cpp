/*
 * Passes loading progress on to a bar and a percentage label, and picks a random tip from the
 * string tables. The children are looked up once in OnAwake, and each may be missing, in which
 * case its part is skipped.
 */
#include "client/screens/legacy_ui/texts/loading_bar.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/screens/content/texts/locales.h"
#include "engine/app/application.h"
#include "engine/base/random.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::UI::Widgets {

void LoadingBar::Describe(engine::ClassBuilder<LoadingBar>& type) { type.Base<Widget>(); }

void LoadingBar::OnAwake() {
    Widget::OnAwake();
    HasInput = false;
    PropagateTouchPassThrough = true;
    tip_ = GetChildLabel("LoadingTips");
    percentage_ = GetChildLabel("LoadingProgressLabel");
    progress_ = GetChildWidget<ProgressBar>("LoadingProgress");
    // Hidden until SetRandomTip has found something to show.
    if (tip_) tip_->Object().SetActive(false);
}

void LoadingBar::UpdateProgress(float progress) {
    // Both children get the same limited value, so 1.2 shows as a full bar and its percentage.
    progress = std::clamp(progress, 0.f, 1.f);
    if (progress_) progress_->SetProgress(progress);
    if (percentage_) percentage_->SetText(Extensions::MiscExt::Percentage(progress));
}

void LoadingBar::SetRandomTip() {
    if (tip_) ShowRandomTip(*tip_);
}

void LoadingBar::ShowRandomTip(engine::TextRenderer& label) {
    const auto tips = Locales::Instance().GetMatching("^LoadingScreen\\.Tips\\.");
    // Without tips the label goes away, and no index is drawn from an empty list.
    label.Object().SetActive(!tips.empty());
    if (!tips.empty())
        label.SetText(tips[std::size_t(engine::Application::Current().Random().Below(int(tips.size())))]);
}

}  // namespace KestrowLib::UI::Widgets
