#include "client/features/campaigns/engine/host.h"

namespace Kestrow::SDK::Campaign {
namespace {

/// Where nothing shows pages, campaigns that have some can't be shown.
class CampaignManagerEmptyWebView : public ICampaignManagerWebView {
public:
    engine::Task<> Open(CampaignPage) override { co_await Refuse(); }
    engine::Task<> ShowActionDecision(std::int32_t) override { co_await Refuse(); }
    engine::Task<> CleanUpAndClose() override { return engine::Task<>::Done(); }

private:
    static engine::Task<> Refuse() {
        engine::CompletionSource<> refusal;
        refusal.Fail(std::make_exception_ptr(engine::EngineException("Nothing shows the pages of campaigns here")));
        return refusal.Task();
    }
};

class CampaignManagerEmptyCommandProcessor : public ICampaignManagerCommandProcessor {
public:
    void Add(const std::string&, Command) override {}
    void AddNative(const std::string&, Question) override {}
    void ProcessCommand(const std::string&, const engine::Table&, const engine::Table&) override {}
    engine::Task<bool> ProcessNativeCommand(std::string) override { return engine::Task<bool>::Done(false); }
};

}  // namespace

void ICampaignManagerWebView::Describe(engine::ClassBuilder<ICampaignManagerWebView>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<CampaignManagerEmptyWebView>());
}
void ICampaignManagerCommandProcessor::Describe(engine::ClassBuilder<ICampaignManagerCommandProcessor>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<CampaignManagerEmptyCommandProcessor>());
}

}  // namespace Kestrow::SDK::Campaign
