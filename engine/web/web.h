#pragma once

#include <chrono>
#include <memory>
#include <vector>

#include "engine/tasks/task.h"
#include "engine/web/web_request.h"

namespace engine {

/// Sends web requests without ever holding up the frame:
///
///   const WebRequest request{.url = address, .timeout = 30};
///   const WebAnswer answer = co_await Web::Current().Send(request);
///   if (!answer.IsSuccess()) LogWarning("No weather: " + answer.error);
///
/// Every request gets one answer, whatever the server does. Main thread only.
class Web : public virtual Tracked {
public:
    enum class Pace {
        EveryFrame,  ///< the application moves the requests on
        ByHand,      ///< for programs without frames: call Step
    };

    explicit Web(Pace pace = Pace::EveryFrame);
    ~Web() override;

    /// The one of the running application.
    static Web& Current();

    /// The task never fails. It is cancelled by the token, and when this object ends.
    Task<WebAnswer> Send(WebRequest request, CancellationToken token = {});

    /// Moves all requests on as far as they can go now. So many seconds count against their time-outs.
    void Step(double seconds);
    /// Returns when Step has something to do, at the latest after this time.
    void WaitForActivity(std::chrono::milliseconds longest);

private:
    struct Sent;

    Task<> StepEveryFrame();
    void Perform();
    void TakeFinished();
    void Remove(std::shared_ptr<Sent> sent);

    Pace pace_;
    std::shared_ptr<void> connections_;
    std::vector<std::shared_ptr<Sent>> sent_;
    bool isStepping_ = false;
};

}  // namespace engine
