#pragma once

#include "client/screens/legacy_ui/widgets/check_box.h"

namespace KestrowLib {

class TabWidget;

enum class TabAnimationType { None, Fade, MoveHorizontal, MoveVertical };
std::vector<engine::EnumValue> EnumNames(TabAnimationType*);
/// Where the old content leaves to.
enum class TabAnimationDirection { Left, Right, Top, Bottom };

/// What a tab shows; the other contents are switched off.
class TabContent : public Node {
public:
    static void Describe(engine::ClassBuilder<TabContent>& type);

    /// It has come, or is gone.
    virtual void OnTabChangedCompleted(bool active) { OnTabChanged(active); }
    Kestrow::SDK::React::CallbackChain<bool> OnTabChanged;
};

/// A tab: stands out while it is the current one.
class TabButton : public CheckBox {
public:
    using Finished = engine::Delegate<void()>;

    static void Describe(engine::ClassBuilder<TabButton>& type);

    void Init(TabWidget& parentTab, bool isSelected);
    void Check(bool animate) override;
    void Uncheck(bool animate) override;
    /// The current one can't be switched off, and nothing changes while the tabs do.
    void ToggleChecked() override;
    int GetInputOrder() const override {
        return overrideInputOrder_ == -1 ? CheckBox::GetInputOrder() : overrideInputOrder_;
    }

    TabContent* Content() const { return content_.Get(); }
    /// Where the marker goes for it.
    engine::Transform* VirtualDiamondPosition() const { return virtualDiamondPosition_.Get(); }

    void ShowTabContent(const Finished& onFinished, TabAnimationDirection direction);
    void HideTabContent(const Finished& onFinished, TabAnimationDirection direction);

protected:
    void OnAwake() override;

private:
    void MoveUp(bool animate);
    void Raise(bool raised);
    void MoveContent(engine::Vec2 from, engine::Vec2 to, const Finished& onFinished);
    /// Calls back also when the content dies on the way.
    void Animate(const NodeActionPtr& action, const Finished& onEnd);
    /// From its place to beside the screen.
    engine::Vec2 WayOut(TabAnimationDirection direction) const;

    engine::Ref<TabContent> content_;
    engine::Ref<engine::Transform> virtualDiamondPosition_;
    engine::Ref<TabWidget> tabWidget_;
    int overrideInputOrder_ = -1;
    bool moveAnimation_ = true;
    bool changeOrderInLayer_ = false;
    int orderIncrementation_ = 1;
    engine::Vec3 selectedOffset_{0, 10, 0};
    engine::Vec3 initialPosition_;
    bool isRaised_ = false;
};

/// Tabs, of which one is current: its direct children with a TabButton. The old content leaves before the new one
/// comes.
///   tabs->OnTabChanged = TabWidget::Callback::Of<&Shop::OnTab>(this);
class TabWidget : public Node {
public:
    /// The old and the new tab; there is no old one at first.
    using Callback = engine::Delegate<void(TabButton*, TabButton*)>;

    static void Describe(engine::ClassBuilder<TabWidget>& type);

    Kestrow::SDK::React::CallbackChain<TabButton*, TabButton*> OnTabChanged;

    TabButton* CurrentTab() const { return currentTab_.Get(); }
    bool InTransition() const { return inTransition_; }
    TabAnimationType AnimationType() const { return animationType_; }
    float AnimationTime() const { return animationTime_; }

    /// A tab was checked.
    void OnTabButtonSelected(TabButton& tab);
    TabAnimationDirection GetDirection(const TabButton* from, const TabButton& to) const;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void OnTabChangeCompleted(TabButton* tab);
    void TryMoveDiamond(const TabButton& tab);

    engine::Ref<TabButton> defaultTab_, currentTab_;
    engine::Ref<engine::SceneObject> diamond_;
    TabAnimationType animationType_ = TabAnimationType::MoveHorizontal;
    float animationTime_ = 0.125f;
    bool inTransition_ = false;
};

}  // namespace KestrowLib
