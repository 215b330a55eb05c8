#pragma once

#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/lists/ui_widget.h"

namespace KestrowLib::UI {

/// A block of a panel of notifications: a header, and an element for each item of a ListDataProvider. It doesn't
/// scroll. See NotificationSection. Children: "Header" and "Content", each with a GridLayout.
class NotificationSectionBase : public UIWidget {
public:
    static void Describe(engine::ClassBuilder<NotificationSectionBase>& type);

    bool IsReady() const { return template_ != nullptr; }
    void Updated() override;
    engine::Delegate<void(NotificationSectionBase&)> OnLayoutFinished;

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    void CacheUiElements() override;
    void UpdateProvider(DataProviderPtr provider) override;

    virtual const engine::Type& ElementType() const = 0;
    virtual engine::Task<UIWidgetManager::Loaded> LoadElementTemplate() {
        return UIWidgetManager::LoadTemplate(ElementType());
    }
    virtual void UpdateHeader() {}
    /// A new element, before it gets its item.
    virtual void PostSpawn(UIWidget&) {}

private:
    engine::Task<> InitializeElementTemplate();
    void RefreshList(const UITypes::IListDataProvider& items);

    std::shared_ptr<engine::SceneObject> template_;
    engine::Ref<GridLayout> header_, content_;
    std::vector<engine::Ref<UIWidget>> views_;
    bool pendingRefresh_ = false;
    int headerLayoutCounter_ = 2;  ///< frames until its texts are there
};

///   class RequestsSection : public NotificationSection<FriendRequestRow> { … };
template <class Element>
class NotificationSection : public NotificationSectionBase {
protected:
    const engine::Type& ElementType() const override { return engine::TypeOf<Element>(); }
};

}  // namespace KestrowLib::UI
