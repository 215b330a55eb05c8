#pragma once

#include <string>
#include <vector>

#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/screens/legacy_ui/menus/badge.h"
#include "client/screens/legacy_ui/widgets/check_box.h"

namespace KestrowLib {

class CornerMenu;

/// An item that knows its menu.
class ICornerMenuButton {
public:
    virtual ~ICornerMenuButton() = default;
    virtual void InitForMenu(CornerMenu& owner) = 0;
};

class CornerMenuButton : public Button, public ICornerMenuButton {
public:
    static void Describe(engine::ClassBuilder<CornerMenuButton>& type);
    void InitForMenu(CornerMenu& owner) override;
    CornerMenu* OwnerMenu() const { return ownerMenu_.Get(); }
    /// The menu opens, or closes.
    virtual void OnCornerMenuExpand(bool /*expand*/) {}

private:
    engine::Ref<CornerMenu> ownerMenu_;
};

/// Opens the boosters of a match.
class BoostersButton : public CornerMenuButton {
public:
    static void Describe(engine::ClassBuilder<BoostersButton>& type);
};

class CornerMenuCheckbox : public CheckBox, public ICornerMenuButton {
public:
    static void Describe(engine::ClassBuilder<CornerMenuCheckbox>& type);
    void InitForMenu(CornerMenu& owner) override;
    CornerMenu* OwnerMenu() const { return ownerMenu_.Get(); }

private:
    engine::Ref<CornerMenu> ownerMenu_;
};

/// A button in a lower corner that fans out a quarter circle of others: its children. Any tap closes it again, and so
/// does the back key. Children with a name of the table in corner_menu.cpp come only if the template says so, as
/// {"hasChatButton": true} for "ButtonChat", and "ButtonFriends" wherever the game has friends. The number of what is
/// unread stands at the child "SpriteUnreadVirtualPosition", or in the upper right corner.
class CornerMenu : public Button {
public:
    static void Describe(engine::ClassBuilder<CornerMenu>& type);

    // Nothing happens while it is on its way, and to one that is there already.
    void Open();
    void Close();
    bool IsOpened() const { return isOpened_; }

    /// Told after each opening and closing.
    engine::Delegate<void(bool expand)> OnMenuExpand;

    /// While it is open, everywhere but on its items: any other tap closes it.
    bool ContainsPoint(engine::Vec2 point) const override;

    /// Where the items stand when it is open, in their order.
    struct Fan {
        float radius;
        int buttonsInARow;
        bool isLeft;  ///< it opens to the right
    };
    static std::vector<engine::Vec2> PlacesFor(int count, const Fan& fan);

    struct Items {
        bool exitGame = false, chat = false, inviteFriends = false, friends = false, manualAbsent = false;
        bool autoMark = false, tutorial = false, booster = false, settings = false, getSocial = false;
        bool sorting = false, reorder = false;
        bool inbox = false;  ///< this one and "getSocial" never show
    };

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;

private:
    class BackContainer;

    void OnItemTouched(Button&) { Close(); }

    std::vector<Button*> ChooseItems();
    void MoveItem(Button& item, engine::Vec2 place, float scale);
    void AddDim();
    void RemoveDim();
    void StartTransition(bool opens);
    void FinishStep();
    void UpdateNotificationIcon();
    float RadiusFor(const std::vector<Button*>& items) const;

    float buttonsRadius_ = 0, minRadius_ = 180;
    int maxButtonsInARow_ = 5;
    bool isLeft_ = true;
    Items has_;
    std::vector<engine::Ref<Button>> optionButtons_;
    engine::Ref<engine::SceneObject> dim_;
    engine::Ref<BackContainer> container_;
    Badge badge_;
    int transitionSteps_ = 0;
    bool isOpened_ = false;
};

/// An item that counts something unread.
class IUnreadCount {
public:
    virtual ~IUnreadCount() = default;
    virtual int GetUnreadCount() const = 0;
};

}  // namespace KestrowLib
