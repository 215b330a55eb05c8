#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The loading popup over the screen, for as long as this lives, but never longer than a player waits. A travel has a
/// cover of its own.
///   const LoadingCover cover;   // for as long as this function waits
class LoadingCover : public virtual engine::Tracked {
public:
    static constexpr float LongestWait = 10;  ///< seconds

    LoadingCover();
    ~LoadingCover() override { Hide(); }
    LoadingCover(const LoadingCover&) = delete;

    /// The wait is over before this is gone.
    void Hide();

private:
    engine::Task<> HideInTime();

    std::string waiter_;  ///< empty: doesn't cover anything
};

}  // namespace KestrowLib
