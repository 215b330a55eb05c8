#pragma once

#include <chrono>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

// How long parts of the program take, by the names of their markers. The administrators' tools show it.

namespace Kestrow::SDK::Profiling {

/// Of a part that every frame has: measured only while somebody wants to know.
struct EachFrame {};

struct StartupStat {};         ///< from the start to the first scene where the player can do something
struct StartupSceneStat {};    ///< up to the way into the entry scene
struct StartupToEntryStat {};  ///< that way
struct EntrySceneStat {};      ///< as long as it is on
struct EntryAwakeStat {};
struct EntryTasksStat {};          ///< fetching what the game needs
struct EntryToLobbyOrGameStat {};  ///< the way out of it
struct TravelStat {};              ///< from one scene to the next
struct TravelStatInitial {};       ///< up to the moment when the old scene can go
struct TravelStatMain {};          ///< loading what the new scene needs, and the scene
struct TravelStatFinal {};         ///< until it is ready
struct HTTPStat {};
struct IPurchaseTimeStat {};
struct DownloadImageStat {};
struct DownloadAudioStat {};
struct DownloadBundleStat {};
struct DownloadTextFileStat {};
/// What those do who listen to a button of the newer screens.
namespace Button {
struct onDown {};
struct onUp {};
struct onEnter {};
struct onExit {};
struct onClick {};
}  // namespace Button
namespace Widget {
struct ProcessInputStat : EachFrame {};
struct HandleInputStat : EachFrame {};
}  // namespace Widget
namespace WidgetContainer {
struct CheckInputStat : EachFrame {};
struct HandleInputStat : EachFrame {};
}  // namespace WidgetContainer
namespace GameController {
struct IUpdateHandlerStat : EachFrame {};
}  // namespace GameController
namespace BaseScene {
struct UpdateNotificationsStat : EachFrame {};
struct CheckForBackButtonStat : EachFrame {};
}  // namespace BaseScene

/// All the times that one marker was passed.
class StatHandle {
public:
    using Clock = std::chrono::steady_clock;

    explicit StatHandle(const std::type_info& marker);
    StatHandle(const StatHandle&) = delete;

    /// "EntryAwakeStat", "WidgetContainer.CheckInputStat".
    const std::string& Name() const { return name_; }
    int Count() const { return count_; }
    double Seconds() const { return Of(total_); }
    double LongestSeconds() const { return Of(longest_); }

    StatHandle& Start();
    /// Does nothing unless it was started.
    void Stop();
    bool Started() const { return started_; }
    /// One that somebody else has timed.
    void Add(Clock::duration spent);

private:
    static double Of(Clock::duration time) { return std::chrono::duration<double>(time).count(); }

    std::string name_;
    int count_ = 0;
    Clock::duration total_{}, longest_{};
    Clock::time_point start_;
    bool started_ = false;
};

/// From here to the end of the block.
class StatScope {
public:
    explicit StatScope(StatHandle* handle) : handle_(handle) {
        if (handle_) start_ = StatHandle::Clock::now();
    }
    ~StatScope() {
        if (handle_) handle_->Add(StatHandle::Clock::now() - start_);
    }
    StatScope(const StatScope&) = delete;

private:
    StatHandle* handle_;
    StatHandle::Clock::time_point start_;
};

/// On the main thread:
///   ScriptProfiler::Create<EntryTasksStat>().Start();  …  ScriptProfiler::Create<EntryTasksStat>().Stop();
///   const auto stat = ScriptProfiler::Scope<WidgetContainer::CheckInputStat>();
class ScriptProfiler {
public:
    /// There is one for each marker.
    template <class Marker>
    static StatHandle& Create() {
        static StatHandle handle(typeid(Marker));
        return handle;
    }
    template <class Marker>
    static StatScope Scope() {
        if constexpr (std::is_base_of_v<EachFrame, Marker>)
            if (!measuresFrames_) return StatScope(nullptr);
        return StatScope(&Create<Marker>());
    }

    static bool MeasuresFrames() { return measuresFrames_; }
    static void MeasureFrames(bool on) { measuresFrames_ = on; }
    /// In the order in which they were passed first.
    static const std::vector<const StatHandle*>& All();

private:
    static inline bool measuresFrames_ = false;
};

}  // namespace Kestrow::SDK::Profiling
