#include "client/features/online/rating/in_app_rating_provider.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/text/open_utils.h"
#include "client/servers/settings/runtime_settings.h"

namespace KestrowLib::Services::Rating {
namespace {

constexpr CommonLogCategories Log = CommonLogCategories::InAppRating;

}  // namespace

void ReviewStandIn::Describe(engine::ClassBuilder<ReviewStandIn>& type) { type.Inject(&ReviewStandIn::dialogs_); }

engine::Task<std::string> ReviewStandIn::RequestReviewFlow() {
    return engine::Task<std::string>::Done(std::string("ticket"));
}

engine::Task<> ReviewStandIn::LaunchReviewFlow(std::string) {
    engine::CompletionSource<> source;
    const ILocales& locales = ILocales::Current();
    dialogs_->Ask(locales.Get("Rating.Title"), locales.Get("Rating.Question"),
                  {locales.Get("Rating.Yes"), locales.Get("Rating.No")},
                  engine::Delegate<void(int)>::Free([source](int) mutable { source.Complete(); }));
    return source.Task();
}

void GooglePlayInAppRatingProvider::Describe(engine::ClassBuilder<GooglePlayInAppRatingProvider>& type) {
    type.Inject(&GooglePlayInAppRatingProvider::reviewManager_);
}

void GooglePlayInAppRatingProvider::OpenInAppRatingPopup() {
    if (isReviewing_) return KWLog::L(Log)("Review request in process. Ignoring.");
    Review();
}

engine::Task<> GooglePlayInAppRatingProvider::Review() {
    isReviewing_ = true;
    const char* step = "request";
    try {
        const std::string ticket = co_await reviewManager_->RequestReviewFlow();
        step = "launch";
        KWLog::L(Log)("Launching in-app review flow...");
        co_await reviewManager_->LaunchReviewFlow(ticket);
    } catch (const std::exception&) {
        KWLog::W(Log)("Review {0} failed. Opening Google Play.", step);
        Utils::OpenAppStore(ProjectSettingsRuntimeAsset::GetInstance().BundleIdentifier());
    }
    isReviewing_ = false;
}

}  // namespace KestrowLib::Services::Rating
