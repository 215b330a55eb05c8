#pragma once

#include <filesystem>

#include "client/base/core/neighbours/i_store.h"
#include "client/features/campaigns/engine/campaign_manager.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "engine/files/program_folders.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace test_support {

using Kestrow::SDK::Campaign::CampaignManager;
using Kestrow::SDK::Campaign::KnockData;
using Kestrow::SDK::Campaign::Actors::ActionDecisionType;

/// The backend of the campaigns, as the test says.
struct CampaignBackend : KestrowLib::IRestClientService {
    using Table = engine::Table;
    using Service = KestrowLib::BackendWebService;
    using Completed = KestrowLib::OnRESTRequestCompleted;
    using WebResponse = KestrowLib::WebResponse;

    /// The JSON for a decision point. Without an answer there is silence.
    std::function<std::optional<std::string>(const std::string& decisionPoint, const Completed& completed)> campaign;
    std::vector<std::string> posts;  ///< "action/5 0"

    static void Answer(const Completed& completed, const std::string& json) {
        completed(
            {nullptr, json.empty() ? WebResponse::CreateError(500, "Refused") : WebResponse::CreateSuccess(200, json)});
    }
    void Get(const std::string&, const Table& query, const Table&, Service, Completed completed) override {
        if (const auto json = campaign(*query["decisionPoint"].If<std::string>(), completed)) Answer(completed, *json);
    }
    void Post(const std::string& path, const Table& query, std::optional<std::string>, const Table&, Service,
              Completed completed) override {
        const auto* decision = query["decision"].If<std::string>();
        const std::size_t step = path.rfind('/', path.rfind('/') - 1) + 1;
        posts.push_back(path.substr(step) + (decision ? " " + *decision : ""));
        Answer(completed, "{}");
    }
    void Form(const std::string&, const Table&, const Table&, Service, Completed) override {}
    void Put(const std::string&, const Table&, const Table&, Service, Completed) override {}
    void Delete(const std::string&, const Table&, const Table&, Service, Completed) override {}
};

/// A page that does what the test says.
struct CampaignPages : Kestrow::SDK::Campaign::ICampaignManagerWebView {
    engine::Task<> Open(Kestrow::SDK::Campaign::CampaignPage page) override {
        EXPECT_FALSE(isOpen) << "two pages at a time";
        isOpen = true;
        steps = page.decisions;
        return open ? open() : engine::Task<>::Done();
    }
    engine::Task<> ShowActionDecision(std::int32_t id) override {
        shown.push_back(id);
        return show ? show(id) : engine::Task<>::Done();
    }
    engine::Task<> CleanUpAndClose() override {
        isOpen = false;
        return engine::Task<>::Done();
    }

    std::function<engine::Task<>()> open;
    std::function<engine::Task<>(std::int32_t id)> show;
    bool isOpen = false;
    std::string steps;
    std::vector<std::int32_t> shown;
};

struct CampaignCommands : Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor {
    void Add(const std::string&, Command) override {}
    void AddNative(const std::string&, Question) override {}
    void ProcessCommand(const std::string& name, const engine::Table&, const engine::Table&) override {
        ran.push_back(name);
        if (run) run(name);
    }
    engine::Task<bool> ProcessNativeCommand(std::string name) override {
        return engine::Task<bool>::Done(name == "accepted");
    }

    std::function<void(const std::string& name)> run;
    std::vector<std::string> ran;
};

/// Campaigns without a game around them.
class PretendWorld : public KestrowLib::IStore {
public:
    PretendWorld() {
        using KestrowLib::IOC::ActiveContainer;
        std::filesystem::create_directories(app.folder / "assets");
        std::filesystem::create_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()) / "settings",
                                        app.folder / "assets/settings");
        SetCurrent(this);
        StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net});
        KestrowLib::ProjectSettings::MakeCurrent();
        KestrowLib::Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", "https://game.test");
        ActiveContainer::Inject<KestrowLib::IRestClientService>(backend);
        ActiveContainer::Inject<Kestrow::SDK::Campaign::ICampaignManagerWebView>(pages);
        ActiveContainer::Inject<Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor>(commands);
        manager.emplace();
        manager->Initialize("secret");
    }
    ~PretendWorld() override {
        manager.reset();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    void OpenWithCurrency(KestrowLib::CurrencyType) override { ++visitsToTheStore; }

    /// What becomes of it is told in `answers`.
    void Knock(const std::string& name, const engine::Table& data = {}) {
        const auto onCompleted = [this, name](bool isProcessed) {
            answers.push_back(name + (isProcessed ? " yes" : " no"));
        };
        manager->KnockDecisionPoint(
            std::make_shared<KnockData>(name, data, engine::Delegate<void(bool)>::Free(onCompleted)));
    }
    std::vector<std::string> Take(std::vector<std::string>& texts) { return std::exchange(texts, {}); }

    TestApplication app;
    std::shared_ptr<CampaignBackend> backend = std::make_shared<CampaignBackend>();
    std::shared_ptr<CampaignPages> pages = std::make_shared<CampaignPages>();
    std::shared_ptr<CampaignCommands> commands = std::make_shared<CampaignCommands>();
    std::optional<CampaignManager> manager;
    std::vector<std::string> answers;
    int visitsToTheStore = 0;
};

}  // namespace test_support
