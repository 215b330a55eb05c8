#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/features/admin/admin_rows.h"
#include "client/servers/settings/prefs.h"

namespace KestrowLib {

/// Base of the tools' window and of its panels.
class AdminMenuWidget : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AdminMenuWidget>& type);

    /// For who acts on the game behind the window.
    void HideWindow() const;

    /// The first one of that name below this object that has such a component.
    template <class T>
    T* GetChild(const std::string& name) const {
        const engine::SceneObject* const child = Object().FindDescendant(name);
        return child ? child->Get<T>() : nullptr;
    }
};

/// What the window needs of a panel.
class IAdminMenuCategory {
public:
    virtual ~IAdminMenuCategory() = default;
    virtual void OnOpen() = 0;
    virtual void OnClose() = 0;
    virtual engine::SceneObject& GetSceneObject() = 0;
};

/// The hidden window of the game's own staff: a list of tools at the left, the chosen one at the right. Players never
/// see it: the buttons that open it are only there for whom the game server names an administrator.
class AdminMenu : public AdminMenuWidget {
public:
    struct Category {
        std::string Title;
        std::string TemplateResource;
        bool AdminOnly = false;
        engine::Ref<Kestrow::SDK::UI::Button> CategoryButton{};

        std::string GetDisplayTitle() const { return AdminOnly ? Title + " (A)" : Title; }
        /// A panel of its own each time; none without its template, which is logged.
        engine::SceneObject* LoadTemplate() const;
    };

    static void Describe(engine::ClassBuilder<AdminMenu>& type);

    /// At the start of the game: opens the window where the settings say so, or its small button where the makers'
    /// build server answers with its list, which is then told.
    static void Init(engine::Delegate<void()> isInCi);
    /// Not while there is one, unless forced. Full: with its panels, not as a small button.
    static void Open(bool full, bool force = false);
    static void Close();
    static bool CanOpen() { return !instance_; }
    static bool IsOpen() { return bool(instance_); }
    static bool IsShowing() { return instance_ && !instance_->isHidden_; }
    static bool IsHidden() { return instance_ && instance_->isHidden_; }
    static bool CanShowMenuButton();
    /// An administrator plays, or this build is one for testers.
    static bool IsForTester();
    /// Somebody logged in. Who is no administrator keeps nothing of what one has left open.
    static void OnLogin();
    /// A touch on the small button is for nobody behind it.
    static bool IsInputBlocked(engine::Vec2 pixel);
    /// In the order of their buttons.
    static std::vector<Category>& Categories();
    /// In a later step: the panel that asks for it ends then.
    void OpenCategoryLater(const std::string& templateResource);

    void Show(bool show);
    void OpenCategory(Category& category);
    IAdminMenuCategory* CurrentPanel() const { return currentSpawnedCategory_; }

protected:
    void OnAwake() override;
    void OnDie() override;

private:
    void AddButtons();
    void HideAdminMenu() { Show(false); }
    void ShowAgain() { Show(true); }
    void CloseAdminMenu() { Close(); }
    /// Hides it.
    bool TakeBackKey();
    void ClosePanel();

    static inline engine::Ref<AdminMenu> instance_;
    static inline std::optional<bool> openFullVersion_;

    engine::Ref<engine::SceneObject> mainPanel_, showButton_, categoryPanel_, contentPanel_;
    engine::Ref<engine::TextRenderer> title_;
    std::shared_ptr<const engine::SceneObject> categoryButtonTemplate_;
    Category* currentCategory_ = nullptr;
    engine::Ref<engine::SceneObject> panel_;
    IAdminMenuCategory* currentSpawnedCategory_ = nullptr;
    bool isHidden_ = false, holdsMiniGame_ = false;
};

/// Base of all panels: lines in a list, see AdminRows. What one of them keeps on this device lies under a key of its
/// class, so that two panels may use the same short key:
///   class AdminUrlMenu : public AdminMenuCategory<AdminUrlMenu> { … void OnOpen() override { … } };
template <class Self>
class AdminMenuCategory : public AdminMenuWidget, public IAdminMenuCategory {
public:
    void OnOpen() override {}
    void OnClose() override {}
    engine::SceneObject& GetSceneObject() override { return Object(); }

    /// Only for administrators, not for other testers.
    static constexpr bool ADMIN_ONLY = false;
    /// The panel's line in the window.
    static AdminMenu::Category CreateCategory() { return {Self::MENU_TITLE, Self::MENU_TEMPLATE, Self::ADMIN_ONLY}; }

    /// "game.admin.KestrowLib.AdminGameMenu.environment"
    static std::string GetPropKey(const std::string& key) {
        static const std::string prefix = "game.admin." + engine::TypeOf<Self>().FullName() + ".";
        return prefix + key;
    }
    template <class T>
    static T Get(const std::string& key, T defaultValue) {
        return Prefs::Get(GetPropKey(key), std::move(defaultValue));
    }
    static void Set(const std::string& key, const engine::Value& value) { Prefs::Set(GetPropKey(key), value); }

protected:
    void OnAwake() override {
        AdminMenuWidget::OnAwake();
        rows_ = AdminRows(Object());
    }

    AdminRows rows_;
};

}  // namespace KestrowLib
