#include "client/screens/content/downloads/download_controller.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/value_conversion.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/string_extensions.h"
#include "client/screens/content/bundles/bundle_store.h"
#include "client/screens/content/downloads/content_loader.h"
#include "client/screens/content/downloads/download_cache.h"
#include "client/servers/net/http/backoff.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/culture/number_text.h"
#include "engine/culture/unicode.h"
#include "engine/files/files.h"
#include "engine/tasks/scheduler.h"
#include "engine/web/web_request.h"

namespace KestrowLib {

using Extensions::MiscExt::BuildURL;
using Kestrow::SDK::Extensions::CipherExt::GenerateFileName;

namespace {

/// What no later try can change.
bool IsNotRetriableError(std::int64_t code) {
    static constexpr std::pair<int, int> Final[] = {{400, 403}, {405, 407}, {409, 417}, {421, 422}, {424, 424},
                                                    {431, 431}, {451, 451}, {500, 501}, {505, 508}, {510, 511}};
    return std::ranges::any_of(Final, [&](const auto& range) { return code >= range.first && code <= range.second; });
}

/// Some networks answer with one in place of any file, until the player has logged in there.
bool IsWebPage(const std::string& file) {
    constexpr std::size_t Beginning = 1000;
    return engine::FoldCase(file.substr(0, Beginning)).find("<html") != std::string::npos;
}

std::string ToText(const engine::Value& value) {
    return value.IsNothing() ? "" : Kestrow::SDK::Extensions::ConvertToText(value);
}

Kestrow::SDK::Profiling::StatHandle& StatOf(FileType type) {
    using namespace Kestrow::SDK::Profiling;
    return IsFileType(type, FileType::audioClip)     ? ScriptProfiler::Create<DownloadAudioStat>()
           : IsFileType(type, FileType::assetBundle) ? ScriptProfiler::Create<DownloadBundleStat>()
           : IsFileType(type, FileType::textFile)    ? ScriptProfiler::Create<DownloadTextFileStat>()
                                                     : ScriptProfiler::Create<DownloadImageStat>();
}

/// The file of the game that an address means. An address from outside may name any file: nothing else is read.
std::optional<std::string> PackagedFile(const std::string& url) {
    constexpr std::string_view Scheme = "file://";
    const std::string path = url.starts_with(Scheme) ? url.substr(Scheme.size()) : url;
    const std::string& folder = engine::Application::Current().Settings().assets;
    if (!path.starts_with(folder + "/")) return {};
    return engine::PathInside(folder, path.substr(folder.size() + 1));
}

}  // namespace

struct DownloadController::Request {
    std::string url, hash;
    FileType type;
    CacheType cache;
    std::string cacheValue;
    FileKind kind;
    Askers askers{};
    bool isOutdated = false;  ///< what it loads or fetches was cleared meanwhile
    Backoff backoff{1, 10, 2};

    bool IsContentWanted() const { return std::ranges::any_of(askers, &Asker::wantsContent); }
    std::int32_t BundleVersion() const {
        const auto version = engine::ParseInt64(cacheValue);
        return version && *version > 0 && std::in_range<std::int32_t>(*version) ? std::int32_t(*version) : 0;
    }
};

DownloadController::DownloadController() = default;
DownloadController::~DownloadController() { EndWatch(); }

void DownloadController::OnAwake() {
    PersistentSingleton::OnAwake();
    const auto& settings = Settings::DownloaderSettings::Current();
    cache_ = std::make_unique<DownloadCache>();
    cache_->PurgeRate = settings.PurgeRate;
    maxActiveDownloads_ = settings.MaxActiveDownloads;
    ResizeMemCache(settings.MaxDownloadCacheSize);
}

// One call: from memory, from the disk, else from outside.

void DownloadController::Download(const std::string& url, FileType fileType, CacheType cacheType,
                                  const engine::Value& cacheValue, Completion onCompleted, Progress onUpdate) {
    if (!Initialized()) Initialize("");  // somebody is earlier than the servers' settings
    ++inFlight_;
    using Clock = Kestrow::SDK::Profiling::StatHandle::Clock;
    const auto start = Clock::now();
    const Completion answer(*this, [=, this](const std::string& error, const DownloadContent& content) {
        --inFlight_;
        StatOf(fileType).Add(Clock::now() - start);
        onCompleted(error, content);
    });
    const Asker asker{!IsFileType(fileType, FileType::PreloadOnly), answer, std::move(onUpdate)};
    FileKind kind;
    try {
        kind = KindOf(fileType);
    } catch (const UnkownFileTypeException& error) {
        KWLog::E(DownloadLog)("{0}", error);
        return Complete({asker}, error.what(), {});
    }
    const auto request =
        std::make_shared<Request>(Request{url, GenerateFileName(url), fileType, cacheType, ToText(cacheValue), kind});
    if (AnswerFromMemory(*request, asker)) return;
    if (AnswerFromDisk(request, asker)) return;
    KWLog::L(DownloadLog)("New download request: {0}", url);
    request->askers = {asker};
    AddRequest(request);
}

bool DownloadController::AnswerFromMemory(const Request& request, const Asker& asker) {
    if (request.kind == FileKind::Text) return false;
    const Handle content = memory_.Find(request.hash);
    if (!content.IsValid()) return false;
    KWLog::L(DownloadLog)("Loading request from memory: {0}", request.url);
    Complete({asker}, "", {content, {}});
    return true;
}

bool DownloadController::AnswerFromDisk(const RequestRef& request, const Asker& asker) {
    if (IsCacheType(request->cache, CacheType::None) || cache_->HasDiskErrors()) return false;
    if (const auto load = diskLoads_.find(request->hash); load != diskLoads_.end()) {
        load->second->askers.push_back(asker);
        return true;
    }
    if (!cache_->CheckCache(request->hash, request->type)) return false;
    if (!asker.wantsContent) {
        KWLog::L(DownloadLog)("Loading request preload: {0}", request->url);
        Complete({asker}, "", {});
        return true;
    }
    KWLog::L(DownloadLog)("Loading request from disk: {0}", request->url);
    request->askers = {asker};
    diskLoads_[request->hash] = request;
    LoadFromDisk(request);
    return true;
}

engine::Task<> DownloadController::LoadFromDisk(RequestRef request) {
    const Outcome outcome = co_await Load(request, cache_->PathOf(request->hash, request->type));
    if (!request->isOutdated) diskLoads_.erase(request->hash);
    if (outcome.error.empty()) {
        Complete(std::exchange(request->askers, {}), "", outcome.content);
    } else {
        KWLog::E(DownloadLog)("Loading request from disk failed, downloading: {0}", request->url);
        AddRequest(request);
    }
}

void DownloadController::Complete(const Askers& askers, const std::string& error, const DownloadContent& content) {
    for (const Asker& asker : askers) {
        try {
            // Each gets a reference of its own.
            asker.onCompleted(error, content);
        } catch (...) {
            KWLog::F(DownloadLog, std::current_exception())("Failed to complete DownloadRequest");
        }
    }
}

void DownloadController::TellProgress(const Request& request, float progress) {
    for (const Asker& asker : Askers(request.askers)) {
        try {
            asker.onUpdate(progress);
        } catch (...) {
            KWLog::F(DownloadLog, std::current_exception())("Failed to update DownloadRequest");
        }
    }
}

// The queues.

DownloadController::Priority DownloadController::PriorityOf(FileType type) {
    if (IsFileType(type, FileType::PriorityLow)) return Low;
    if (IsFileType(type, FileType::PriorityHigh)) return High;
    return IsFileType(type, FileType::PriorityVeryHigh) ? VeryHigh : Normal;
}

void DownloadController::AddRequest(const RequestRef& request) {
    const auto [present, isNew] = requests_.emplace(request->url, request);
    if (isNew) {
        pending_[PriorityOf(request->type)].push_back(request);
    } else {
        Askers& askers = present->second->askers;
        askers.insert(askers.end(), request->askers.begin(), request->askers.end());
    }
    ProcessNextRequests();
}

int DownloadController::PendingRequests() const {
    std::size_t count = 0;
    for (const auto& queue : pending_) count += queue.size();
    return int(count);
}

void DownloadController::ProcessNextRequests() {
    while (!IsAsleep()) {
        // What is very urgent may go beyond the limit, but not without end.
        const int limit = pending_[VeryHigh].empty() ? maxActiveDownloads_ : 2 * maxActiveDownloads_;
        const auto next = std::ranges::find_if(pending_, [](const auto& queue) { return !queue.empty(); });
        if (active_ >= limit || next == std::end(pending_)) return;
        const RequestRef request = std::move(next->front());
        next->pop_front();
        ++active_;
        Run(request);
    }
}

void DownloadController::Sleep() { ++sleepers_; }
void DownloadController::Wakeup() {
    sleepers_ = std::max(0, sleepers_ - 1);
    ProcessNextRequests();
}

// A transfer.

engine::Task<> DownloadController::Run(RequestRef request) {
    if (const float delay = request->backoff.Duration(true); delay > 0) co_await engine::Delay(delay);
    const auto transfer = Transfer(request);
    try {
        co_await transfer;
    } catch (const engine::OperationCanceledException&) {
        throw;  // the game ends
    } catch (...) {
        KWLog::F(DownloadLog, std::current_exception())("Failed to download {0}", request->url);
    }
    const bool isDone = transfer.Status() == engine::TaskStatus::Succeeded;
    Finish(request, isDone ? transfer.Result() : Outcome{"The download failed", 400});
}

void DownloadController::Finish(const RequestRef& request, const Outcome& outcome) {
    --active_;
    requests_.erase(request->url);
    if (!outcome.error.empty() && CanRetry(*request, outcome.code)) return AddRequest(request);
    Complete(std::exchange(request->askers, {}), outcome.error, outcome.content);
    ProcessNextRequests();
}

bool DownloadController::CanRetry(const Request& request, std::int64_t code) {
    static constexpr std::pair<FileType, int> Tries[] = {
        {FileType::RetryOnce, 1}, {FileType::RetryTwice, 2}, {FileType::RetryAlways, 10}};
    if (IsNotRetriableError(code)) return false;
    for (const auto& [flag, tries] : Tries)
        if (IsFileType(request.type, flag)) return request.backoff.GetAttemps() < tries;
    return false;
}

/// The first downloads are earlier than the servers' settings.
const engine::Table& DownloadController::UrlParameters() {
    urlParameters_ = {{"version", std::to_string(CacheVersion)},
                      {"server_version", std::to_string(Settings::DefaultGameServerSettings::Current().CacheVersion)},
                      {"game_version", std::to_string(IProjectSettings::Current().GetGameVersion())},
                      {"platform", IProjectSettings::Current().GetDeviceLabel()}};
    return urlParameters_;
}

/// Into the file. It changes only when all has come.
engine::Task<DownloadController::Outcome> DownloadController::Fetch(RequestRef request, std::string path) {
    HTTPClient* const client = HTTPClient::Instance();
    if (!client) co_return Outcome{"The game ends", 400};
    engine::CompletionSource<WebResponse> answered;
    const HTTPClient::Completion onFinished(
        *this, [answered](const WebResponse& response) mutable { answered.Complete(response); });
    const float share = request->kind == FileKind::AssetBundle ? 1 : 0.5f;
    const Progress onProgress(*this, [request, share](float progress) { TellProgress(*request, progress * share); });
    client->DownloadFile(BuildURL(request->url, UrlParameters()), {path, LongestFile(request->kind)}, onFinished,
                         onProgress);
    const WebResponse response = co_await answered.Task();
    co_return Outcome{response.Error(), response.ResponseCode()};
}

engine::Task<DownloadController::Outcome> DownloadController::Transfer(RequestRef request) {
    if (request->kind == FileKind::AssetBundle) co_return co_await TransferBundle(request);
    if (Extensions::MiscExt::IsFileURL(request->url)) {
        const auto packaged = PackagedFile(request->url);
        if (packaged && !request->IsContentWanted()) co_return Outcome{};
        if (packaged) co_return co_await Load(request, *packaged);
        KWLog::E(DownloadLog)("Only files of the game are read: {0}", request->url);
        co_return Outcome{"It is no address on the web", 400};
    }
    const std::string path = cache_->PathOf(request->hash, request->type);
    KWLog::L(DownloadLog)(
        request->IsContentWanted() ? "Downloading file {0} to => {1}" : "Preloading file {0} to => {1}", request->url,
        path);
    Outcome outcome;
    do {
        request->isOutdated = false;
        outcome = co_await Fetch(request, path);
        if (outcome.code == engine::WebAnswer::CantStore) co_return co_await TransferWithoutDisk(request);
        if (!outcome.error.empty()) co_return outcome;
        if (request->isOutdated) continue;
        if (!request->IsContentWanted()) {
            Remember(*request, {});
            co_return outcome;
        }
        outcome = co_await Load(request, path);
    } while (request->isOutdated);
    // All of it came, but it isn't what it should be: nobody must find it later.
    if (!outcome.error.empty()) {
        cache_->RemoveCache(request->hash, request->type, false);
        if (const auto problem = engine::Remove(path)) KWLog::E(DownloadLog)("{0}", *problem);
    }
    co_return outcome;
}

/// The player sees it all the same.
engine::Task<DownloadController::Outcome> DownloadController::TransferWithoutDisk(RequestRef request) {
    HTTPClient* const client = HTTPClient::Instance();
    if (!client) co_return Outcome{"The game ends", 400};
    engine::CompletionSource<WebResponse> answered;
    const HTTPClient::Completion onFinished(
        *this, [answered](const WebResponse& response) mutable { answered.Complete(response); });
    client->Get(request->url, UrlParameters(), onFinished);
    const WebResponse response = co_await answered.Task();
    if (response.HasError()) co_return Outcome{response.Error(), response.ResponseCode()};
    const LoadedFile file = co_await LoadContent(request->kind, response.Data(), request->hash);
    if (!file.error.empty()) co_return Outcome{file.error, IsWebPage(response.Data()) ? 0 : 400};
    Outcome outcome;
    outcome.content.text = file.text;
    if (file.shared) outcome.content.handle = memory_.Share(file.shared, request->hash);
    KeepInMemory(*request, outcome.content);
    co_return outcome;
}

engine::Task<DownloadController::Outcome> DownloadController::TransferBundle(RequestRef request) {
    if (const auto packaged = PackagedFile(request->url)) co_return co_await Load(request, *packaged);
    if (Extensions::MiscExt::IsFileURL(request->url)) co_return Outcome{"It is no address on the web", 400};
    const std::int32_t version = request->BundleVersion();
    const std::string path = BundleStore::PathOf(request->url, version);
    if (BundleStore::Contains(request->url, version)) {
        Outcome stored;
        if (request->IsContentWanted()) stored = co_await Load(request, path);
        if (stored.error.empty()) {
            BundleStore::Touch(path);
            co_return stored;
        }
        KWLog::E(DownloadLog)("Loading request from disk failed, downloading: {0}", request->url);
    }
    Outcome outcome = co_await Fetch(request, path);
    if (outcome.code == engine::WebAnswer::CantStore) co_return co_await TransferWithoutDisk(request);
    if (outcome.error.empty() && request->IsContentWanted()) outcome = co_await Load(request, path);
    if (outcome.error.empty() && version != 0)
        BundleStore::Touch(path);
    else
        BundleStore::Remove(path);
    co_return outcome;
}

engine::Task<DownloadController::Outcome> DownloadController::Load(RequestRef request, std::string path) {
    KWLog::L(DownloadLog)("Requesting file from: {0}", path);
    const FileOrigin origin = PackagedFile(path) ? FileOrigin::Game : FileOrigin::Outside;
    const LoadedFile file = co_await LoadFile(request->kind, origin, path, request->hash);
    if (!file.error.empty()) {
        // A downloaded bundle that is damaged was damaged on its way: another try may bring it whole.
        const bool mayComeWhole =
            origin == FileOrigin::Outside &&
            (request->kind == FileKind::AssetBundle || IsWebPage(engine::ReadWholeFile(path).value_or("")));
        co_return Outcome{file.error, mayComeWhole ? 0 : 400};
    }
    TellProgress(*request, 1);
    Outcome outcome;
    outcome.content.text = file.text;
    if (file.shared && request->isOutdated)
        outcome.content.handle = Handle::MakeShareable(file.shared);
    else if (file.shared)
        outcome.content.handle = memory_.Share(file.shared, request->hash);
    if (origin == FileOrigin::Outside && !request->isOutdated) Remember(*request, outcome.content);
    co_return outcome;
}

// What is kept.

void DownloadController::Remember(const Request& request, const DownloadContent& content) {
    if (IsCacheType(request.cache, CacheType::None)) return;
    cache_->UpdateCache(request.hash, request.type, request.cache, request.cacheValue);
    KeepInMemory(request, content);
}

void DownloadController::KeepInMemory(const Request& request, const DownloadContent& content) {
    if (IsCacheType(request.cache, CacheType::InMemory)) memory_.Keep(request.hash, content.handle);
}

bool OnDownloadCacheCleared::IsOf(const std::string& url) const {
    return !url.empty() &&
           Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(FileName, GenerateFileName(url));
}

void DownloadController::ClearFromCache(const std::string& url) {
    if (url.empty()) return;
    const std::string hash = GenerateFileName(url);
    cache_->RemoveCache(hash, FileType::texture, true);
    memory_.Forget(hash);
    if (const auto load = diskLoads_.find(hash); load != diskLoads_.end()) {
        load->second->isOutdated = true;
        diskLoads_.erase(load);
    }
    if (const auto transfer = requests_.find(url); transfer != requests_.end()) transfer->second->isOutdated = true;
    Events::GlobalEventManager::TriggerEvent(OnDownloadCacheCleared(hash));
}

void DownloadController::Initialize(const std::string& currentScene) { cache_->Initialize(currentScene); }
bool DownloadController::Initialized() const { return cache_->Initialized(); }
void DownloadController::Flush(float seconds) { cache_->Flush(seconds); }

void DownloadController::OnLateUpdate() {
    cache_->Update(engine::Application::Current().Clock().Delta(), inFlight_ == 0);
}

void DownloadController::OnTravelToSceneTransition(const std::string&, const std::string&) { memory_.ForgetAll(); }

void DownloadController::OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) {
    PersistentSingleton::OnTravelToSceneCompleted(prevScene, newScene);
    Initialize(newScene);
}

}  // namespace KestrowLib
