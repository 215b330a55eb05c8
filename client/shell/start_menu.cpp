#include "client/shell/start_menu.h"

#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_shouter.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/console/console.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::GameFramework::GameMode;
using KestrowLib::ConnectionEvents;

/// In the order of the scene's buttons.
constexpr GameMode Modes[] = {GameMode::Rudivirod, GameMode::Ludo};
constexpr const char* Tables[] = {"TWO", "THREE", "FOUR", "PAIRS"};  // as the game server names them

constexpr float Dimmed = 0.4f;

}  // namespace

void StartMenu::Describe(engine::ClassBuilder<StartMenu>& type) {
    type.Base<Actor>()
        .Inject(&StartMenu::request_)
        .Field("menu", &StartMenu::menu_)
        .Field("problem", &StartMenu::problem_)
        .Field("games", &StartMenu::games_)
        .Field("tables", &StartMenu::tables_)
        .Field("play", &StartMenu::play_);
}

void StartMenu::OnAwake() {
    Actor::OnAwake();
    ConnectionEvents::OnLoginComplete.AddListener<&StartMenu::OnConnected>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&StartMenu::OnConnected>(this);
    ConnectionEvents::OnLostConnection.AddListener<&StartMenu::OnLost>(this);
}

void StartMenu::OnStart() {
    Actor::OnStart();
    play_->OnTap(engine::Delegate<void()>::Of<&StartMenu::OnPlay>(this));
    KestrowLib::IShouter::Current().EnableMusic(true);
    KestrowLib::IShouter::Current().ShoutMusic(KestrowLib::CommonShouterKeys::BackgroundMusic);
    Open(KestrowLib::IGameClient::Current().IsTheoreticallyConnected());
}

void StartMenu::Open(bool isConnected) {
    menu_->SetInteractable(isConnected);
    engine::FadeTo(*menu_, isConnected ? 1 : Dimmed, 0.18f);
    problem_->SetActive(!isConnected);
}

void StartMenu::OnPlay() {
    KestrowLib::IShouter::Current().Shout(KestrowLib::CommonShouterKeys::ButtonClick);
    Play({Tables[tables_->Chosen()], Modes[games_->Chosen()]});
}

engine::Task<> StartMenu::Play(Domain::Requests::PlayGameRequestData wish) {
    menu_->SetInteractable(false);
    try {
        const bool isAccepted = co_await request_->SendAsync(wish);
        if (isAccepted) co_return;  // the server puts the player into the match
    } catch (const std::exception& error) {
        engine::LogWarning(error.what());
    }
    engine::LogWarning("The game server has no table " + wish.Token);
    menu_->SetInteractable(true);
}

}  // namespace TandrelRudivirod::Presentation
