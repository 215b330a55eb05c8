#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <string>

#include "client/base/util/text/uri_utils.h"
#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/ports/web_engine.h"
#include "tests/support/pretend_web.h"
#include "tests/support/started_game.h"

namespace test_support {

/// The whole program, with pages that the test speaks for.
class CampaignGame : public testing::Test, public StartedGame {
protected:
    CampaignGame() {
        engine::WebEngine::SetCurrent(web);
        backend.Options().campaigns = "campaigns.json";
    }
    ~CampaignGame() override {
        app->Scenes().Clear();
        engine::WebEngine::SetCurrent(nullptr);
    }

    void Wait(double seconds) { StartedGame::Run(seconds); }
    /// The page has come, and shows its first step.
    bool HasPage() {
        if (!Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); })) return false;
        web->Newest().events.finished(200, "");
        Say("type=loadFinished");
        return AnswerScript("mobileCarouselBuild") && AnswerScript("carousel.show");
    }
    void Say(const std::string& message) {
        web->Newest().Say("campaign?" + message);
        Wait(0.1);
    }
    /// The one with this in it went well, says the page.
    bool AnswerScript(const std::string& code) {
        std::string script;
        const bool isThere = Until([&] {
            for (const std::string& sent : web->Newest().scripts)
                if (sent.find(code) != std::string::npos) script = sent;
            return !script.empty();
        });
        if (!isThere) return false;
        const std::size_t end = script.rfind('"'), begin = script.rfind('"', end - 1) + 1;
        Say("type=eval&status=OK&zoneId=" + script.substr(begin, end - begin));
        return true;
    }
    void Decide(int step, const std::string& response) {
        Say("type=action&idActionDecision=" + std::to_string(step) +
            "&response=" + Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(response));
    }
    std::int64_t Coins() { return KestrowLib::IGameClient::Current().PlayerVariables()->Coins; }
    sandbox::Account& Account() {
        return *server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    }
    bool IsFree() {
        return web->pages.empty() && KestrowLib::PopupStack::Current().popups.empty() &&
               !Kestrow::SDK::Services::Campaign::CampaignManagerService::Get().Manager().CurrentKnockData();
    }

    std::shared_ptr<PretendWeb> web = std::make_shared<PretendWeb>();
};

}  // namespace test_support
