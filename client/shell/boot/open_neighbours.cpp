#include "client/shell/boot/open_neighbours.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_avatar_cache.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_help_desk.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_quiz.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/types/type_of.h"

namespace KestrowLib {
namespace {

template <class... Neighbours>
std::string NamesOfOpen() {
    std::string names;
    const auto add = [&names]<class Neighbour>(const Neighbour*) {
        if (Neighbour::HasCurrent()) return;
        names += (names.empty() ? "" : ", ") + engine::ShortTypeName(typeid(Neighbour));
    };
    (add(static_cast<const Neighbours*>(nullptr)), ...);
    return names;
}

}  // namespace

void LogOpenNeighbours() {
    const std::string names = NamesOfOpen<IAdminMenu, IAvatarCache, ICampaigns, IChatService, IDeepLinkingService,
                                          IFriends, IGameClient, IHelpDesk, ILobbyClient, IMessages, IPopups,
                                          IPurchases, IQuiz, IShouter, ISocialStories, IStore, IToasts, IUIAnalytics>();
    if (!names.empty()) Kestrow::SDK::Diagnostics::CoreLogger::Core().Info()("Nobody answers for {0}", names);
}

}  // namespace KestrowLib
