/*
 * Lets code ask for pictures through an interface instead of the singleton. The proxy holds no
 * state: it looks up the DownloadController at the time of the call and hands the request on,
 * callback included.
 */
#pragma once

#include "client/base/core/ioc/service.h"
#include "client/screens/content/downloads/download_controller.h"

namespace Kestrow::SDK::Services::Http {

/// Pictures from outside, for what takes its services from the container. See DownloadController.
class IDownloaderService : public KestrowLib::IOC::IService {
public:
    using ImageCompletion = KestrowLib::DownloadController::ImageCompletion;
    using CacheType = KestrowLib::CacheType;
    using FileType = KestrowLib::FileType;

    // Default arguments go by the static type: the proxy's override has none, so a call through
    // the proxy type itself must pass all six.
    virtual void DownloadImage(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                               ImageCompletion onCompleted, bool tryLocalizedUrl = false,
                               FileType fileType = FileType::texture) = 0;
};

class DownloadControllerProxy : public IDownloaderService {
public:
    void DownloadImage(const std::string& url, CacheType cacheType, const engine::Value& cacheValue,
                       ImageCompletion onCompleted, bool tryLocalizedUrl, FileType fileType) override {
        // Without a controller the callback is called at once with false and an empty handle, so
        // the caller still gets its answer.
        if (auto* controller = KestrowLib::DownloadController::Instance())
            controller->DownloadImage(url, cacheType, cacheValue, std::move(onCompleted), tryLocalizedUrl, fileType);
        else
            onCompleted(false, {});
    }
};

}  // namespace Kestrow::SDK::Services::Http
