#pragma once

#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/lists/data_provider.h"

namespace KestrowLib::UI {

/// Where the template of a widget's class lies: templates/FOLDER under the name of the class.
///   type.Base<UIWidget>().With(UIWidgetAttribute{"Friends"});
struct UIWidgetAttribute : engine::Attribute {
    explicit UIWidgetAttribute(std::string folder) : Folder(std::move(folder)) {}
    std::string Folder;
    /// Of exactly this class, or none.
    static const UIWidgetAttribute* GetAttribute(const engine::Type& type);
};

/// Widgets of this class and those derived from it come and go often.
struct UIWidgetPooledAttribute : engine::Attribute {
    explicit UIWidgetPooledAttribute(bool cache = true, bool pool = true,
                                     PoolConfig config = {-1, -1, PoolBehaviorType::UIDefault})
        : Cache(cache), Pool(pool), Config(config) {}
    bool Cache;  ///< its template stays loaded
    bool Pool;   ///< its objects are used again
    PoolConfig Config;
    static const UIWidgetPooledAttribute* GetAttribute(const engine::Type& type) {
        return type.FindAttribute<UIWidgetPooledAttribute>();
    }
};

/// A widget that shows what a data provider holds, and follows its changes:
///   class FriendRow : public UIWidget {
///       void CacheUiElements() override { name_ = GetChildLabel("LabelName"); }
///       void UpdateElements() override { UIWidget::UpdateElements(); name_->SetText(…); }
///   };
///   row.SetData(friendRecord);
class UIWidget : public Widget, public IDataBinding {
public:
    static void Describe(engine::ClassBuilder<UIWidget>& type);

    /// Again only if it is another one, or has changed.
    IDataBinding& SetData(DataProviderPtr provider) override;
    DataProviderPtr GetData() const override { return provider_; }
    void Updated() override;

    /// A copy of the template of the class, below the parent. None when there is no such template, or the parent has
    /// gone meanwhile.
    template <class T>
    static engine::Task<T*> InstantiateWidget(engine::Ref<engine::SceneObject> parent, std::string customName = {});

protected:
    void OnDie() override;

    /// Shows the data. Call the base's own first.
    virtual void UpdateElements();
    /// The place to look up children: once, before the first UpdateElements.
    virtual void CacheUiElements() {}
    void InvalidateUiElementCache() { hasElements_ = false; }
    virtual bool CanUpdateElements() const { return true; }
    virtual bool CheckProviderChanged(const DataProviderPtr& provider) const;
    virtual void UpdateProvider(DataProviderPtr provider);

private:
    DataProviderPtr provider_;
    bool hasElements_ = false;
};

/// Loads the templates of widgets by their classes.
class UIWidgetManager {
public:
    static constexpr const char* TEMPLATE_FOLDER = "Templates";

    struct Loaded {
        std::shared_ptr<engine::SceneObject> original;  ///< none when there is none; the log has the reason
        std::shared_ptr<Pool> pool;                     ///< of a class whose objects are pooled
    };
    static engine::Task<Loaded> LoadTemplate(const engine::Type& type, std::string customName = {});
};

template <class T>
engine::Task<T*> UIWidget::InstantiateWidget(engine::Ref<engine::SceneObject> parent, std::string customName) {
    const bool hasParent = bool(parent);
    const UIWidgetManager::Loaded loaded =
        co_await UIWidgetManager::LoadTemplate(engine::TypeOf<T>(), std::move(customName));
    if (!loaded.original || (hasParent && !parent)) co_return nullptr;
    engine::SceneObject& made = engine::Application::Current().Scenes().Clone(*loaded.original, parent.Get());
    co_return made.Get<T>();
}

}  // namespace KestrowLib::UI
