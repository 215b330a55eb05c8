/*
 * Copies console messages into a log file of limited size. Init() creates the single stream, whose
 * constructor gathers the header, moves the previous log aside, starts a new file and only then
 * begins to listen. Each message then arrives in WriteLog(), which appends and flushes it, after
 * DropOldLines() has shortened the file if the line wouldn't fit. A failed start is reported
 * through KWLog and leaves no stream; after a failed write the file is closed and later messages
 * are ignored.
 */
#include "client/base/core/diagnostics/kw_log_stream.h"

#include <algorithm>
#include <cstdio>
#include <memory>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "engine/app/application.h"
#include "engine/app/device_facts.h"
#include "engine/culture/culture.h"
#include "engine/files/files.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

std::unique_ptr<KWLogStream>& Current() {
    static std::unique_ptr<KWLogStream> stream;
    return stream;
}

std::string Header() {
    const std::string rule(60, '=');
    const std::string now = engine::Culture::Current().Format(TimeUtils::GetLocalDateTime(TimeUtils::GetUtcTimeNow()));
    const IProjectSettings& game = IProjectSettings::Current();
    const engine::DeviceFacts& device = engine::DeviceFacts::Get();
    const engine::Screen& screen = engine::Application::Current().Get<engine::Screen>();
    std::string locale = engine::Culture::Current().Name();
    // "en-US" becomes "en_US".
    std::replace(locale.begin(), locale.end(), '-', '_');
    const std::string lines[] = {
        rule,
        Fmt("Startup {0}", now),
        rule,
        "",
        "Game:",
        Fmt(" - Name: {0}", game.GetGameName()),
        Fmt(" - Env: {0}", game.GetBackofficeEnvironmentLabel()),
        Fmt(" - Platform: {0}", game.GetEnvironmentLabel()),
        Fmt(" - Version: {0}", game.GetGameVersionLabel()),
        "",
        "Device:",
        Fmt(" - DPI: {0}", screen.Density()),
        Fmt(" - Resolution: {0}x{1}", screen.Width(), screen.Height()),
        Fmt(" - Sprites Platform: {0}", ISpriteToolkit::Current().CurrentPlatform()),
        Fmt(" - Memory: {0}", device.memoryMegabytes),
        Fmt(" - GPU Memory: {0}", device.graphicsMemoryMegabytes),
        Fmt(" - CPU: {0} {1}", device.processor, device.processorCount),
        Fmt(" - Model: {0} {1} {2}", device.model, device.name, device.type),
        Fmt(" - OS: {0}", device.system),
        Fmt(" - Locale: {0}", locale),
        "",
    };
    std::string header;
    for (const std::string& line : lines) header += line + "\n";
    return header;
}

std::ofstream Open(const std::string& folder, const std::string& header) {
    if (const auto problem = engine::MakeFolders(folder)) throw engine::EngineException(*problem);
    const std::string path = folder + "/game.log";
    // Must happen before the new file is written, which would otherwise replace the log of the
    // last run. The result is ignored, since on a first run there is nothing to rename.
    std::rename(path.c_str(), (folder + "/prev_game.log").c_str());
    // Written this way it is readable by its owner alone.
    if (const auto problem = engine::ReplaceFile(path, header, engine::FileSafety::Crash))
        throw engine::EngineException(*problem);
    // Appends, so that the header just written stays.
    std::ofstream file(path, std::ios::app);
    if (!file) throw engine::EngineException(path + " can't be written");
    return file;
}

}  // namespace

void KWLogStream::Init() {
    if (Current() || !engine::Application::IsPlaying()) return;
    try {
        Current().reset(new KWLogStream(engine::Application::Current().Settings().data + "/logs"));
        Events::GlobalEventManager::AddListenerOnce(Events::EventDelegate<Events::AppLifeCycleShutdownEvent>::Free(
            [](const Events::AppLifeCycleShutdownEvent&) { CloseStream(); }));
    } catch (...) {
        // The stream may already be open if adding the listener threw. Closed first, it takes no
        // part in the report below.
        CloseStream();
        KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to initialize log stream");
    }
}

// Members are destroyed in reverse order, so the listener ends before the file it writes to.
void KWLogStream::CloseStream() { Current() = nullptr; }

// The order of the members in the class decides: Open() needs header_, and listener_ needs all the
// others. If Open() throws, no listener has been made yet.
KWLogStream::KWLogStream(const std::string& folder)
    : path_(folder + "/game.log"),
      header_(Header()),
      file_(Open(folder, header_)),
      size_(header_.size()),
      listener_([this](const engine::ConsoleMessage& message) { WriteLog(message); }) {}

void KWLogStream::WriteLog(const engine::ConsoleMessage& message) {
    if (!file_.is_open()) return;
    // 8388608 / 8 = 1048576 bytes. As DropOldLines() keeps at most half the limit of old text,
    // even the longest line has room afterwards.
    constexpr std::size_t LongestLine = LongestFile / 8;
    const std::string line =
        "[" + std::string(NameOf(message.kind)) + "] " + message.text.substr(0, LongestLine) + "\n";
    if (size_ + line.size() > LongestFile) DropOldLines();
    file_ << line << std::flush;
    size_ += line.size();
    // From now on the is_open() check above turns messages away.
    if (!file_) file_.close();
}

void KWLogStream::DropOldLines() {
    file_.close();
    const std::string all = engine::ReadWholeFile(path_).value_or("");
    // Looks for the first line break within the last 4194304 bytes, so that the kept part begins
    // with a whole line. In a file of 8388600 bytes the search starts at 4194296; a break at
    // 4194350 keeps everything from 4194351.
    const std::size_t end = all.find('\n', all.size() - std::min(all.size(), LongestFile / 2));
    // Without a line break `end` is npos, min() picks the last index and nothing old is kept. For
    // an empty text size() - 1 wraps to npos and adding 1 gives 0, which substr() accepts.
    const std::string kept = header_ + "[Log] Older lines are gone\n" + all.substr(std::min(end, all.size() - 1) + 1);
    if (engine::ReplaceFile(path_, kept, engine::FileSafety::Crash)) return;  // it goes on without one
    file_.open(path_, std::ios::app);
    size_ = kept.size();
}

}  // namespace KestrowLib
