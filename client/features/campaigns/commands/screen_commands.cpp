#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/campaigns/commands/command_rows.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/game_client/game_client.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/shell/scenes/current_scene.h"

namespace Kestrow::SDK::Services::Campaign::Commands {
namespace {

using engine::Table;
using KestrowLib::CurrentScene;
using KestrowLib::Core::ScenesLogic::IScene;
using TandrelRudivirod::Presentation::LobbyTab;
using TandrelRudivirod::Presentation::OpenTabSignal;

// Names of doors, see Doors; a screen that nobody has built yet doesn't open.

constexpr char Ranking[] = "ranking", Chat[] = "support", Friends[] = "invite", Missions[] = "missions",
               Season[] = "season";

template <const char* Door>
void GoThrough(const Table&, const Table&) {
    KestrowLib::Doors::Current().Open(Door);
}

template <LobbyTab Tab>
void OpenTab(const Table&, const Table&) {
    LeadWhenFree(KestrowLib::ScreenMoment::InLobby, CampaignManagerService::Get().IsPlayersWish(), [] {
        OpenTabSignal signal;
        signal.TabType = Tab;
        KestrowLib::IOC::ActiveContainer::Resolve<React::ISignalBus>()->Publish(signal);
    });
}

/// What the scene that is on can do, if there is one.
template <auto Operation>
void AskScene(const Table&, const Table&) {
    if (IScene* const scene = CurrentScene::Get()) (scene->*Operation)();
}

/// Of the older lobby.
template <auto Operation>
void AskLobby(const Table& content, const Table&) {
    auto* const lobby = dynamic_cast<KestrowLib::LobbyScene*>(CurrentScene::Get());
    if constexpr (requires { (lobby->*Operation)(content); }) {
        if (lobby) (lobby->*Operation)(content);
    } else {
        if (lobby) (lobby->*Operation)();
    }
}

void ConfigureButtons(const Table& content, const Table& data) {
    if (!KestrowLib::Settings::BaseGameSettings::Current().UseCustomLobbyButtons)
        AskLobby<&KestrowLib::LobbyScene::ConfigureLobbyButtons>(content, data);
}

std::string IdAt(const Table& content, const char* key) {
    return std::to_string(KestrowLib::Extensions::MiscExt::GetInt(content, key, -1));
}
void OpenPaidWheel(const Table& content, const Table&) {
    if (IScene* const scene = CurrentScene::Get()) scene->OpenVipRoulette(IdAt(content, "item"));
}
void OpenAdvertWheel(const Table& content, const Table&) {
    if (IScene* const scene = CurrentScene::Get())
        scene->OpenAdRouletteByItem(IdAt(content, "item"), IdAt(content, "benefit"));
}

void OpenFreeCoins(const Table&, const Table&) {
    if (auto* const game = KestrowLib::GameClient::Get()) game->OpenPopupFreeCoins();
}
void OpenFreeCoinsForAdverts(const Table&, const Table&) {
    KestrowLib::IPopups::Current().Open({.popup = "PopupFreeCoins", .data = {{"ad", true}}, .unique = true});
}

void OpenSlots(const Table& content, const Table&) {
    const std::string uid = KestrowLib::Extensions::MiscExt::GetString(content, "uid", "minislots");
    KestrowLib::IPopups::Current().Open({.popup = "PopupMiniGame", .data = {{"uid", uid}}, .unique = true});
}

void OpenProfile(const Table& content, const Table&) {
    auto& game = KestrowLib::IGameClient::Current();
    const std::int64_t id = KestrowLib::Extensions::MiscExt::GetLong(content, "id", -1);
    game.RequestUserProfile(id < 1 ? game.GetPlayerKestrowId() : id);
}

void ShowFillMeters(const Table&, const Table&) {
    if (IScene* const scene = CurrentScene::Get()) scene->ShowFillMeters({});
}

}  // namespace

void LeadWhenFree(KestrowLib::ScreenMoment moment, bool isPlayersWish, std::function<void()> lead) {
    const bool isThere = moment != KestrowLib::ScreenMoment::InLobby || KestrowLib::ICurrentScene::Current().IsLobby();
    if (isThere && (isPlayersWish || Views::IsScreenFree())) return lead();
    const auto show = [lead = std::move(lead)] {
        lead();
        return engine::Task<>::Done();
    };
    Views::ScreenQueue::Current().Add(CampaignManagerService::Get(), show, moment);
}

std::span<const Row> Screens() {
    static constexpr Row Rows[] = {
        {"open.ranking", GoThrough<Ranking>},
        {"open.zendesk", GoThrough<Chat>},
        {"open.friends", GoThrough<Friends>},
        {"open.missions", GoThrough<Missions>},
        {"open.battlepass", GoThrough<Season>},
        {"open.protectors", OpenTab<LobbyTab::Pets>},
        {"open.freecoins", OpenFreeCoins},
        {"show.ad.free.coins", OpenFreeCoinsForAdverts},
        {"open.slots", OpenSlots},
        {"open.profile", OpenProfile},
        {"open.tournament", AskScene<&IScene::RequestTournamentNext>},
        {"tournament.paytable", AskScene<&IScene::OpenPayTable>},
        {"open.extrabonus", AskLobby<&KestrowLib::LobbyScene::CollectDailyBonus>},
        {"open.extrabonus.payment", OpenPaidWheel},
        {"open.extrabonus.ad", OpenAdvertWheel},
        {"label.specialoffer", AskLobby<&KestrowLib::LobbyScene::ConfigureSpecialOffer>},
        {"lobby.buttons", ConfigureButtons},
        {"show.fillMeter", ShowFillMeters},
    };
    return Rows;
}

}  // namespace Kestrow::SDK::Services::Campaign::Commands
