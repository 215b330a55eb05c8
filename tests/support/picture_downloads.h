#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/screens/content/downloads/i_downloader_service.h"
#include "engine/gfx/image.h"
#include "engine/gfx/texture.h"

namespace test_support {

/// Answers when the test says so.
class PictureDownloads : public Kestrow::SDK::Services::Http::IDownloaderService {
public:
    void DownloadImage(const std::string& url, CacheType, const engine::Value&, ImageCompletion onCompleted, bool,
                       FileType) override {
        asked.push_back({url, std::move(onCompleted)});
    }
    /// A picture of that size, or a failure.
    std::weak_ptr<engine::Texture> Answer(std::size_t request, int width = 30, int height = 20) {
        using namespace Kestrow::SDK::Graphics;
        if (width == 0) return asked.at(request).second(false, {}), std::weak_ptr<engine::Texture>();
        const auto texture = std::make_shared<engine::Texture>("picture", engine::Image(width, height));
        asked.at(request).second(true,
                                 TextureHandle::MakeShareable(std::make_shared<TextureSharedPointer>(texture, "")));
        return texture;
    }
    std::vector<std::pair<std::string, ImageCompletion>> asked;
};

}  // namespace test_support
