#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/shell/travel/loading_screen.h"
#include "client/shell/travel/travel_config.h"
#include "engine/render/sprite_renderer.h"

namespace KestrowLib {

/// What lies over the screen while scenes change: the loading screen, and a dim that fades in and out. Both stay from
/// one travel to the next that follows it.
class TravelCover : public virtual engine::Tracked {
public:
    /// The cover's objects live below `parent`, which outlives scenes.
    explicit TravelCover(engine::SceneObject& parent) : parent_(&parent) {}

    /// Covers the screen; ends when nothing of the old scene can be seen any more. What is covered already stays so.
    engine::Task<> PerformIntro(TravelStyle style);
    /// Ends when the loading screen is gone. The dim still fades.
    engine::Task<> PerformOutro();
    /// No travel follows. Whoever else waits keeps the loading screen.
    void CancelIntro();
    /// The next intro covers the screen anew.
    void ForgetIntro() { intro_.reset(); }

    /// The project's loading screen, or a popup with the reason, until nobody waits any more.
    engine::Task<> ShowLoadingPopup(std::string waiter, std::string reason = {}, bool isDark = true);
    engine::Task<> HideLoadingPopup(std::string waiter);
    /// Whoever waits.
    engine::Task<> HideLoadingPopup();
    bool IsLoadingShown() const { return !waiters_.empty(); }
    engine::Task<> ShowLoadingDim(TravelStyle style);
    engine::Task<> HideLoadingDim();

    /// How full the bar is already: that of the splash has crept by itself until now.
    static float TakeOverProgress();
    void SetProgress(float progress);
    /// Keeps the dim in front of the camera; each late pass.
    void PositionDim();
    /// The dim and the loading screen are gone at once.
    void Clear();

private:
    struct Waiter {
        std::string name, reason;
    };
    /// False when nobody of that name waits.
    bool Forget(const std::string& waiter);
    /// What the player reads: the latest reason that somebody has given.
    std::string Reason() const;
    engine::Task<> Uncover();

    engine::Ref<engine::SceneObject> parent_;
    std::optional<engine::Task<>> intro_;  ///< while the screen is covered by one
    float fadeSeconds_ = 1;
    engine::Ref<LoadingScreen> loadingScreen_;
    engine::Ref<engine::ShapeRenderer> dim_;
    std::vector<Waiter> waiters_;
};

}  // namespace KestrowLib
