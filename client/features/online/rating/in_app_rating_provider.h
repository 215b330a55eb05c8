#pragma once

#include <optional>
#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "engine/tasks/task.h"

namespace KestrowLib::Services::Rating {

/// The review service of the app store: a ticket, and then a dialog of the store. Both fail by an exception.
class IReviewManager : public IOC::IService {
public:
    virtual engine::Task<std::string> RequestReviewFlow() = 0;
    virtual engine::Task<> LaunchReviewFlow(std::string ticket) = 0;
};

/// Plays its part on a computer: asks whoever sits there.
class ReviewStandIn : public IReviewManager {
public:
    static void Describe(engine::ClassBuilder<ReviewStandIn>& type);
    engine::Task<std::string> RequestReviewFlow() override;
    engine::Task<> LaunchReviewFlow(std::string ticket) override;

private:
    IOC::ServiceBridge<INativeDialogs> dialogs_;
};

/// Asks the player what they think of the game.
class IInAppRatingProvider : public IOC::IService {
public:
    virtual void OpenInAppRatingPopup() = 0;
};

/// Within the game, or in the app store when that fails. One question at a time.
class GooglePlayInAppRatingProvider : public IInAppRatingProvider {
public:
    static void Describe(engine::ClassBuilder<GooglePlayInAppRatingProvider>& type);
    void OpenInAppRatingPopup() override;

private:
    engine::Task<> Review();

    IOC::ServiceBridge<IReviewManager> reviewManager_;
    bool isReviewing_ = false;
};

/// For platforms that have no such question.
class NullInAppRatingProvider : public IInAppRatingProvider {
public:
    void OpenInAppRatingPopup() override {}
};

/// This store has such a question, but isn't asked so far.
class AppStoreInAppRatingProvider : public NullInAppRatingProvider {};

}  // namespace KestrowLib::Services::Rating
