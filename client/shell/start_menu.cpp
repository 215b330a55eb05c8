#include "client/shell/start_menu.h"

#include "client/settings/project_settings.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/audio/audio.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// In the order of the scene's buttons, as the game server names them.
constexpr const char* Modes[] = {"tandrelRudivirod", "tandrelLudo"};
constexpr const char* Tables[] = {"TWO", "THREE", "FOUR", "PAIRS"};

}  // namespace

void StartMenu::Describe(engine::ClassBuilder<StartMenu>& type) {
    type.Base<Actor>()
        .Inject(&StartMenu::signals_)
        .Inject(&StartMenu::session_)
        .Field("progress", &StartMenu::progress_)
        .Field("menu", &StartMenu::menu_)
        .Field("message", &StartMenu::message_)
        .Field("version", &StartMenu::version_)
        .Field("games", &StartMenu::games_)
        .Field("tables", &StartMenu::tables_)
        .Field("play", &StartMenu::play_);
}

void StartMenu::OnAwake() {
    Actor::OnAwake();
    signals_->Subscribe<&StartMenu::OnProgress>(this);
    if (version_) version_->SetText("v" + KestrowLib::ProjectSettings::GetBundleVersion());
}

void StartMenu::OnStart() {
    Actor::OnStart();
    if (play_) play_->OnTap(engine::Delegate<void()>::Of<&StartMenu::OnPlay>(this));
    engine::Application::Current().Get<engine::Audio>().PlayMusic("music_menu", 0.5f);
    session_->Start();
}

void StartMenu::OnProgress(const StartProgressSignal& signal) {
    if (progress_) progress_->SetProgress(signal.progress);
    if (message_) message_->SetText(signal.problem);
    const bool open = signal.progress >= 1 && signal.problem.empty();
    if (open == open_ || !menu_) return;
    open_ = open;
    menu_->Object().SetActive(true);
    menu_->SetInteractable(open);
    engine::FadeTo(*menu_, open ? 1.f : 0.f, open ? 0.18f : 0.12f);
    if (progress_) progress_->Object().SetActive(!open);
}

void StartMenu::OnPlay() {
    engine::Application::Current().Get<engine::Audio>().Play("button_press");
    if (!games_ || !tables_) return;
    TableChosenSignal chosen;
    chosen.mode = Modes[games_->Chosen()];
    chosen.table = Tables[tables_->Chosen()];
    signals_->Publish(chosen);
}

}  // namespace TandrelRudivirod::Presentation
