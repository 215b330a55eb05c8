#pragma once

#include <memory>

#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/menus/toast_data.h"

namespace KestrowLib {

class Button;

/// One toast on the screen. The lowest can be tapped away; a tap on one of its buttons counts for that, too.
class WidgetToast : public Widget {
public:
    using Moved = engine::Delegate<void()>;

    static void Describe(engine::ClassBuilder<WidgetToast>& type);

    /// Shows the layout of the data's kind. `onDismissed` is whoever takes it off the screen.
    void InitData(std::shared_ptr<const ToastData> data, ToastData::Dismissed onDismissed);
    const ToastData& Data() const { return *data_; }

    bool Last = false;    ///< the lowest: it may go
    int Position = 0;     ///< its place, from the top
    double ShowTime = 0;  ///< when it came, in real time

    // To a place in the world.

    void ShowAction(engine::Vec2 place, float duration);
    void HideAction(float duration, Moved onFinished);
    void MoveAction(engine::Vec2 to, float duration, Moved onFinished = {});

    void ResetSortingOrder();
    void IncreaseSortingOrder();

    /// Older tables that wait for somebody show none but what friends ask: that wouldn't keep.
    static bool IsTimeFor(const ToastData& data);
    /// The screen lets the player answer now.
    bool IsClickable() const;
    /// As a tap there would, whatever it costs.
    void ManualClose(engine::Vec2 point);

    UITypes::InputHandlers GenerateInputList() override { return {}; }

protected:
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

private:
    void Dismiss();
    bool Fire(const engine::Ref<Button>& button, engine::Vec2 point);
    static bool CanAfford();

    std::shared_ptr<const ToastData> data_;
    ToastData::Dismissed onDismissed_;
    engine::Ref<Button> button_, extraButton_;
};

}  // namespace KestrowLib
