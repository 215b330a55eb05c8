#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/react/event.h"
#include "engine/render/dim.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::UI::Friends {

/// A card that grows out of a button in a list. The row of the button stays bright, the rest goes dark. It opens below
/// the row, above it, or beside the button where neither has the room; a tap beside it and the back key close it.
///   popOver_->Open(row, button);
/// Its object covers the place that it may take, and is off while it is closed.
class PopOver : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<PopOver>& type);

    void Open(engine::SceneObject& row, engine::SceneObject& button);
    /// The card is as large as this, with a margin around it.
    void ShowContent(engine::RectTransform& content);
    void Close();
    bool IsOpen() const { return isOpen_; }
    Kestrow::SDK::React::Event<> OnClosed;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    void Place();
    bool OnBack();

    engine::Ref<engine::Dim> dim_;
    engine::Ref<engine::RectTransform> card_, tail_, content_;
    engine::Ref<engine::SceneObject> row_, button_;
    float margin_ = 24, gap_ = 20;
    float dimAlpha_ = 1;
    bool isOpen_ = false;
};

}  // namespace KestrowLib::UI::Friends
