#include "client/features/older_table/game_info.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/older_table/end_game_rows.h"
#include "client/screens/legacy_ui/pictures/sprite_utils.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using Extensions::MiscExt::SetActive;
using Extensions::MiscExt::ToStringLocale;

namespace {

struct TableType {
    const char *key, *sprite;
};

TableType TypeOfTable(bool fast, bool pairs) {
    if (fast)
        return pairs ? TableType{"MiniGameInfo.typeFastPairs", "normal"} : TableType{"MiniGameInfo.typeTurbo", "turbo"};
    return pairs ? TableType{"MiniGameInfo.typePairs", "pairs"} : TableType{"MiniGameInfo.typeNormal", "normal"};
}

std::string TypeText(const RoomInfo& room) {
    const ILocales& texts = ILocales::Current();
    if (!room.Special) return texts.Get(TypeOfTable(room.Fast, room.Pairs).key);
    const std::string own = "MiniGameInfo.Special." + *room.Special;
    return texts.Get(texts.HasKey(own) ? own : "MiniGameInfo.Special");
}

std::string TitleText() {
    const ILocales& texts = ILocales::Current();
    const std::string mode = ILobbyClient::Current().LastGameModeKey();
    return mode.empty() ? texts.Get("PopupGameInfo.Title") : texts.Get("MiniGameInfo.mode", {texts.Get(mode)});
}

void Write(const Node& node, const char* label, const std::string& text) {
    if (auto* const shown = node.GetChildLabel(label)) shown->SetText(text);
}

/// Those of the table that somebody sits on.
PlayerBoxList SeatsInUse() {
    PlayerBoxList seats;
    for (int seat = 0; seat < 4; ++seat)
        if (auto* const box = Node::GetWidget<WidgetPlayerBox>("PlayerBox" + std::to_string(seat)))
            seats.emplace_back(box);
    return seats;
}

}  // namespace

// The popup

void PopupGameInfo::Describe(engine::ClassBuilder<PopupGameInfo>& type) { type.Base<Popup>(); }

void PopupGameInfo::Init(const RoomInfo& room) {
    const auto* const table = dynamic_cast<const GameScene*>(CurrentScene::Get());
    Write(*this, "LabelTitle", TitleText());
    ShowRounds(room);
    Write(*this, "LabelTypeValue", TypeText(room));
    Write(*this, "LabelBagValue", ToStringLocale(room.BagCoins));
    if (Button* const close = GetChildButton("ButtonClose")) close->OnTouched += {*this, [this](Button&) { Close(); }};
    InitAway(table);
    InitRanking(table, room.Pairs);
}

void PopupGameInfo::ShowRounds(const RoomInfo& room) {
    if (!room.IsRoundsGame()) return SetActive(GetChildSceneObject("RoundInfo"), false);
    const auto server = IOC::ActiveContainer::Resolve<IGameServerClient>();
    const auto joined = server ? server->GetLastJoinedRoom() : nullptr;
    const auto* const ended = joined ? joined->variables.Find<engine::GameServerArray>("roundResults") : nullptr;
    const std::int64_t round = ended ? std::int64_t(ended->Size()) + 1 : WidgetButtonInfo::NumRound;
    Write(*this, "LabelRoundValue", std::to_string(round) + "/" + std::to_string(room.Rounds));
}

void PopupGameInfo::InitAway(const GameScene* table) {
    Button* const away = GetChildButton("ButtonAway");
    if (!away) return;
    if (table && table->FeaturesAusentMode)
        away->OnTouched += {*this, [this](Button&) { Close(); }};
    else
        away->Object().SetActive(false);
}

void PopupGameInfo::InitRanking(const GameScene* table, bool arePairs) {
    Button* const ranking = GetChildButton("ButtonRanking");
    const bool hasRanking = table && table->FeaturesGameRanking;
    const auto& options = Settings::DefaultGameServerSettings::Current().Options;
    if (hasRanking || !options.FeaturesNoPersonalizationMode) SetActive(GetChildSceneObject("TogglePawnsMode"), false);
    if (!ranking) return;
    if (!hasRanking) return ranking->Object().SetActive(false);
    const Ranking::Options order{table->HasInvertedRankingSort, true, arePairs};
    const auto show = [seats = SeatsInUse(), order](PopupGameRanking& popup) { popup.Init(seats, order); };
    ranking->OnTouched += Button::Callback::Free(
        [show](Button&) { OpenPopupUnique<PopupGameRanking>(PopupLoaded<PopupGameRanking>::Free(show)); });
    const auto* const away = GetChildTransform("ButtonAway");
    if (!table->FeaturesAusentMode && away) ranking->Transform().SetPosition(away->Position());
}

// Its button

void WidgetButtonInfo::Describe(engine::ClassBuilder<WidgetButtonInfo>& type) { type.Base<Button>(); }

void WidgetButtonInfo::OnAwake() {
    Button::OnAwake();
    NumRound = 1;
}

void WidgetButtonInfo::OnStart() {
    Button::OnStart();
    const auto show = [](PopupGameInfo& popup) { popup.Init(RoomInfo::Current()); };
    OnTouched =
        Callback::Free([show](Button&) { OpenPopupUnique<PopupGameInfo>(PopupLoaded<PopupGameInfo>::Free(show)); });
    if (RoomInfo::Current().HidesButtons()) Object().SetActive(false);
}

// The panel

void MiniGameInfo::Describe(engine::ClassBuilder<MiniGameInfo>& type) { type.Base<SlidingPanel>(); }

void MiniGameInfo::OnStart() {
    SlidingPanel::OnStart();
    SetActive(GetChildSceneObject("Mode"), false);
    if (Button* const quit = GetChildButton("ButtonQuit"))
        quit->OnTouched += Button::Callback::Free([](Button&) {
            if (auto* const scene = CurrentScene::Get()) scene->OnBackButtonPressed();
        });
}

void MiniGameInfo::UpdateLabels(bool fast, bool pairs, std::int64_t bag) {
    const TableType type = TypeOfTable(fast, pairs);
    ShowSprite(GetChildSprite("SpriteType"), type.sprite);
    ChangeTypeLabel(ILocales::Current().Get(type.key));
    Write(*this, "LabelBagValue", ToStringLocale(bag));
}

void MiniGameInfo::ChangeTypeLabel(const std::string& type) { Write(*this, "LabelTypeValue", type); }

void MiniGameInfo::ChangeModeLabel(const std::string& mode) {
    SetActive(GetChildSceneObject("Mode"), false);
    Write(*this, "LabelModeValue", mode);
}

}  // namespace KestrowLib
