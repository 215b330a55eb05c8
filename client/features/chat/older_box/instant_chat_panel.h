#pragma once

#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/layout_groups.h"
#include "client/servers/settings/server/instant_chat_server_settings.h"

namespace KestrowLib {

/// Phrases and faces of the older table, in the server's packs: a tab for each. A tap sends one, which everybody sees
/// fly, see InstantChatMessageManager. The panel slides in and out. Entries have the children "Icon" and "Label", or
/// one of them.
class InstantChatPanelWidget : public Widget {
public:
    static void Describe(engine::ClassBuilder<InstantChatPanelWidget>& type);
    InstantChatPanelWidget() { PropagateTouch = PropagateTouchPassThrough = true; }

    void TogglePanel() { Slide(!panelVisible_); }
    void ShowPanel() { Slide(true); }
    void HidePanel() { Slide(false); }
    bool IsVisible() const { return panelVisible_; }

protected:
    void OnStart() override;

private:
    void Slide(bool shows);
    void SelectPack(std::size_t index);
    void AddItem(const Settings::InstantChatItem& item);
    Button& Make(const engine::SceneObject& look, engine::Component& group);
    void Send(const std::string& id);

    engine::Ref<Button> buttonChat_;
    std::shared_ptr<const engine::SceneObject> chatPackTemplate_, chatBubbleTemplate_, chatEmojiTemplate_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> chatGroupLayout_, chatButtonsLayout_;
    float panelAnimationTime_ = 0.5f;
    engine::Vec2 panelVisiblePosition_, panelHiddenPosition_;
    std::vector<engine::Ref<Button>> packs_;
    std::vector<engine::Ref<engine::SceneObject>> items_;
    bool panelVisible_ = false;
};

}  // namespace KestrowLib
