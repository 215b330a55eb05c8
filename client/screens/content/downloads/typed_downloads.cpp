// The downloads by kind: where a path of the content server leads, and what callers get.

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/base/util/text/string_utils.h"
#include "client/base/util/text/uri_utils.h"
#include "client/screens/content/downloads/download_cache.h"
#include "client/screens/content/downloads/download_controller.h"
#include "client/screens/content/texts/locale_codes.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::UriExtensions::UriUtils::GetCDNUrl;

bool IsAbsolute(const std::string& url) {
    return url.starts_with("http://") || url.starts_with("https://") || url.starts_with("www.") ||
           Extensions::MiscExt::IsFileURL(url);
}

/// A path on the content server: "a/b/c.png" has the folder "a/b/", the name "c" and the extension ".png".
struct ContentPath {
    std::string folder, name, extension;

    ContentPath(const std::string& path, const char* usualExtension) {
        std::string unixPath = path;
        std::ranges::replace(unixPath, '\\', '/');
        // The folder keeps its last slash, so folder, name and extension can simply be joined
        // again. Without a slash the folder is empty.
        const std::size_t slash = unixPath.rfind('/');
        folder = slash == unixPath.npos ? "" : unixPath.substr(0, slash + 1);
        const std::string file = unixPath.substr(folder.size());
        // The dot is looked for in the file name alone: "v1.2/coin" has none there and gets the
        // usual extension. Only the last dot counts, so "a.b.png" has the name "a.b".
        const std::size_t dot = file.rfind('.');
        name = file.substr(0, dot);
        extension = dot == file.npos ? usualExtension : file.substr(dot);
    }
};

std::string OnContentServer(const std::string& path) { return GetCDNUrl() + "/" + path; }

/// A picture's address, then those where it may lie in the player's language.
std::vector<std::string> PictureUrls(const std::string& path, bool tryLocalizedUrl) {
    // A full address is the only candidate, whatever `tryLocalizedUrl` says.
    if (IsAbsolute(path)) return {path};
    const ContentPath file(path, ".png");
    const std::string screen = ScreenUtils::CurrentScreenStaticResourcesPlatform();
    // A picture has a folder named after it: "shop/coin.png" becomes "shop/coin/", then the
    // screen's folder and "image.png". The extension of the path plays no part in this first
    // address.
    const std::string own = file.folder + (file.name.empty() ? "" : file.name + "/");
    std::vector<std::string> urls{OnContentServer(own + screen + "/image.png")};
    if (!tryLocalizedUrl) return urls;
    const std::string language =
        StringUtils::Capitalize(LocaleCodes::ValidateLocaleImage(ILocales::Current().LocaleCode()));
    // If the language came out as "En", these would be "coinEn.png" in the screen's folder under
    // "shop/", then "imageEn.png" in the one under "shop/coin/". The list thus has either one
    // address or three, which the error message in Continue relies on.
    for (const std::string& localized : {file.folder + screen + "/" + file.name + language + file.extension,
                                         own + screen + "/image" + language + ".png"})
        urls.push_back(Extensions::MiscExt::BuildURL(OnContentServer(localized)));
    return urls;
}

/// Asks for one address after the other until one has the picture.
struct PictureSearch {
    std::string path;
    std::vector<std::string> urls;
    // Index of the address to ask next; it is already past the one under way.
    std::size_t next = 0;
    FileType fileType;
    CacheType cacheType;
    engine::Value cacheValue;
    DownloadController::ImageCompletion onCompleted;
};

void Continue(DownloadController& controller, std::shared_ptr<PictureSearch> search) {
    // `next` moves on before the download starts, because the answer may come before Download
    // returns.
    const std::string& url = search->urls[search->next++];
    // The callback shares ownership of the search, which keeps the addresses and the caller's
    // callback alive between tries.
    const DownloadController::Completion onAnswer(
        controller, [&controller, search](const std::string& error, const DownloadContent& content) {
            // A failure with addresses left isn't told to the caller; the search goes on with the
            // next one.
            if (!error.empty() && search->next < search->urls.size()) return Continue(controller, search);
            const auto texture = content.As<Kestrow::SDK::Graphics::TextureSharedPointer>();
            // The handle decides, not the error: an answer without an error but also without a
            // texture gives false.
            search->onCompleted(texture.IsValid(), texture);
            // Reached with an error only after the last address. More than one means three, so the
            // indices up to 2 exist; a single address that fails isn't logged here.
            if (!error.empty() && search->urls.size() > 1)
                KWLog::E(CommonLogCategories::DownloadController)(
                    "Failed to download resource from '{0}' using '{1}', '{2}' or '{3}'", search->path, search->urls[0],
                    search->urls[1], search->urls[2]);
        });
    controller.Download(url, search->fileType, search->cacheType, search->cacheValue, onAnswer);
}

std::string FileUrl(const std::string& path, const char* usualExtension) {
    if (IsAbsolute(path)) return path;
    // Taking the path apart fills in a missing extension and turns backslashes round:
    // "music\theme" with ".mp3" becomes "music/theme.mp3".
    const ContentPath file(path, usualExtension);
    return OnContentServer(file.folder + file.name + file.extension);
}

void LogFailure(const std::string& path, const std::string& url, const std::string& error) {
    // Only paths that were turned into another address are logged, to show where they led; for a
    // full address both are the same.
    if (!error.empty() && path != url)
        KWLog::E(CommonLogCategories::DownloadController)(
            "Failed to download resource from '{0}' using '{1}' with error {2}", path, url, error);
}

}  // namespace

void DownloadController::DownloadImage(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                                       ImageCompletion onCompleted, bool tryLocalizedUrl, FileType fileType) {
    // The bits of `texture` are added to what the caller passes, so a bare PriorityLow becomes 2 |
    // 1152 = 1154, which is textureLow, and brings RetryAlways along.
    Continue(*this, std::make_shared<PictureSearch>(PictureSearch{url, PictureUrls(url, tryLocalizedUrl), 0,
                                                                  fileType | FileType::texture, cacheType, cacheValue,
                                                                  std::move(onCompleted)}));
}

void DownloadController::DownloadAudio(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                                       AudioCompletion onCompleted) {
    const std::string address = FileUrl(url, ".mp3");
    // Captures are copies, since the answer may come long after the caller's references are gone.
    const Completion onAnswer(*this, [=](const std::string& error, const DownloadContent& content) {
        LogFailure(url, address, error);
        const auto clip = content.As<Kestrow::SDK::Audio::AudioClipSharedPointer>();
        onCompleted(clip.IsValid(), clip);
    });
    Download(address, FileType::audioClip, cacheType, cacheValue, onAnswer);
}

void DownloadController::DownloadTextFile(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                                          TextCompletion onCompleted) {
    const std::string address = FileUrl(url, ".txt");
    const Completion onAnswer(*this, [=](const std::string& error, const DownloadContent& content) {
        LogFailure(url, address, error);
        // An empty text is still a success; only a missing one gives false, together with an empty
        // string.
        onCompleted(content.text.has_value(), content.text.value_or(""));
    });
    Download(address, FileType::textFile, cacheType, cacheValue, onAnswer);
}

void DownloadController::DownloadAssetBundle(const std::string& url, std::int32_t version, bool preload,
                                             AssetBundleCompletion onCompleted, Progress onUpdate) {
    const Completion onAnswer(*this, [=](const std::string& error, const DownloadContent& content) {
        const auto bundle = content.As<Kestrow::SDK::Bundles::AssetBundleSharedPointer>();
        // A preload makes no bundle, so an empty handle is expected there. Otherwise an answer
        // without error and without bundle is turned into an error, because callers take an empty
        // error for success.
        const bool isMissing = error.empty() && !preload && !bundle.IsValid();
        onCompleted(isMissing ? "Content not an AssetBundle!" : error, bundle);
        if (!error.empty())
            KWLog::E(CommonLogCategories::DownloadController)(
                "Failed to download AssetBundle from '{0}' with error: {1}", url, error);
    });
    // The address goes through unchanged, with no path on the content server built from it, and
    // the version travels as the cache value.
    Download(url, preload ? FileType::assetBundlePreload : FileType::assetBundle, CacheType::None, version, onAnswer,
             std::move(onUpdate));
}

engine::Routine DownloadController::PreloadImages(
    std::vector<std::string> resources, engine::Delegate<void(int)> onPreloadStarted,
    engine::Delegate<void(bool, const std::string&, const TextureHandle&)> onPreloadFinished, CacheType cacheType,
    engine::Value cacheValue) {
    // Shared with the callbacks, which may still come when the routine itself is gone.
    const auto pending = std::make_shared<int>(int(resources.size()));
    // Applies to all cache types, but is meant as seconds for ExpireTime: one hour.
    if (cacheValue.IsNothing()) cacheValue = 3600;
    for (const std::string& resource : resources) {
        const ImageCompletion onCompleted(*this, [=](bool success, const TextureHandle& texture) {
            // Failures count down as well, so one missing picture doesn't hold up the end.
            --*pending;
            onPreloadFinished(success, resource, texture);
        });
        // DownloadImage adds the texture bits, which makes this 16 | 1152 = 1168.
        DownloadImage(resource, cacheType, cacheValue, onCompleted, true, FileType::PreloadOnly);
    }
    // Called after all requests are made, so pictures that are answered at once report as finished
    // before this. The count is that of the whole list, not of what is left.
    onPreloadStarted(int(resources.size()));
    // An empty list is done at the first check, as 0 < 1.
    const std::function<bool()> isDone = [pending] { return *pending < 1; };
    co_await engine::Until(isDone);
}

}  // namespace KestrowLib
