#include "engine/ui/video_ad_stand_in.h"

#include <cmath>
#include <utility>

#include "engine/app/application.h"
#include "engine/input/button.h"
#include "engine/input/input.h"

namespace engine {

void VideoAdStandIn::Describe(ClassBuilder<VideoAdStandIn>& type) {
    type.Base<Component>()
        .Field("seconds", &VideoAdStandIn::seconds_)
        .Field("count", &VideoAdStandIn::count_)
        .Field("skip", &VideoAdStandIn::skip_)
        .Field("fail", &VideoAdStandIn::fail_);
}

void VideoAdStandIn::Created() {
    skip_->OnTap({*this, [this] { End(VideoAds::Result::Skipped); }});
    fail_->OnTap({*this, [this] { End(VideoAds::Result::Failed); }});
}

void VideoAdStandIn::EnabledChanged(bool enabled) {
    auto& input = Application::Current().Get<Input>();
    const auto taker = Delegate<bool()>::Of<&VideoAdStandIn::TakeBackKey>(this);
    enabled ? input.OnBack(taker) : input.RemoveOnBack(taker);
}

bool VideoAdStandIn::TakeBackKey() {
    End(VideoAds::Result::Skipped);
    return true;
}

void VideoAdStandIn::Frame() {
    seconds_ -= Application::Current().Clock().UnscaledDelta();
    if (seconds_ <= 0) return End(VideoAds::Result::Finished);
    if (const auto text = std::to_string(int(std::ceil(seconds_))); text != count_->Text()) count_->SetText(text);
}

void VideoAdStandIn::End(VideoAds::Result result) {
    const auto ended = std::exchange(ended_, nullptr);
    if (!ended) return;
    Object().Destroy();
    ended(result);
}

}  // namespace engine
