#pragma once

#include <functional>
#include <string>

#include "client/shell/travel/travel_config.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

class Traveler;

/// One travel: covers the screen, swaps the old scene for an empty one, gives back its content, loads that of the new
/// scene and the scene itself, lets it set itself up, and uncovers the screen. When the travel is interrupted, the rest
/// of the loading is skipped.
class TravelWorker : public virtual engine::Tracked {
public:
    TravelWorker(Traveler& traveler, TravelConfig config);

    engine::Task<> Run();
    /// The one that is being caught.
    void LogException() const;

private:
    engine::Task<> CoverOldScene();
    engine::Task<> EndOldScene();
    engine::Task<> LoadContent();
    engine::Task<> LoadScene();
    engine::Task<> SetUpScene();
    engine::Task<> Arrive();

    /// Ends once nobody wants the travel to wait.
    engine::Task<> UntilUnblocked();
    /// Ends once the servers have said where everything is.
    engine::Task<> UntilServicesStarted();
    engine::Task<> LoadLoadingBundles();
    /// Asks the player after each failure. False when they have given up.
    engine::Task<bool> LoadBundles(ITravelContent::Names bundles);
    void OnProgress(float fraction);
    void OnBundle();
    /// Asks while nothing comes in; the load goes on meanwhile. False when the player has given up.
    engine::Task<bool> UntilLoaded(std::function<bool()> isLoaded);
    engine::Task<bool> LoadResources();
    engine::Task<bool> AskToRetry(std::string error);
    /// There is no way into the new scene: leaves the match, or the server, when the travel has ended.
    void GiveUp();
    bool IsInterrupted(const char* unlessDoing) const;
    void Log(const std::string& message) const;

    Traveler& traveler_;
    const TravelConfig config_;
    const std::string from_;
    ITravelContent::Names bundles_;
    bool isLoadingBundlePending_ = false;
    float fraction_ = 0;
    double lastProgress_ = 0;
};

}  // namespace KestrowLib
