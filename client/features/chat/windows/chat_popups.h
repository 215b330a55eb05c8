#pragma once

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/chat/windows/conversation_list.h"
#include "client/features/chat/windows/private_chat.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

/// A chat in front of the scene. It goes when the chat hides; the back key is the chat's.
class ChatPopup : public Popup {
public:
    static void Describe(engine::ClassBuilder<ChatPopup>& type);

    bool OnBackButtonPressed() override;

protected:
    void OnStart() override;

    engine::Ref<ChatWidgetManager> chat_;
};

/// The room's chat, for scenes that have none of their own.
class PopupRoomChat : public ChatPopup {
public:
    static void Describe(engine::ClassBuilder<PopupRoomChat>& type) { type.Base<ChatPopup>(); }

protected:
    void OnStart() override;
};

/// The player's talks, and the one of them that is read. With the data {"id": an account, "name": its name} that one
/// is open at once.
class PopupPrivateChat : public ChatPopup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupPrivateChat>& type);
    /// The player sees what that account says: the talk is open, and isn't on its way out.
    static bool IsReading(std::int64_t partner);

    void ShowData(const engine::Table& data) override;
    bool OnBackButtonPressed() override;

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Read(std::int64_t partner, const std::string& name, std::int64_t lastMessage);
    void OnPlayerForgotten() { Close(); }

    engine::Ref<engine::SceneObject> conversations_;  ///< the card with the list
    engine::Ref<ChatConversationPooledList> list_;
};

}  // namespace KestrowLib
