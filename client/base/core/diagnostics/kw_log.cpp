/*
 * Decides which categories of KWLog are written and puts the written lines on the console. One
 * shared Categories object holds the ids that were switched on and a flag for each enumerated
 * category; changes go through Update() under a lock, while a level call for an enumerated
 * category reads just its flag. A wanted line ends in DebugLogger::Write, which adds time,
 * category and call stack. Init() connects the low-memory handler and the log file and then
 * empties the set, so what was enabled before it is lost.
 */
#include "client/base/core/diagnostics/kw_log.h"

#include <array>
#include <atomic>
#include <mutex>

#include "client/base/core/diagnostics/kw_log_stream.h"
#include "client/base/core/diagnostics/log_profiles.h"
#include "client/base/core/diagnostics/logged_exception.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "engine/app/application.h"
#include "engine/console/call_stack.h"
#include "engine/console/console.h"
#include "engine/culture/culture.h"
#include "engine/culture/number_text.h"
#include "engine/types/type_of.h"

namespace KestrowLib {
namespace {

// Holds only while Deeplinking is the last enumerator: with one listed after it, RefreshWrites()
// would index past the end of the array.
constexpr int CategoryCount = int(CommonLogCategories::Deeplinking) + 1;
constexpr CommonLogCategories AlwaysEnabled[] = {CommonLogCategories::HTTP, CommonLogCategories::HTTPVerbose,
                                                 CommonLogCategories::Tracking, CommonLogCategories::TrackingVerbose,
                                                 CommonLogCategories::GameServer};

struct Categories {
    std::vector<std::string> names;
    std::vector<std::string> ids;
    std::array<std::atomic<bool>, CategoryCount> writes{};  // the quick answer for the enumeration
    // Guards `enabled`; the flags are atomic so that IsEnabled() can read them without it.
    std::mutex lock;
    std::set<std::string, std::less<>> enabled;

    // Both lists follow the order of EnumNames() but are indexed with enumerator values, so it has
    // to name every enumerator in order from 0. HTTP gets the name "HTTP" and the id
    // "kestrowlib.commonlogcategories.http".
    Categories() {
        const std::string type = engine::ReadableTypeName(typeid(CommonLogCategories)) + ".";
        for (const auto& value : EnumNames(static_cast<CommonLogCategories*>(nullptr))) {
            names.push_back(value.name);
            ids.push_back(engine::Culture::Invariant().ToLower(type + value.name));
        }
        RefreshWrites();
    }

    int Find(std::string_view id) const {
        const auto found = std::find(ids.begin(), ids.end(), id);
        return found == ids.end() ? -1 : int(found - ids.begin());
    }

    template <class Change>
    void Update(Change change) {
        // The mutex isn't recursive, so `change` may touch only the set it is given; calling
        // EnabledCategories() from it would lock a second time.
        const std::lock_guard guard(lock);
        change(enabled);
        RefreshWrites();
    }

private:
    void RefreshWrites() {
        for (std::size_t i = 0; i < ids.size(); ++i) writes[i] = enabled.contains(ids[i]);
        // Has to follow the loop above, which clears the flag of an id missing from the set.
        // Suppressing HTTP takes its id out of the set, yet its flag ends up true.
        for (const CommonLogCategories category : AlwaysEnabled) writes[std::size_t(category)] = true;
    }
};

Categories& All() {
    static Categories categories;
    return categories;
}

void AnnounceChange() { Events::GlobalEventManager::TriggerEvent(OnLogCategoriesChangeEvent()); }

void UnloadUnusedAssets() {
    KWLog::W(CommonLogCategories::Core)("Low memory! Forces asset unload.");
    ICurrentScene::Current().UnloadUnusedAssets();
}

}  // namespace

void KWLog::DebugLogger::Write(const std::string& message) const {
    using engine::LogKind;
    // Indexed by ELogType, so the order of the two must match.
    static constexpr LogKind kinds[] = {LogKind::Log, LogKind::Log, LogKind::Warning, LogKind::Error, LogKind::Error};
    const bool isFatal = level_ == ELogType::Fatal;
    // Gives ":HTTP: text", or ":FATAL:Core: text" for a fatal line, which is also logged as an
    // exception carrying error_.
    const std::string body = (isFatal ? ":FATAL:" : ":") + std::string(ReadableName(category_)) + ": " + message;
    if (isFatal)
        engine::LogException(std::make_exception_ptr(Kestrow::SDK::Diagnostics::LoggedException(body, error_)));
    const std::size_t calls = Kestrow::SDK::Diagnostics::CallsNamed(level_ >= ELogType::Warn);
    const std::string stack = engine::CurrentStackText(__builtin_return_address(0), calls);
    engine::Log(kinds[int(level_)], "[" + engine::ToText(TimeUtils::RealTimeSeconds()) + "] " + body + " at " + stack);
}

bool KWLog::IsEnabled(const LogCategory& category) {
    Categories& all = All();
    const int value = category.value_ >= 0 ? category.value_ : all.Find(category.id_);
    if (value >= 0) return all.writes[std::size_t(value)].load(std::memory_order_relaxed);
    // An empty id, which a null pointer becomes too, counts as no category and is written. Another
    // id outside the enumeration has no flag and is looked up in the set under the lock.
    if (category.id_.empty()) return true;
    const std::lock_guard guard(all.lock);
    return all.enabled.contains(category.id_);
}

std::set<std::string> KWLog::EnabledCategories() {
    Categories& all = All();
    const std::lock_guard guard(all.lock);
    return {all.enabled.begin(), all.enabled.end()};
}

void KWLog::EnableLogCat(const std::string& id, bool notifyChanged) {
    if (id.empty()) return;
    All().Update([&](auto& enabled) { enabled.insert(id); });
    if (notifyChanged) AnnounceChange();
}

void KWLog::SuppressLogCat(const std::string& id, bool notifyChanged) {
    // Without this check an id that isn't switched on would still announce a change.
    if (!EnabledCategories().contains(id)) return;
    All().Update([&](auto& enabled) { enabled.erase(id); });
    if (notifyChanged) AnnounceChange();
}

void KWLog::DisableAll() {
    All().Update([](auto& enabled) { enabled.clear(); });
    AnnounceChange();
}

void KWLog::EnableAll() {
    const std::vector<std::string> ids = IProjectSettings::Current().LogCategories();
    if (ids.empty()) return;
    // Adds to what is enabled already, and stays silent so that the whole list causes one event.
    for (const std::string& id : ids) EnableLogCat(id, false);
    AnnounceChange();
}

void KWLog::Init() {
    const auto onLowMemory = engine::Delegate<void()>::Free(&UnloadUnusedAssets);
    engine::Application::Current().OnLowMemory(onLowMemory);
    KWLogStream::Init();
    DisableAll();
    // Copies the delegate, because the local one is gone by the time of the shutdown.
    const auto onShutdown = [=](const Events::AppLifeCycleShutdownEvent&) {
        engine::Application::Current().RemoveLowMemory(onLowMemory);
    };
    Events::GlobalEventManager::AddListenerOnce(
        Events::EventDelegate<Events::AppLifeCycleShutdownEvent>::Free(onShutdown));
}

const std::string& KWLog::ToLogHash(CommonLogCategories category) { return All().ids[std::size_t(category)]; }

std::string_view KWLog::ReadableName(const LogCategory& category) {
    const int value = category.value_ >= 0 ? category.value_ : All().Find(category.id_);
    return value >= 0 ? All().names[std::size_t(value)] : category.id_;
}

bool KWLog::IsAdmin() { return IGameClient::Current().IsPlayerAdmin(); }

}  // namespace KestrowLib
