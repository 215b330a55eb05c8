#include "client/features/rooms/popup_waiting_users.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

namespace MiscExt = Extensions::MiscExt;

constexpr char BeginGameTag[] = "BeginGameRequest";
constexpr float LongestWaitForStart = 5;  ///< seconds, after which the server won't say anything any more

bool IsRoomOwner() { return RoomInfo::Current().Owner == IGameServerClient::Current().GetPlayerClientId(); }

}  // namespace

void PopupWaitingUsers::Describe(engine::ClassBuilder<PopupWaitingUsers>& type) {
    using Self = PopupWaitingUsers;
    type.Base<Popup>()
        .Field("widgetWaitingUsersVs2", &Self::widgetVs2_)
        .Field("widgetWaitingUsersVs3", &Self::widgetVs3_)
        .Field("widgetWaitingUsersVs4", &Self::widgetVs4_)
        .Field("widgetWaitingUsersPairs", &Self::widgetPairs_)
        .Field("hasStartNow", &Self::hasStartNow_);
}

void PopupWaitingUsers::OnAwake() {
    Popup::OnAwake();
    Closable = false;
    useClientReady_ = IOC::ActiveContainer::Resolve<Settings::IFeatureService>()->IsEnabled("client.ready.matches");
    buttonStart_ = GetChildButton("ButtonStart");
    buttonInviteFriends_ = GetChildButton("ButtonInviteFriends");
    Button* const leave = GetChildButton("ButtonClose");
    if (leave) leave->OnTouched = Button::Callback::Of<&PopupWaitingUsers::OnLeaveTouched>(this);
    if (buttonStart_) buttonStart_->OnTouched = Button::Callback::Of<&PopupWaitingUsers::OnStartTouched>(this);
    if (buttonInviteFriends_)
        buttonInviteFriends_->OnTouched = Button::Callback(*this, [](Button&) { IFriends::Current().ShowList(); });
    MiscExt::SetActive(leave, !RoomInfo::Current().HidesButtons());
    MiscExt::SetActive(buttonStart_, false);
    MiscExt::SetActive(buttonInviteFriends_, false);
}

/// Who plays the same match again is ready already.
void PopupWaitingUsers::OnStart() {
    Popup::OnStart();
    const auto* const table = dynamic_cast<const BaseGameScene*>(CurrentScene::Get());
    if (useClientReady_ && table && table->RequestedRepeat)
        GameRequests::SendPlayerReady(IGameServerClient::Current().GetPlayerKestrowId());
}

void PopupWaitingUsers::RegisterServerCommands() {
    Popup::RegisterServerCommands();
    using Handler = ServerExtensionHandler;
    if (useClientReady_)
        SubscribeToServerExtension("game.clientReady", Handler::Of<&PopupWaitingUsers::OnClientReady>(this));
    SubscribeToServerExtension("game.start", Handler::Of<&PopupWaitingUsers::AskToStart>(this));
    SubscribeToServerExtension("game.startcancel",
                               {*this, [this](const engine::GameServerObject&) { CloseStartPopups(); }});
}

// The room

void PopupWaitingUsers::ShowData(const engine::Table& data) {
    if (!widget_)
        Init({.maxPlayers = MiscExt::GetInt(data, "maxPlayers", 2),
              .pairs = MiscExt::GetBool(data, "pairs"),
              .fast = MiscExt::GetBool(data, "fast"),
              .rounds = MiscExt::GetInt(data, "ro"),
              .maxPoints = MiscExt::GetInt(data, "mp"),
              .bet = MiscExt::GetLong(data, "bel")});
    SetLoadingGame(MiscExt::GetBool(data, "loading"));
}

void PopupWaitingUsers::Init(const Room& room) {
    room_ = room;
    const auto& seats = room.maxPlayers == 3   ? widgetVs3_
                        : room.maxPlayers == 2 ? widgetVs2_
                        : room.pairs           ? widgetPairs_
                                               : widgetVs4_;
    if (seats)
        widget_ =
            InstantiateObject(*seats, &Object(), seats->Transform().LocalPosition()).Get<WaitingUsersPlayerWidget>();
    if (widget_) widget_->InitWidget(room.maxPlayers, DefaultZ());
    SetChildText("LabelTypeValue", DescribeRoom(room));
    SetChildText("LabelPlayersValue", std::to_string(room.maxPlayers));
    SetChildText("LabelBetValue", MiscExt::ToStringLocale(room.bet));
    SetLoadingGame(false);
    if (auto* buttons = GetChildWidget<GridLayout>("Buttons")) buttons->LayoutLater();
}

std::string PopupWaitingUsers::DescribeRoom(const Room& room) {
    const ILocales& texts = ILocales::Current();
    if (const std::string mode = ILobbyClient::Current().LastGameModeKey(); !mode.empty()) return texts.Get(mode);
    if (const auto special = RoomInfo::Current().Special) {
        const std::string key = "MiniGameInfo.Special." + *special;
        return texts.Get(texts.HasKey(key) ? key : "MiniGameInfo.Special");
    }
    std::string text = texts.Get(room.pairs ? "PopupWaitingUsers.pairs" : "PopupWaitingUsers.individual");
    if (room.fast) text += " " + texts.Get("PopupWaitingUsers.fast");
    if (room.rounds >= 2) text += " " + texts.Get("PopupWaitingUsers.rounds", {room.rounds});
    if (room.maxPoints >= 1) text += " " + texts.Get("PopupWaitingUsers.points", {room.maxPoints});
    return text;
}

// The countdown. It only shows the time: the server begins the match.

void PopupWaitingUsers::SetLoadingGame(bool load) {
    if (!load || !isLoading_) {
        counterTime_ = 0;
        currentSeconds_ = LOADING_TIME;
    }
    isLoading_ = load;
    MiscExt::SetActive(GetChildSceneObject("LabelWaitingUsersTitle"), !load);
    MiscExt::SetActive(GetChildSceneObject("LabelLoadingGameTitle"), load);
}

void PopupWaitingUsers::OnUpdate() {
    Popup::OnUpdate();
    if (!isLoading_ || (useClientReady_ && !allPlayersReady_) || currentSeconds_ == 0) return;
    counterTime_ += engine::Application::Current().Clock().Delta();
    if (counterTime_ < 1) return;
    counterTime_ -= 1;
    --currentSeconds_;
    SetChildText("LabelCountDown", std::to_string(currentSeconds_));
}

void PopupWaitingUsers::OnClientReady(const engine::GameServerObject& params) {
    const auto ready = ServerObjectUtils::GetArray(params, "userCRList", {});
    if (ready.Size() >= std::size_t(room_.maxPlayers)) allPlayersReady_ = true;
}

// The players

void PopupWaitingUsers::RegisterDelegates() {
    auto* const table = dynamic_cast<GameScene*>(CurrentScene::Get());
    if (!table) return;
    table->OnPlayerListUpdated.RemoveListener<&PopupWaitingUsers::UpdatePlayers>(this);
    table->OnPlayerListUpdated.AddListener<&PopupWaitingUsers::UpdatePlayers>(this);
    UpdatePlayers(table->PlayerList());
}

void PopupWaitingUsers::UnregisterDelegates() {
    if (auto* const table = dynamic_cast<GameScene*>(CurrentScene::Get()))
        table->OnPlayerListUpdated.RemoveListener<&PopupWaitingUsers::UpdatePlayers>(this);
}

void PopupWaitingUsers::UpdatePlayers(const GameScene::Seats& players) {
    if (!widget_) return;
    widget_->UpdatePlayers(players);
    widget_->UpdateHost(RoomInfo::Current().Owner);
    if (room_.pairs) widget_->UpdatePartner();
    CloseStartPopups();
    ShowButtons();
}

void PopupWaitingUsers::ShowButtons() {
    const int players = widget_->GetNumPlayers();
    const bool isOwner = IsRoomOwner(), isHidden = RoomInfo::Current().HidesButtons();
    const bool canStart = hasStartNow_ && isOwner && !room_.pairs && players >= 2 && players < room_.maxPlayers;
    MiscExt::SetActive(buttonStart_, canStart && !isHidden);
    MiscExt::SetActive(buttonInviteFriends_, isOwner && !isHidden && IFriends::Current().HasList());
    if (auto* buttons = GetChildWidget<GridLayout>("Buttons")) buttons->LayoutLater();
}

// An early start

void PopupWaitingUsers::OnStartTouched(Button&) {
    if (GameRequests::RequestGameStart()) ShowStartIsAsked();
}

void PopupWaitingUsers::ShowStartIsAsked() {
    ShowLoading({.message = "PopupGeneric.BeginGameRequest", .popupTag = BeginGameTag});
    startWait_.Stop();
    startWait_ = StartRoutine(EndWaitForStart());
}

engine::Routine PopupWaitingUsers::EndWaitForStart() {
    co_await engine::Delay(LongestWaitForStart);
    CloseLoading(BeginGameTag);
}

void PopupWaitingUsers::AskToStart(const engine::GameServerObject&) {
    if (IsClosing()) return;
    const auto answer = [this](DialogResult result) {
        const bool agrees = result == DialogResult::Accept;
        GameRequests::RequestGameConfirm(agrees);
        if (agrees) ShowStartIsAsked();
    };
    ShowDialog("PopupGeneric.BeginGameResponseTitle", "PopupGeneric.BeginGameResponseDesc", {*this, answer},
               {.popupTag = BeginGameTag});
}

void PopupWaitingUsers::CloseStartPopups() {
    startWait_.Stop();
    CloseLoading(BeginGameTag);
    CloseDialog(BeginGameTag);
}

// The way out

void PopupWaitingUsers::Close() {
    CloseStartPopups();
    Popup::Close();
}

/// It stays, and follows who comes, until the player is in the lobby: the server may not let them go.
void PopupWaitingUsers::OnLeaveTouched(Button&) {
    ICampaigns::Current().SetLastGameResult("GAME_EXIT_NOT_STARTED");
    GameRequests::RequestExitRoom(true);
}

}  // namespace KestrowLib
