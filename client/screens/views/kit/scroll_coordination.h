#pragma once

#include "client/screens/views/kit/ui_actor.h"
#include "engine/ui/scroll_area.h"

namespace Kestrow::SDK::UI {

/// Keeps its own scroll area where another one is.
class ScrollLinker : public UIActor {
public:
    static void Describe(engine::ClassBuilder<ScrollLinker>& type);

    bool Clamp = true;  ///< not beyond the ends, however far the other one is pulled
    void SetControlScrollRect(engine::ScrollArea* scroll);

protected:
    void OnActiveChanged(bool active) override;

private:
    void Follow(const engine::Vec2& position);
    engine::Ref<engine::ScrollArea> control_;
};

/// For a list within another one: a drag across its axis goes to the one around it, for as long as the finger stays.
class ScrollConflictResolver : public UIActor, public engine::IDragHandler {
public:
    static void Describe(engine::ClassBuilder<ScrollConflictResolver>& type);

    void SetParentScrollRect(engine::ScrollArea* scroll) { parent_ = scroll; }

    void DragBegan(const engine::TouchEvent& event) override;
    void Dragged(const engine::TouchEvent& event) override;
    void DragEnded(const engine::TouchEvent& event) override;

private:
    void TellParent(void (engine::IDragHandler::*step)(const engine::TouchEvent&), const engine::TouchEvent& event);

    /// The nested one: that on its own object unless the scene names another.
    engine::ScrollArea* Own() const { return own_ ? own_.Get() : Get<engine::ScrollArea>(); }

    engine::Ref<engine::ScrollArea> parent_, own_;
    bool isHandedOver_ = false;
};

}  // namespace Kestrow::SDK::UI
