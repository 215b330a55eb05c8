#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/ports/web_engine.h"

namespace test_support {

/// Pages that do what the test says: `web->Newest().events.finished(200, "")`. Put it in place of the device's own with
/// WebEngine::SetCurrent, and take it out at the end.
class PretendWeb : public engine::WebEngine, public std::enable_shared_from_this<PretendWeb> {
public:
    struct Page : engine::WebPage {
        explicit Page(PretendWeb& pretend) : web(pretend.weak_from_this()) {}
        ~Page() override {
            if (const auto all = web.lock()) std::erase(all->pages, this);
        }

        void Load(const Request& request) override {
            requests.push_back(request);
            address = request.address;
        }
        void Stop() override { ++stops; }
        std::string Address() const override { return address; }
        bool GoBack() override { return history-- > 0; }
        void Run(const std::string& script, std::function<void(const std::string*)> done) override {
            scripts.push_back(script);
            done(result ? &*result : nullptr);
        }
        void Resize(int newWidth, int newHeight, float) override {
            width = newWidth;
            height = newHeight;
        }
        void SetSeen(bool seen) override { isSeen = seen; }
        void Touch(TouchPhase phase, int x, int y) override {
            touches.push_back(std::to_string(int(phase)) + " " + std::to_string(x) + "," + std::to_string(y));
        }
        void Scroll(int, int, float) override {}
        void Press(engine::Key, bool) override {}
        void Type(const std::string& text) override { typed += text; }

        /// As if its scripts went there.
        void Say(const std::string& message) const { events.mayOpen("app://" + message, false); }

        std::weak_ptr<PretendWeb> web;
        Events events;
        std::vector<Request> requests;
        std::vector<std::string> scripts, touches;
        std::optional<std::string> result = "null";  ///< of each script; nothing: it fails
        std::string address, typed;
        int width = 0, height = 0, stops = 0, history = 0;
        bool isSeen = false;
    };

    std::unique_ptr<engine::WebPage> Open(engine::WebPage::Events events) override {
        if (isMissing) return nullptr;
        auto page = std::make_unique<Page>(*this);
        page->events = std::move(events);
        pages.push_back(page.get());
        return page;
    }
    void Update() override {}
    void ForgetPlayer() override { ++forgottenPlayers; }

    Page& Newest() const { return *pages.back(); }

    std::vector<Page*> pages;
    int forgottenPlayers = 0;
    bool isMissing = false;  ///< it can't show any
};

}  // namespace test_support
