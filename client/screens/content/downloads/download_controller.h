#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/events/managed_event.h"
#include "client/screens/content/downloads/file_type.h"
#include "client/screens/content/downloads/live_content.h"

namespace KestrowLib {

class DownloadCache;
enum class FileKind;

struct DownloadEvent : Events::IManagedEvent {};
/// A picture is to be fetched anew: whoever shows the one from there asks again.
struct OnDownloadCacheCleared : DownloadEvent {
    explicit OnDownloadCacheCleared(std::string fileName) : FileName(std::move(fileName)) {}
    bool IsOf(const std::string& url) const;

    const std::string FileName;  ///< its hash
};

/// What a download gives: a handle to something that is shared, a text, or nothing when it was only to be stored.
struct DownloadContent {
    using Handle = LiveContent::Handle;

    Handle handle;
    std::optional<std::string> text;

    /// A handle of its own, if it is one to such a thing.
    template <class Pointer>
    Kestrow::SDK::SharedPointers::SharedPointerHandle<Pointer> As() const {
        return Kestrow::SDK::SharedPointers::SharedPointerHandle<Pointer>::MakeShareable(
            std::dynamic_pointer_cast<Pointer>(handle.Data()));
    }
    bool HasContent() const { return handle.IsValid() || text; }
};

/// The gate through which pictures, sounds, texts and bundles come from outside:
///
///   DownloadController::Instance()->DownloadImage("shop/coin.png", CacheType::ExpireTime, 3600,
///                                                 DownloadController::ImageCompletion::Of<&Row::OnPicture>(this));
///   void Row::OnPicture(bool isThere, const TextureHandle& texture);    // keep the handle for as long as it is shown
///
/// Each request takes the nearest valid copy: what somebody shows already, the memory, the disk, the server. Requests
/// for one address share one transfer; failed ones are repeated as the file type says. Every callback is called once,
/// on the main thread, perhaps before the call returns, and not at all when its owner has died.
///
/// A path such as "shop/coin.png" lies on the content server. Addresses are http or https; files are read only from
/// those that came with the game.
class DownloadController : public PersistentSingleton<DownloadController, ReuseSceneObject> {
public:
    using TextureHandle = Kestrow::SDK::Graphics::TextureHandle;
    using AudioClipHandle = Kestrow::SDK::Audio::AudioClipHandle;
    using AssetBundleHandle = Kestrow::SDK::Bundles::AssetBundleHandle;

    using ImageCompletion = engine::Delegate<void(bool success, const TextureHandle& texture)>;
    using AudioCompletion = engine::Delegate<void(bool success, const AudioClipHandle& clip)>;
    using TextCompletion = engine::Delegate<void(bool success, const std::string& text)>;
    using AssetBundleCompletion = engine::Delegate<void(const std::string& error, const AssetBundleHandle& bundle)>;
    using Completion = engine::Delegate<void(const std::string& error, const DownloadContent& content)>;
    using Progress = engine::Delegate<void(float)>;

    static constexpr std::int32_t CacheVersion = 4;
    static constexpr std::int64_t DEFAULT_MEM_CACHE_SIZE = 10 << 20;

    DownloadController();
    ~DownloadController() override;

    /// `fileType` adds a priority or how often it is tried. With `tryLocalizedUrl` a picture that the content server
    /// lacks is looked for among those of the player's language. True means that there is a texture.
    void DownloadImage(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                       ImageCompletion onCompleted, bool tryLocalizedUrl = false,
                       FileType fileType = FileType::texture);
    void DownloadAudio(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                       AudioCompletion onCompleted);
    void DownloadTextFile(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                          TextCompletion onCompleted);
    /// The error is empty for a success. The version tells copies of one address apart; 0 for none, which keeps none.
    void DownloadAssetBundle(const std::string& url, std::int32_t version, bool preload,
                             AssetBundleCompletion onCompleted, Progress onUpdate = {});

    /// Fetches pictures for later; ends when all have come or failed. To be run by a component of the caller.
    engine::Routine PreloadImages(
        std::vector<std::string> resources, engine::Delegate<void(int count)> onPreloadStarted,
        engine::Delegate<void(bool, const std::string&, const TextureHandle&)> onPreloadFinished, CacheType cacheType,
        engine::Value cacheValue = {});

    /// Any of these, by the address itself.
    void Download(const std::string& url, FileType fileType, CacheType cacheType, const engine::Value& cacheValue,
                  Completion onCompleted, Progress onUpdate = {});

    /// Forgets a picture everywhere and tells everybody with an OnDownloadCacheCleared.
    void ClearFromCache(const std::string& url);

    /// Nothing new is fetched between the two. They are counted.
    void Sleep();
    void Wakeup();
    bool IsAsleep() const { return sleepers_ > 0; }

    int ActiveRequests() const { return active_; }
    int PendingRequests() const;

    /// The scene that is on; files of others go.
    void Initialize(const std::string& currentScene);
    bool Initialized() const;
    /// Writes down what the disk holds, after so many seconds and when nothing is under way.
    void Flush(float seconds);
    void ResizeMemCache(std::int64_t bytes) { memory_.Resize(bytes); }

protected:
    void OnAwake() override;
    void OnLateUpdate() override;
    void OnTravelToSceneTransition(const std::string& currentScene, const std::string& newScene) override;
    void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene) override;

private:
    using Handle = DownloadContent::Handle;

    /// One call of Download.
    struct Asker {
        bool wantsContent = true;
        Completion onCompleted;
        Progress onUpdate;
    };
    using Askers = std::vector<Asker>;
    /// What is fetched for all who asked for an address.
    struct Request;
    using RequestRef = std::shared_ptr<Request>;
    struct Outcome {
        std::string error;
        std::int64_t code = 200;
        DownloadContent content{};
    };

    enum Priority { VeryHigh, High, Normal, Low, Priorities };
    static Priority PriorityOf(FileType type);

    bool AnswerFromMemory(const Request& request, const Asker& asker);
    bool AnswerFromDisk(const RequestRef& request, const Asker& asker);
    engine::Task<> LoadFromDisk(RequestRef request);

    void AddRequest(const RequestRef& request);
    void ProcessNextRequests();
    engine::Task<> Run(RequestRef request);
    engine::Task<Outcome> Transfer(RequestRef request);
    engine::Task<Outcome> TransferWithoutDisk(RequestRef request);
    engine::Task<Outcome> TransferBundle(RequestRef request);
    engine::Task<Outcome> Load(RequestRef request, std::string path);
    engine::Task<Outcome> Fetch(RequestRef request, std::string path);
    void Finish(const RequestRef& request, const Outcome& outcome);
    static bool CanRetry(const Request& request, std::int64_t code);
    static void Complete(const Askers& askers, const std::string& error, const DownloadContent& content);
    static void TellProgress(const Request& request, float progress);

    void Remember(const Request& request, const DownloadContent& content);
    void KeepInMemory(const Request& request, const DownloadContent& content);

    const engine::Table& UrlParameters();

    std::unique_ptr<DownloadCache> cache_;
    LiveContent memory_;
    std::deque<RequestRef> pending_[Priorities];
    std::unordered_map<std::string, RequestRef> requests_;  ///< by address, waiting or under way
    std::unordered_map<std::string, RequestRef> diskLoads_;
    engine::Table urlParameters_;
    int maxActiveDownloads_ = 5;
    int active_ = 0;    ///< transfers, and those that wait for their next try
    int inFlight_ = 0;  ///< calls that have had no answer
    int sleepers_ = 0;
};

}  // namespace KestrowLib
