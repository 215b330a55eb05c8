/*
 * Plugs the rewards features into the program through one table of three functions. The first
 * registers the types of the wheel, the daily bonuses, the gifts and the collections, the second
 * binds the gift service to its interface, and the third starts the services and gives the
 * "freeCoins" door something to open. The functions share no state of their own: they work on the
 * registry or builder they are given, or on the services' current objects.
 */
#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/chests/popup_promo.h"
#include "client/features/rewards/collections/collection_notices.h"
#include "client/features/rewards/collections/popup_collections.h"
#include "client/features/rewards/collections/user_collections.h"
#include "client/features/rewards/daily/daily_bonus_button.h"
#include "client/features/rewards/daily/popup_daily_bonus.h"
#include "client/features/rewards/daily/popup_daily_gift.h"
#include "client/features/rewards/double_or_nothing/flipper_widget.h"
#include "client/features/rewards/double_or_nothing/popup_double_or_nothing.h"
#include "client/features/rewards/free_coins/popup_free_coins.h"
#include "client/features/rewards/gifts/collect_gift_popup.h"
#include "client/features/rewards/gifts/gift_manager.h"
#include "client/features/rewards/gifts/promised_presents.h"
#include "client/features/rewards/popup_rewards.h"
#include "client/features/rewards/wheel/extra_bonus_ad_button.h"
#include "client/features/rewards/wheel/extra_bonus_button.h"
#include "client/features/rewards/wheel/extra_bonus_minigame_ui.h"
#include "client/features/rewards/wheel/popup_daily_bonus_roulette.h"
#include "client/features/rewards/wheel/roulette_canvas.h"
#include "client/subsystems.h"
#include "engine/app/application.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<KestrowLib::RouletteCanvas, KestrowLib::RouletteCanvasFlipper>();
    // CollectGiftPopup needs its full name here, because the second using directive comes further
    // down and counts only from there on.
    types.Add<PopupRewards, TandrelRudivirod::Presentation::Ui::Popups::CollectGiftPopup>();
    types.Add<UserCollectionsSettings, CollectionNotificationProgressWidget>();
    types.Add<PopupDailyBonus, DailyBonusDayWidget, PopupFreeCoins, PopupPromo, WidgetPromo, PopupDailyGift,
              PopupDoubleOrNothing, FlipperWidget>();
    using namespace TandrelRudivirod::Presentation::Ui::Popups;
    // From here on a plain name may come from either namespace, so one that both declare has to be
    // qualified.
    types.Add<CollectionRow, PopupCollections>();
    types.Add<Roulette, RouletteSlice, RouletteFlipper, DailyBonusRoulette, DailyBonusRouletteSlice>();
    types.Add<Minigames::ExtraBonusMinigame, Minigames::ExtraBonusMinigameUi, Minigames::ExtraBonusMinigameSFX>();
    types.Add<PopupDailyBonusRoulette, DailyBonusRouletteTemplate, RouletteEventsWidget, ExtraBonusButton>();
    types.Add<ExtraBonusAdButton, DailyBonusButton>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<KestrowLib::IShowGiftService, KestrowLib::ShowGiftService>();
}

/// Presents come to the player, wherever the game is.
void StartServices() {
    // This subscribes to login, logout and gift events and sets the opener of the "wheel" door. It
    // asks the backend nothing by itself.
    KestrowLib::ExtraBonus::Current().Start();
    engine::Application::Current().Get<KestrowLib::DefaultGiftManager>().Start();
    KestrowLib::PromisedPresents::Current().Start();
    KestrowLib::DailyBonusService::Current().Start();
    KestrowLib::ChestsManager::Current().Start();
    KestrowLib::DailyGiftOffer::Current().Start();
    engine::Application::Current().Get<KestrowLib::NotificationsCollectionsProgressManager>().Start();
    // The popup goes by a string, so the compiler doesn't notice when the name and the popup no
    // longer match.
    const auto openFreeCoins = [] {
        KestrowLib::IPopups::Current().Open({.popup = "PopupFreeCoins", .data = {{"ad", true}}, .unique = true});
    };
    // The opener is tied to the daily bonus service, though the lambda captures nothing from it.
    KestrowLib::Doors::Current().SetOpener("freeCoins", {KestrowLib::DailyBonusService::Current(), openFreeCoins});
}

}  // namespace

// The functions above are local to their unnamed namespace, so other code reaches them through
// these pointers.
const Subsystem Subsystems::Rewards{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
