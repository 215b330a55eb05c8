#include "client/shell/boot/open_neighbours.h"

#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_avatar_cache.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/i_messages.h"
#include "client/base/core/neighbours/i_missions.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_private_chats.h"
#include "client/base/core/neighbours/i_quiz.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/neighbours/i_purchases.h"
#include "client/shell/neighbours/i_social_stories.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/console/console.h"
#include "engine/types/type_of.h"

namespace KestrowLib {
namespace {

struct Names {
    std::string missing;  ///< nobody answers for them
    std::string late;     ///< somebody does, and didn't when they were asked first
};

template <class... Neighbours>
Names NamesOfOpen() {
    Names names;
    const auto add = [&names]<class Neighbour>(const Neighbour*) {
        if (Neighbour::HasCurrent() && !Neighbour::WasMissed()) return;
        std::string& list = Neighbour::HasCurrent() ? names.late : names.missing;
        list += (list.empty() ? "" : ", ") + engine::ShortTypeName(typeid(Neighbour));
    };
    (add(static_cast<const Neighbours*>(nullptr)), ...);
    return names;
}

}  // namespace

void LogOpenNeighbours() {
    const Names names =
        NamesOfOpen<IAdminMenu, IAvatarCache, ICampaigns, IChatService, IDeepLinkingService, IFriends, IGameClient,
                    ILobbyClient, IMessages, IMissions, IPopups, IPrivateChats, IPurchases, IQuiz, IShouter,
                    ISocialStories, IStore, IToasts, IUIAnalytics, TandrelRudivirod::Domain::IMatchTutorial>();
    // Not by the core's logger, which writes nothing but errors.
    if (!names.missing.empty()) engine::Log("Nobody answers for " + names.missing);
    if (!names.late.empty()) engine::Log("Asked before they were there: " + names.late);
}

}  // namespace KestrowLib
