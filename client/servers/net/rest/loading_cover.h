#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The loading popup over the screen, for as long as somebody holds it, but never longer than a player waits. A travel
/// has a cover of its own, which nobody else may take away.
///   const auto cover = LoadingCover::Share();   // for as long as this function waits
class LoadingCover : public virtual engine::Tracked {
public:
    static constexpr float LongestWait = 10;  ///< seconds

    /// The same for all calls that are under way together.
    static std::shared_ptr<LoadingCover> Share();

    LoadingCover();
    ~LoadingCover() override { Hide(); }
    LoadingCover(const LoadingCover&) = delete;

private:
    engine::Task<> HideInTime();
    void Hide();

    bool isShown_ = false;
};

}  // namespace KestrowLib
