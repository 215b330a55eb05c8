#include "client/features/chat/lines/message_decorator.h"
#include "client/features/chat/match/chat_buttons.h"
#include "client/features/chat/match/instant_chat_popup.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/lost_words.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/older_box/instant_chat_messages.h"
#include "client/features/chat/older_box/instant_chat_panel.h"
#include "client/features/chat/older_box/widget_button_chat.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/panels/settings_panel.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/chat/windows/chat_preview.h"
#include "client/features/chat/windows/group_chat.h"
#include "client/features/chat/windows/private_talks.h"
#include "client/features/lobby/doors.h"
#include "client/subsystems.h"

namespace {

using namespace KestrowLib;

void AddTypes(engine::TypeRegistry& types) {
    types.Add<ChatSettings, UI::ChatMessageDecorator, ChatMessagePooledElement, ChatMessagePooledList>();
    types.Add<ChatPanelButtonState, ChatMenuPanel, ChatInstantMessagePanel, ChatStickerPanel, ChatSettingsPanel,
              ChatSettingsSubPanel, ChatChoicePooledElement, PopupReportChat, PopupRules>();
    types.Add<ChatWidgetManager, GroupChatWidgetManager, PrivateChatWidgetManager, ChatConversationPooledElement,
              ChatConversationPooledList, PopupRoomChat, PopupPrivateChat, ChatPreview>();
    types.Add<WidgetChat, WidgetChatList, WidgetChatMessage, ChatWidgetContainer, WidgetButtonChat>();
    types.Add<InstantChatPanelWidget, InstantChatMessageWidget, InstantChatMessageManager>();
    types.Add<TandrelRudivirod::Domain::Chat::ChatModule>();
    using namespace TandrelRudivirod::Presentation;
    types.Add<Ui::Chat::ChatButtons, Ui::Chat::InstantEmoji, Ui::Popups::InstantChatPopup>();
}

/// It hears what is said before anybody looks.
void StartServices() {
    ChatClient::Get().Start();
    PublicTalk::Current().Start();
    LostWords::Current().Start();
    PrivateTalks::Get().Start();
    Doors::Current().SetOpener("chat", engine::Delegate<void()>::Free([] {
                                   IPopups::Current().Open({.popup = "PopupRoomChat", .unique = true});
                               }));
}

}  // namespace

const Subsystem Subsystems::Chat{.addTypes = AddTypes, .startServices = StartServices};
