/*
 * Shows a list provider as one element per item, under a header. New data or a change only sets
 * pendingRefresh_; the work is done in OnLateUpdate, once the element template has loaded, the
 * data is a list and the content grid exists. Until then the mark stays set, so no change is lost,
 * and several changes between two late updates cost one refresh.
 */
#include "client/screens/legacy_ui/lists/notification_section.h"

#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"

namespace KestrowLib::UI {

void NotificationSectionBase::Describe(engine::ClassBuilder<NotificationSectionBase>& type) { type.Base<UIWidget>(); }

void NotificationSectionBase::OnAwake() {
    UIWidget::OnAwake();
    InitializeElementTemplate();
    CacheUiElements();
    UpdateHeader();
    UpdateHandlers::RegisterUpdateCallback(*this, true);
}

engine::Task<> NotificationSectionBase::InitializeElementTemplate() {
    const UIWidgetManager::Loaded loaded = co_await LoadElementTemplate();
    template_ = loaded.original;
    // Without a template the section stays unready, and OnLateUpdate goes on skipping the refresh.
    if (!IsReady())
        Kestrow::SDK::Diagnostics::CoreLogger::UI().Error()(
            "Failed to initialize element template for NotificationSection. Check log for details!");
}

void NotificationSectionBase::CacheUiElements() {
    header_ = GetChildWidget<GridLayout>("Header");
    content_ = GetChildWidget<GridLayout>("Content");
    if (header_) header_->RowOrientation = GridLayout::Orientation::Vertical;
    if (content_) content_->RowOrientation = GridLayout::Orientation::Horizontal;
}

void NotificationSectionBase::UpdateProvider(DataProviderPtr provider) {
    UIWidget::UpdateProvider(std::move(provider));
    pendingRefresh_ = true;
}

void NotificationSectionBase::Updated() {
    UIWidget::Updated();
    pendingRefresh_ = true;
}

void NotificationSectionBase::OnLateUpdate() {
    UIWidget::OnLateUpdate();
    // Runs once: the count starts at 2, reaches 0 in the second late update and stays there.
    if (headerLayoutCounter_ > 0 && --headerLayoutCounter_ == 0 && header_) header_->Layout();
    const DataProviderPtr data = GetData();
    const auto* items = dynamic_cast<const UITypes::IListDataProvider*>(data.get());
    if (!pendingRefresh_ || !IsReady() || !items || !content_) return;
    // Cleared before the work, so that a change made during the refresh is kept for the next late
    // update.
    pendingRefresh_ = false;
    RefreshList(*items);
    UpdateHeader();
    content_->Layout();
    OnLayoutFinished(*this);
}

void NotificationSectionBase::RefreshList(const UITypes::IListDataProvider& items) {
    // Elements destroyed elsewhere leave empty references, which back() and SetData below would
    // otherwise run into.
    std::erase_if(views_, [](const auto& view) { return !view; });
    // Elements are reused by position: with 5 views and 3 items the last two go, and the first
    // three are given the current items.
    while (int(views_.size()) > items.Count()) {
        views_.back()->Object().DestroyNow();
        views_.pop_back();
    }
    for (int i = 0; i < items.Count(); ++i) {
        if (i == int(views_.size())) {
            auto* view = IOC::ActiveContainer::Instantiate(template_, &content_->Object()).Get<UIWidget>();
            if (!view) return;
            view->Object().SetActive(true);
            PostSpawn(*view);
            views_.emplace_back(view);
        }
        views_[std::size_t(i)]->SetData(items.Get(i));
    }
}

}  // namespace KestrowLib::UI
