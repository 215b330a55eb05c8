#pragma once

#include <memory>
#include <optional>

#include "client/screens/legacy_ui/input/input_data.h"
#include "client/screens/legacy_ui/node/node.h"

namespace KestrowLib {

/// Brings touches to the widgets below its object: an older scene, a popup, a panel that slides in. Those that are open
/// lie one above the other; the highest gets the touches, and those below it only if it doesn't eat them:
///   panel.EnableInput(true);       // while it is there
/// A container that stops taking touches lets go of the finger.
class WidgetContainer : public Node, public UITypes::IInputGenerator {
public:
    static void Describe(engine::ClassBuilder<WidgetContainer>& type);

    // Orders of containers that aren't popups, which have their depth.
    static constexpr int CONTAINER_ORDER_DEFAULT = 0;
    static constexpr int CONTAINER_ODER_CHAT = 10;
    static constexpr int CONTAINER_ORDER_PRIORITY = 10;
    /// Seconds until a press is a long one.
    static constexpr float LONG_PRESS_THRESHOLD = 0.5f;
    /// Seconds until a change of the screen shows in who gets touches.
    static constexpr float INPUT_GENERATION_THRESHOLD = 0.2f;

    bool AlwaysOnTop = false;         ///< whatever the others' orders are
    bool AlwaysCaptureInput = false;  ///< gets touches whoever lies above, and also while the scene refuses them
    bool IgnoreCanvasInput = false;   ///< also gets those that begin on something newer in front
    /// What lies below gets no touch.
    virtual bool EatingInput() const { return eatInput_; }
    virtual void SetEatingInput(const bool& eat) { eatInput_ = eat; }

    /// Opens or closes it for touches.
    void EnableInput(bool enable);
    bool IsInputEnabled() const;
    /// It may take touches in this frame.
    virtual bool CheckInputs() const;

    /// Only what is below this object gets touches, also what is switched off. None: everything again.
    void SetFocus(engine::SceneObject* focus);
    void ClearFocus();

    // The scene takes no touches for so many seconds, or until it is unblocked.
    void BlockInput() { BlockInput(1); }
    virtual void BlockInput(float seconds);
    void BlockInputMutex();
    void UnblockInputMutex();
    /// By the scene, or because there is none.
    static bool InputBlocked();

    /// Where it lies among the containers: higher is in front.
    virtual int GetContainerSortingOrder() const { return CONTAINER_ORDER_DEFAULT; }
    int GetUpdateOrder() const override { return GetContainerSortingOrder(); }
    /// After an order has changed.
    static void SortContainers();
    /// The widgets of the screen have changed.
    static void ClearInputCache();

    /// The back key went down. True when this container has used it.
    virtual bool OnBackButtonPressed() { return false; }
    /// Offers the back key to the open containers, the highest first, until one has used it.
    static bool OfferBackButton();
    /// Beside all that is drawn below it.
    virtual bool CheckOutside(engine::Vec2 point) const;

    UITypes::InputHandlers GenerateInputList() override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnActiveChanged(bool enabled) override;
    void OnUpdate() override;
    void OnDie() override;

    /// Takes what the player does in this frame.
    virtual void HandleInput();
    // A touch that no widget has taken. Call the base's own.
    virtual void OnTouchBegan(const UITypes::InputData& data);
    virtual void OnTouchMoved(const UITypes::InputData& data);
    virtual void OnTouchEnded(const UITypes::InputData& data);

private:
    std::optional<UITypes::InputData> GenerateInputData() const;
    void Dispatch(const UITypes::InputData& data);
    UITypes::InputNode& InputTree();

    bool eatInput_ = true;
    bool hadInput_ = false;
    engine::Ref<engine::SceneObject> inputFocus_;
    std::unique_ptr<UITypes::InputNode> tree_;
    std::optional<double> treeEnds_;  ///< when the tree is too old, once something has changed
};

/// Has an order that others set, and says when a tap was not meant for it.
class SortableWidgetContainer : public WidgetContainer {
public:
    static void Describe(engine::ClassBuilder<SortableWidgetContainer>& type);

    int GetContainerSortingOrder() const override { return sortingOrder_; }
    /// Counts when the containers are sorted next.
    void SetContainerSortingOrder(int order) { sortingOrder_ = order; }

    /// In the world; without a size every touch is meant for it.
    engine::Bounds ContainerBounds;
    /// A touch began or ended outside of its bounds.
    engine::Delegate<void()> OnTouchOutsideEvent;

protected:
    void OnTouchEnded(const UITypes::InputData& data) override;
    void OnDie() override;

private:
    int sortingOrder_ = CONTAINER_ORDER_DEFAULT;
};

}  // namespace KestrowLib
