#include "client/features/lobby/lobby_scene_listener.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/lobby/footer.h"
#include "engine/app/application.h"
#include "engine/console/console.h"

namespace TandrelRudivirod::Presentation {

void LobbySceneListener::Describe(ClassBuilder<LobbySceneListener>& type) {
    using Self = LobbySceneListener;
    type.Base<Actor>()
        .Inject(&Self::signalBus_)
        .Field("lobbySceneType", &Self::lobbySceneType_)
        .Field("screenRoot", &Self::screenRoot_)
        .Field("content", &Self::content_)
        .Field("introSequence", &Self::introSequence_)
        .Field("outroSequence", &Self::outroSequence_)
        .Field("onCompleteIntroAnimation", &Self::onCompleteIntroAnimation_)
        .Field("onCompleteOutroAnimation", &Self::onCompleteOutroAnimation_);
}

void LobbySceneListener::OnAwake() {
    Actor::OnAwake();
    signalBus_->Subscribe<&LobbySceneListener::OnSelectedTab>(this);
}

void LobbySceneListener::OnStart() {
    Actor::OnStart();
    // The footer may have spoken before this screen was there.
    const auto* footer = engine::Application::Current().Scenes().FindFirst<FooterLobbyController>();
    const FooterTabButton* current = footer ? footer->CurrentTab() : nullptr;
    if (!current || current->GetTabType() != lobbySceneType_ || isShown_) return;
    SelectLobbyTabSignal signal;
    signal.TabType = lobbySceneType_;
    OnSelectedTab(signal);
}

void LobbySceneListener::OnSelectedTab(const SelectLobbyTabSignal& signal) {
    if (signal.TabType != lobbySceneType_) return DisableScreen();
    if (lobbySceneType_ == LobbyTab::Home) KestrowLib::ICampaigns::Current().KnockDecisionPoint("LOBBY");
    EnableScreen();
}

void LobbySceneListener::EnableScreen() {
    isShown_ = true;
    if (outroSequence_) outroSequence_->Stop();
    if (!screenRoot_) return;
    if (!content_.empty()) MakeContent(std::exchange(content_, {}));
    screenRoot_->SetActive(true);
    if (!introSequence_) return Tell<TabIntroFinished>(onCompleteIntroAnimation_);
    introSequence_->Execute({*this, [this](bool) { Tell<TabIntroFinished>(onCompleteIntroAnimation_); }});
}

void LobbySceneListener::MakeContent(const std::string& path) {
    auto& app = engine::Application::Current();
    if (const auto original = app.Assets().Load<const SceneObject>(path))
        app.Scenes().Clone(*original, screenRoot_.Get());
    else
        engine::LogError("There is no template '" + path + "' for a tab of the lobby");
}

void LobbySceneListener::DisableScreen() {
    isShown_ = false;
    if (!screenRoot_ || !screenRoot_->IsActiveInHierarchy()) return;
    if (introSequence_) introSequence_->Stop();
    if (!outroSequence_) return Tell<TabOutroFinished>(onCompleteOutroAnimation_);
    outroSequence_->Execute({*this, [this](bool) { Tell<TabOutroFinished>(onCompleteOutroAnimation_); }});
}

template <class Finished>
void LobbySceneListener::Tell(const std::vector<engine::EventCall>& calls) {
    Finished signal;
    signal.TabType = lobbySceneType_;
    signalBus_->Publish(signal);
    for (const engine::EventCall& call : calls) call();
}

}  // namespace TandrelRudivirod::Presentation
