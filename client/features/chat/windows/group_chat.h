#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/features/chat/windows/chat_widget_manager.h"
#include "client/screens/legacy_ui/lists/user_row.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib {

/// The chat of the room that the player is in: everybody hears it. Knows also who is there.
class GroupChatWidgetManager : public ChatWidgetManager {
public:
    static void Describe(engine::ClassBuilder<GroupChatWidgetManager>& type);

    std::int64_t Receiver() const override { return 0; }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    std::span<const ButtonRule> ButtonRules() const override;
    bool ShouldShowMessage(const ChatMessageItem& item) const override;
    void OnStateChanged(ChatUIState former) override;

private:
    /// Friends first, the others by their names; nobody meets himself.
    GenericUserListProvider::Items PeopleHere() const;
    void ShowPeople();
    /// Nobody reads it while the chat is rolled up.
    void OnPeopleChanged(const ServerCommand&) {
        if (State() != ChatUIState::Hidden) ShowPeople();
    }
    void OnPlayerForgotten();

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<Settings::IFeatureService> features_;
    engine::Ref<GenericUserPooledList> userList_;
    engine::Ref<LocalizedLabel> roomName_, peopleCount_;
    engine::Ref<engine::SceneObject> nobodyHere_;  ///< in place of an empty list
    std::shared_ptr<GenericUserListProvider> userListProvider_ = std::make_shared<GenericUserListProvider>();
};

}  // namespace KestrowLib
