#include "client/match/ui/silence_notice.h"

#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// The server is asked for a sign of life every two seconds.
constexpr double LongestUsual = 3.5;

}  // namespace

void SilenceNotice::Describe(ClassBuilder<SilenceNotice>& type) {
    type.Base<Actor>().Inject(&SilenceNotice::server_).Field("notice", &SilenceNotice::notice_);
}

void SilenceNotice::OnStart() {
    Actor::OnStart();
    lastSign_ = engine::GameSeconds();
    const KestrowLib::ServerCommandHandler onSign(
        *this, [this](const KestrowLib::ServerCommand&) { lastSign_ = engine::GameSeconds(); });
    for (const char* sign : {"pingPong", "connectionResume", "login"})
        server_->SubscribeToServerEvent(*this, sign, onSign);
}

void SilenceNotice::Frame() {
    const auto& client = server_->GetClientInstance();
    notice_->SetActive(client.IsLagMonitorRunning() && engine::GameSeconds() - lastSign_ > LongestUsual);
}

}  // namespace TandrelRudivirod::Presentation
