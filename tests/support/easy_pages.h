#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/base/util/text/uri_utils.h"
#include "tests/support/pretend_web.h"

namespace test_support {

/// Real pages of the web have a process and a time of their own. These are there at once, show nothing, and those of
/// campaigns take every touch for a yes.
class EasyPages : public PretendWeb {
public:
    std::unique_ptr<engine::WebPage> Open(engine::WebPage::Events events) override {
        auto page = PretendWeb::Open(std::move(events));
        seen_[pages.back()] = {};  // an earlier one may have had its place in memory
        return page;
    }
    void Update() override {
        for (const Page* const page : std::vector(pages)) Serve(*page, seen_[page]);
    }

private:
    struct Seen {
        std::size_t requests = 0, scripts = 0, touches = 0;
        std::string step;  ///< of the campaign
    };

    static void Serve(const Page& page, Seen& seen) {
        const bool isOfCampaign = page.address.find("/campaigns/") != std::string::npos;
        if (std::exchange(seen.requests, page.requests.size()) != page.requests.size()) {
            page.events.finished(200, "");
            if (isOfCampaign) page.Say("campaign?type=loadFinished");
        }
        while (isOfCampaign && seen.scripts < page.scripts.size()) Answer(page, page.scripts[seen.scripts++], seen);
        const bool isTouched = std::exchange(seen.touches, page.touches.size()) != page.touches.size();
        if (isTouched && !seen.step.empty())
            page.Say("campaign?type=action&idActionDecision=" + seen.step + "&response=" + Yes());
    }
    /// To an offer, or to whatever else the step proposes.
    static std::string Yes() {
        return Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(
            R"({"type": 0, "data": {"decision": 0, "pack_data": {"pack": {"paymentUid": "rudivirod.coins.2",
                "paymentPlatform": "PLAYSTORE", "currencyType": 0}}}})");
    }
    /// Scripts end with the name under which the game waits for their end.
    static void Answer(const Page& page, const std::string& script, Seen& seen) {
        constexpr std::string_view Show = "carousel.show(";
        if (const std::size_t show = script.find(Show); show != script.npos)
            seen.step = std::to_string(std::atoi(script.c_str() + show + Show.size()));
        const std::size_t end = script.rfind('"');
        if (end == script.npos || end == 0) return;
        const std::size_t begin = script.rfind('"', end - 1) + 1;
        page.Say("campaign?type=eval&status=OK&zoneId=" + script.substr(begin, end - begin));
    }

    std::map<const Page*, Seen> seen_;
};

}  // namespace test_support
