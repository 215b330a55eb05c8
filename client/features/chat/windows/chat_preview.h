#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/screens/views/kit/button.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

/// The room's chat, rolled up: a bar with what was said last, or that the chat is off. A tap opens it.
class ChatPreview : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ChatPreview>& type);

protected:
    void OnAwake() override;

private:
    void ShowLast();

    engine::Ref<engine::TextRenderer> words_;
    engine::Ref<Kestrow::SDK::UI::Button> button_;
};

}  // namespace KestrowLib
