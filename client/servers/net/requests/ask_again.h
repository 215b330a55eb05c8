#pragma once

#include "client/servers/net/http/backoff.h"
#include "engine/base/delegate.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Something that a screen or a service has to know, over a line that may lose the question or its answer. What is
/// missing is asked for again when the line is mended, at each login, and after growing pauses, of up to a minute,
/// until the player logs out. Chance has a part in the pauses, so that not all players ask in the same second:
///   AskAgain again_{engine::Delegate<void()>::Of<&Shop::RequestPage>(this)};
///   again_.Later();   // the question has failed; or it has left, and nobody would tell that it got lost
///   again_.Settle();  // the answer is there
class AskAgain : public virtual engine::Tracked {
public:
    explicit AskAgain(engine::Delegate<void()> ask);

    void Later();
    /// Also when nobody wants to know any more.
    void Settle();
    /// For screens that ask only while they are seen.
    bool IsMissing() const { return isMissing_; }

private:
    static Backoff Pauses();
    engine::Task<> Wait();
    void AskAnew();
    void Ask();

    engine::Delegate<void()> ask_;
    Backoff pauses_ = Pauses();
    int waits_ = 0;  ///< only the last one counts
    bool isMissing_ = false;
};

}  // namespace KestrowLib
