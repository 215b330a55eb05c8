/*
 * Ties the minigames to the rest of the client. Three functions, which register the widget types,
 * bind a service and start what runs from the beginning, are gathered in one Subsystem constant.
 * The functions themselves are local to this file, so that constant is the way to reach them.
 */
#include "client/base/core/ioc/bucket.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/hourly/hourly_presents.h"
#include "client/features/minigames/hourly/store_hourly_bonus.h"
#include "client/features/minigames/letters/popup_minigame_samples.h"
#include "client/features/minigames/pages/game_suppliers_view.h"
#include "client/features/minigames/pages/mini_game_view.h"
#include "client/features/minigames/pages/minigame_carousel.h"
#include "client/features/minigames/pages/popup_minigame_webview.h"
#include "client/features/minigames/pages/popup_supplier_sample.h"
#include "client/features/minigames/play/minigame.h"
#include "client/features/minigames/quiz/popup_quizz.h"
#include "client/features/minigames/records/api.h"
#include "client/features/minigames/slots/minigame_slots.h"
#include "client/features/minigames/slots/minigame_slots_ui.h"
#include "client/features/minigames/slots/popup_minigame.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib::Minigames;
    // The directive above covers the names in KestrowLib::Minigames; classes that lie directly in
    // KestrowLib are written out.
    types.Add<Minigame>();
    types.Add<MinigameSlots, MinigameSlotsUi, MinigameSlotsColumnWidget, MinigameSlotsCombinationWidget,
              MiniGameSlotAutoPush>();
    types.Add<KestrowLib::PopupMiniGame, KestrowLib::IngameMinislotsWidget>();
    types.Add<KestrowLib::PopupQuizz, KestrowLib::WidgetQuizzAnswer>();
    types.Add<KestrowLib::WidgetMiniGameCarousel, KestrowLib::PopupMiniGames, KestrowLib::PopupMiniGameWebview,
              KestrowLib::WidgetMiniGameView>();
    types.Add<KestrowLib::GameSuppliersView, KestrowLib::PopupSupplierSample, KestrowLib::StoreHourlyBonusWidget>();
    types.Add<KestrowLib::LetterChooser, KestrowLib::LetterChooserTile, KestrowLib::PopupMinigameSamples>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib::Services::Minigame;
    // Binds the interface to its implementation, so users of IExtraInfo needn't know
    // BaseExtraInfo.
    services.Add<IExtraInfo, BaseExtraInfo>(false);
}

// A plain function without state, as Delegate::Free needs one in StartServices.
void OpenMinigames() { KestrowLib::IPopups::Current().Open({.popup = "PopupMiniGames", .unique = true}); }

void StartServices() {
    KestrowLib::QuizManager::Current().Start();
    KestrowLib::HourlyPresents::Current().Start();
    // Whoever uses the door "games" needs just that name; which popup stands behind it is decided
    // here.
    KestrowLib::Doors::Current().SetOpener("games", engine::Delegate<void()>::Free(OpenMinigames));
}

}  // namespace

// A new type, service or manager of the minigames goes into one of these three functions, and this
// line can stay as it is.
const Subsystem Subsystems::Minigames{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
