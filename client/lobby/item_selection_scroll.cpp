/*
 * Rebuilds a row of panels around an asynchronous load. Reload empties the row and starts a
 * numbered load without waiting for it; the derived class adds panels and ends with ShowPanels. A
 * newer load doesn't stop an older one, so LoadData has to ask IsNewest after each wait.
 */
#include "client/lobby/item_selection_scroll.h"

#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

void ItemSelectionScroll::Describe(ClassBuilder<ItemSelectionScroll>& type) {
    type.Base<Actor>()
        .Field("container", &ItemSelectionScroll::container_)
        .Field("scrollView", &ItemSelectionScroll::scrollView_);
}

void ItemSelectionScroll::Reload() {
    ClearData();
    ClearPanels();
    Load();
}

engine::Task<> ItemSelectionScroll::Load() {
    const int load = ++loads_;
    isLoading_ = true;
    co_await LoadData(load);
    // If load 1 ends while load 2 is under way, the flag stays set for load 2.
    if (IsNewest(load)) isLoading_ = false;
}

void ItemSelectionScroll::ClearPanels() {
    if (!container_) return;
    const auto panels = container_->Children();
    for (const auto& panel : panels) panel->DestroyNow();
    ShowPanels();
}

SceneObject& ItemSelectionScroll::AddPanel(const std::shared_ptr<const SceneObject>& original) {
    return engine::Application::Current().Scenes().Clone(*original, container_.Get());
}

void ItemSelectionScroll::ShowPanels() {
    if (scrollView_) scrollView_->Refresh();
}

}  // namespace TandrelRudivirod::Presentation
