/*
 * Binds widgets to data providers and loads the templates they are copied from. SetData swaps the
 * provider and its registration, then Updated leads to UpdateElements, which looks up the children
 * before the first display. LoadTemplate finds a template by the attributes of the class, first in
 * the cache, then by path, then in a bundle.
 */
#include "client/screens/legacy_ui/lists/ui_widget.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/screens/content/resources/redirector.h"

namespace KestrowLib::UI {

using Kestrow::SDK::Diagnostics::CoreLogger;

const UIWidgetAttribute* UIWidgetAttribute::GetAttribute(const engine::Type& type) {
    return type.Attributes().Find<UIWidgetAttribute>();
}

void UIWidget::Describe(engine::ClassBuilder<UIWidget>& type) { type.Base<Widget>(); }

void UIWidget::OnDie() {
    // Undoes the registration made in UpdateProvider while the widget is still whole.
    if (provider_) provider_->Unregister(*this);
    Widget::OnDie();
}

IDataBinding& UIWidget::SetData(DataProviderPtr provider) {
    if (!CheckProviderChanged(provider)) return *this;
    UpdateProvider(std::move(provider));
    Updated();
    return *this;
}

void UIWidget::Updated() {
    if (provider_ && CanUpdateElements()) UpdateElements();
}

void UIWidget::UpdateElements() {
    // The flag is set before the call, and stays set until InvalidateUiElementCache clears it.
    if (!std::exchange(hasElements_, true)) CacheUiElements();
}

bool UIWidget::CheckProviderChanged(const DataProviderPtr& provider) const {
    // An empty provider counts as a change, so SetData can detach the widget; Updated then shows
    // nothing new.
    return !provider || provider != provider_ || provider->IsDirty();
}

void UIWidget::UpdateProvider(DataProviderPtr provider) {
    // A dirty provider may be the one already held. Unregistering first keeps it from being
    // registered twice.
    if (provider_) provider_->Unregister(*this);
    provider_ = std::move(provider);
    if (!provider_) return;
    provider_->SetDirty(false);
    provider_->Register(*this);
}

engine::Task<UIWidgetManager::Loaded> UIWidgetManager::LoadTemplate(const engine::Type& type, std::string customName) {
    const auto* place = UIWidgetAttribute::GetAttribute(type);
    if (!place || place->Folder.empty()) {
        CoreLogger::UI().Error()("Can not load a UIWidget that does not have a UIWidgetAttribute or no prefab set.");
        co_return Loaded();
    }
    struct TemplateCache {
        std::map<const engine::Type*, std::shared_ptr<engine::SceneObject>> templates;
    };
    auto& cache = engine::Application::Current().Get<TemplateCache>().templates;
    const auto* pooled = UIWidgetPooledAttribute::GetAttribute(type);
    auto* pools = SceneObjectPool::Instance();
    // The short way needs both the kept template and its pool; if either is missing, the template
    // is loaded below.
    if (const auto known = cache.find(&type); pooled && pooled->Cache && pools && known != cache.end())
        if (const auto pool = pools->GetPoolByTemplate(known->second.get())) co_return Loaded{known->second, pool};

    const std::string name = customName.empty() ? type.Name() : customName;
    // Folder "Chats" with the custom name "Small" gives "Templates/Chats/Small".
    const std::string path = std::string(TEMPLATE_FOLDER) + "/" + place->Folder + "/" + name;
    Loaded loaded;
    if (Redirector::Exists(path)) loaded.original = co_await Redirector::LoadResourceAsync<engine::SceneObject>(path);
    const auto* bundles = loaded.original ? nullptr : AssetBundleManager::Instance();
    if (bundles) loaded.original = bundles->GetAssetFromBundle(place->Folder);
    if (!loaded.original) {
        CoreLogger::UI().Error()(":UIWidgetManager: Unable to load UIWidget prefab from path {0} or bundle {1}", path,
                                 place->Folder);
        co_return loaded;
    }
    // A failed load has returned above, so it is not kept and the next call tries again.
    if (pooled && pooled->Cache) cache[&type] = loaded.original;
    if (pooled && pooled->Pool && pools) loaded.pool = pools->InitPool(loaded.original.get(), pooled->Config);
    co_return loaded;
}

}  // namespace KestrowLib::UI
