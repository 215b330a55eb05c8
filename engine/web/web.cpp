#include "engine/web/web.h"

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/web/web_transfer.h"

namespace engine {
namespace {

/// How many steps requests may take within one frame: to connect, to send, to read what has come.
constexpr int MostRounds = 4;

std::shared_ptr<void> OpenConnections() {
    static const CURLcode library = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (library != CURLE_OK) throw EngineException(curl_easy_strerror(library));
    return {curl_multi_init(), &curl_multi_cleanup};
}

}  // namespace

struct Web::Sent {
    Sent(WebRequest request, CancellationToken cancellation)
        : transfer(std::move(request)), token(std::move(cancellation)) {}

    WebTransfer transfer;
    CompletionSource<WebAnswer> answer;
    CancellationToken token;
    std::uint64_t registration = 0;
    bool isFinished = false;
};

Web::Web(Pace pace) : pace_(pace), connections_(OpenConnections()) {}

Web::~Web() {
    EndWatch();
    while (!sent_.empty()) Remove(sent_.back());  // without an answer their tasks are cancelled
}

Web& Web::Current() { return Application::Current().Get<Web>(); }

Task<WebAnswer> Web::Send(WebRequest request, CancellationToken token) {
    const auto sent = std::make_shared<Sent>(std::move(request), std::move(token));
    const auto answer = sent->answer.Task();
    sent_.push_back(sent);
    curl_multi_add_handle(connections_.get(), sent->transfer.Handle());
    sent->registration = sent->token.Register([this, weak = std::weak_ptr(sent)] {
        const auto cancelled = weak.lock();
        if (!cancelled) return;
        Remove(cancelled);
        cancelled->answer.Cancel();
    });
    Perform();
    if (pace_ == Pace::EveryFrame && !isStepping_) StepEveryFrame();
    return answer;
}

Task<> Web::StepEveryFrame() {
    isStepping_ = true;
    while (!sent_.empty()) {
        co_await NextFrame();
        Step(Application::Current().Clock().UnscaledDelta());
    }
    isStepping_ = false;
}

void Web::Step(double seconds) {
    Perform();
    TakeFinished();
    for (const auto& sent : sent_)
        if (!sent->isFinished && !sent->transfer.Age(seconds)) sent->isFinished = true;

    // Whoever hears of it may send and cancel requests.
    const auto inFlight = sent_;
    for (const auto& sent : inFlight) {
        if (sent->answer.IsDone()) continue;
        try {
            sent->transfer.TellProgress(sent->isFinished);
        } catch (...) {
            LogException(std::current_exception());
        }
        if (!sent->isFinished) continue;
        Remove(sent);
        sent->answer.Complete(sent->transfer.TakeAnswer());
    }
}

void Web::WaitForActivity(std::chrono::milliseconds longest) {
    curl_multi_poll(connections_.get(), nullptr, 0, int(longest.count()), nullptr);
}

void Web::Perform() {
    int running = 0;
    int ready = 1;
    for (int round = 0; round < MostRounds && ready > 0; ++round) {
        curl_multi_perform(connections_.get(), &running);
        curl_multi_poll(connections_.get(), nullptr, 0, 0, &ready);
    }
}

void Web::TakeFinished() {
    int left = 0;
    while (const CURLMsg* const message = curl_multi_info_read(connections_.get(), &left)) {
        CURL* const handle = message->easy_handle;
        const CURLcode result = message->data.result;  // the message goes with the handle
        const auto sent =
            std::find_if(sent_.begin(), sent_.end(), [&](const auto& s) { return s->transfer.Handle() == handle; });
        curl_multi_remove_handle(connections_.get(), handle);
        if (sent == sent_.end()) continue;
        (*sent)->isFinished = (*sent)->transfer.Finish(result);
        if (!(*sent)->isFinished) curl_multi_add_handle(connections_.get(), handle);
    }
}

void Web::Remove(std::shared_ptr<Sent> sent) {
    std::erase(sent_, sent);
    sent->token.Unregister(sent->registration);
    curl_multi_remove_handle(connections_.get(), sent->transfer.Handle());
}

}  // namespace engine
