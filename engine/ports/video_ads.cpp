#include "engine/ports/video_ads.h"

#include "engine/app/application.h"
#include "engine/ui/video_ad_stand_in.h"

namespace engine {
namespace {

constexpr const char* Template = "templates/video_ad";

class StandIn : public VideoAds {
public:
    void Start(const std::string&, bool) override { isStarted_ = true; }
    State StateOf(const std::string&) const override {
        return !isStarted_ ? State::NotAvailable : video_ ? State::Waiting : State::Ready;
    }
    void Show(const std::string& placement, Delegate<void()> began, Delegate<void(Result)> ended) override {
        auto& app = Application::Current();
        const auto original =
            StateOf(placement) == State::Ready ? app.Assets().Load<const SceneObject>(Template) : nullptr;
        // Covers both a state other than ready and a template that didn't load; began is not
        // called then.
        if (!original) return ended(Result::Failed);
        video_ = &app.Scenes().Clone(*original);
        video_->MakePersistent();
        video_->Get<VideoAdStandIn>()->Begin([this, ended](Result result) {
            // Cleared before the caller hears of the end, so that ended may start the next video
            // at once.
            video_ = nullptr;
            ended(result);
        });
        began();
    }
    std::string Version() const override { return "1.0"; }

private:
    bool isStarted_ = false;
    Ref<SceneObject> video_;
};

std::shared_ptr<VideoAds>& Replaced() {
    static std::shared_ptr<VideoAds> ads;
    return ads;
}

}  // namespace

VideoAds& VideoAds::Current() { return Replaced() ? *Replaced() : Application::Current().Get<StandIn>(); }
void VideoAds::SetCurrent(std::shared_ptr<VideoAds> ads) { Replaced() = std::move(ads); }

}  // namespace engine
