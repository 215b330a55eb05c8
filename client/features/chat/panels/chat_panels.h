#pragma once

#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/legacy_ui/widgets/generic_button_state.h"
#include "client/screens/views/kit/layout_groups.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// On a button that opens a panel: it looks pressed as long as the panel is open.
class ChatPanelButtonState : public GenericButtonState {
public:
    static void Describe(engine::ClassBuilder<ChatPanelButtonState>& type);
    void Show(bool isOpen);

protected:
    void Created() override;
};

/// What can be said by a tap: entries made of a template, in a grid.
class ChatMenuPanel : public Widget {
public:
    static void Describe(engine::ClassBuilder<ChatMenuPanel>& type);
    ChatMenuPanel() { PropagateTouch = PropagateTouchPassThrough = true; }

protected:
    /// With what a tap on it does.
    engine::SceneObject& AddItem(std::function<void()> onTouched);
    void Layout();
    bool IsEmpty() const { return items_ == 0; }

private:
    std::shared_ptr<const engine::SceneObject> itemTemplate_;
    engine::Ref<Kestrow::SDK::UI::Layouts::LayoutGroup> gridLayout_;
    int items_ = 0;
};

/// The server's phrases: those for the lobby, or those for matches.
class ChatInstantMessagePanel : public ChatMenuPanel {
public:
    static void Describe(engine::ClassBuilder<ChatInstantMessagePanel>& type);

    /// With the key of the text.
    engine::Delegate<void(const std::string& key)> onInstantMessageSelected;

protected:
    void OnActiveChanged(bool enabled) override;
};

/// The stickers of one pack. After one was sent they rest for a while, in all chats.
class ChatStickerPanel : public ChatMenuPanel {
public:
    static void Describe(engine::ClassBuilder<ChatStickerPanel>& type);

    engine::Delegate<void(const std::string& pack, const std::string& url)> onSpriteSelected;
    /// One was sent.
    static void Rest();
    static bool IsResting();

protected:
    void OnAwake() override;
    void OnActiveChanged(bool enabled) override;
    void OnUpdate() override;

private:
    static double& RestsUntil();
    void ShowRest();

    engine::Ref<engine::SceneObject> dim_;  ///< over all of them while they rest
    engine::Ref<engine::TextRenderer> timer_;
};

}  // namespace KestrowLib
