#pragma once

#include <functional>

#include "engine/ports/video_ads.h"
#include "engine/render/text_renderer.h"

namespace engine {

class TapButton;

/// In place of a video: counts some seconds down over the whole screen, and can be skipped or made to fail. It has the
/// template "video_ad".
class VideoAdStandIn : public Component {
public:
    static void Describe(ClassBuilder<VideoAdStandIn>& type);

    void Begin(std::function<void(VideoAds::Result)> ended) { ended_ = std::move(ended); }

protected:
    void Created() override;
    void Frame() override;
    void EnabledChanged(bool enabled) override;
    void Destroyed() override { End(VideoAds::Result::Failed); }

private:
    void End(VideoAds::Result result);
    bool TakeBackKey();

    std::function<void(VideoAds::Result)> ended_;
    float seconds_ = 3;
    Ref<TextRenderer> count_;
    Ref<TapButton> skip_, fail_;
};

}  // namespace engine
