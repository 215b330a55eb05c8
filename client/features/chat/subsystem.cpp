#include "client/features/chat/match/chat_buttons.h"
#include "client/features/chat/match/instant_chat_popup.h"
#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/subsystems.h"

namespace {

using namespace KestrowLib;

void AddTypes(engine::TypeRegistry& types) {
    types.Add<ChatSettings>();
    types.Add<TandrelRudivirod::Domain::Chat::ChatModule>();
    using namespace TandrelRudivirod::Presentation;
    types.Add<Ui::Chat::ChatButtons, Ui::Chat::InstantEmoji, Ui::Popups::InstantChatPopup>();
}

/// It hears what is said before anybody looks.
void StartServices() { ChatClient::Get().Start(); }

}  // namespace

const Subsystem Subsystems::Chat{.addTypes = AddTypes, .startServices = StartServices};
