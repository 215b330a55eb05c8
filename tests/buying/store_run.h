#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/views/generic_popup.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/buying/store.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/game_screen.h"
#include "tests/support/services.h"
#include "tests/support/test_application.h"

namespace test_support {

/// The servers, and a device on which the game can be started again and again.
struct StoreWorld {
    StoreWorld() {
        std::filesystem::create_directories(device);
        std::filesystem::copy("sandbox/data/packs.json", folder / "packs.json");
    }
    /// From now on it is sold under this id.
    void ChangeSku(const std::string& from, const std::string& to) {
        std::string packs = ReadFile(folder / "packs.json");
        packs.replace(packs.find(from), from.size(), to);
        WriteFile(folder / "packs.json", packs);
    }
    sandbox::Account& Player(const std::string& name) {
        return backend.Players().AccountOf(backend.Players().Find(name));
    }

    TemporaryFolder folder;
    std::string device = folder / "device";
    sandbox::GameServer server{{.listens = false}};
    sandbox::Backend backend{server, {.data = folder.Path().string()}};
};

/// Reads every popup at once.
class QuickReader : public Kestrow::SDK::Views::IUIViewService {
public:
    engine::Task<> OpenView(Kestrow::SDK::Views::ViewRequestPtr request) override {
        using Kestrow::SDK::Views::GenericPopup;
        const auto& popup =
            *request->GetViewParameters().Find<GenericPopup::GenericPopupParams>(GenericPopup::PARAMS_KEY);
        messages.push_back(popup.Message);
        errors += popup.FeedbackType == GenericPopup::FeedbackType::Error;
        return engine::Task<>::Done();
    }
    engine::Task<> CloseView(const engine::Type&, const engine::Type*) override { return engine::Task<>::Done(); }
    engine::Task<> CloseView(const Kestrow::SDK::Views::IUIView&) override { return engine::Task<>::Done(); }
    bool IsViewOpen(const engine::Type&, const engine::Type&) const override { return false; }
    int CountActive(const engine::Type&) const override { return 0; }
    void BlockViews(std::optional<std::vector<std::string>>) override {}
    void OnTravelStart() override {}
    void UnblockViews() override {}

    std::vector<std::string> messages;
    int errors = 0;  ///< those that say that it didn't work
};

/// What the person says to the app store, one after another; pays when nothing is left.
struct Payer : KestrowLib::INativeDialogs {
    enum Answer { Pay, Cancel, Later };
    void Ask(const std::string&, const std::string&, const std::vector<std::string>&,
             engine::Delegate<void(int)> onAnswer) override {
        const Answer answer = answers.empty() ? Pay : answers.front();
        if (!answers.empty()) answers.erase(answers.begin());
        onAnswer(answer);
    }
    std::vector<Answer> answers;
};

struct OpenLobby : OpenScene {
    static void Describe(engine::ClassBuilder<OpenLobby>& type) { type.Base<OpenScene>(); }
    Kestrow::SDK::Scenes::SceneType GetSceneType() const override { return Kestrow::SDK::Scenes::SceneType::Lobby; }
};

/// One run of the game's store without a screen.
class StoreRun : public KestrowLib::IGameClient {
public:
    using Result = KestrowLib::Services::InApps::PurchaseResult;

    static constexpr const char* Coins = "rudivirod.coins.1";
    static constexpr const char* Credits = "rudivirod.credits.1";
    static constexpr std::int64_t CoinsAmount = 2'000;
    static constexpr std::int32_t CreditsAmount = 20;

    StoreRun(StoreWorld& world, std::int64_t account, const std::function<void()>& injectMore = {})
        : account(account), world_(world) {
        namespace fs = std::filesystem;
        using namespace KestrowLib;
        fs::copy(world.device, app.folder / "data", fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        const fs::path packaged = fs::absolute(engine::DefaultAssetsFolder());
        fs::create_directories(app.folder / "assets");
        for (const char* part : {"settings", "texts"})
            fs::create_symlink(packaged / part, fs::path(app.folder / "assets") / part);
        IGameClient::SetCurrent(this);
        StartServices(
            {&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Connection, &Subsystems::Buying});
        IOC::ActiveContainer::Inject<Kestrow::SDK::Views::IUIViewService>(popups);
        IOC::ActiveContainer::Inject<INativeDialogs>(payer);
        if (injectMore) injectMore();
        ProjectSettings::MakeCurrent();
        Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", world.backend.Url(""));
        NodePopups::StartDiscardingPopups();
        engine::SceneObject::Create("Scene").Add<OpenLobby>();
        Shop().Init({});
    }
    ~StoreRun() override {
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    static KestrowLib::Services::InApps::IInAppsService& Shop() {
        return Get<KestrowLib::Services::InApps::IInAppsService>();
    }

    /// Nothing that is written from here on reaches the device.
    void Kill() {
        std::filesystem::remove_all(world_.device);
        std::filesystem::copy(app.folder / "data", world_.device, std::filesystem::copy_options::recursive);
    }

    void Step(int frames = 1, double seconds = 0.02) {
        for (int i = 0; i < frames; ++i) {
            engine::Web::Current().WaitForActivity(std::chrono::milliseconds(1));
            if (serves) world_.server.Update();
            if (serves) world_.backend.Update();
            app.Step(1, seconds);
        }
    }
    bool Until(const std::function<bool()>& condition, int frames = 500, double seconds = 0.02) {
        for (int frame = 0; frame < frames && !condition(); ++frame) Step(1, seconds);
        return condition();
    }
    bool StartsStore() {
        return Until([] { return Shop().IsReady(); });
    }

    /// As a page of the shop lists it.
    static KestrowLib::Model::Store::CurrencyPack Pack(const std::string& sku, const std::string& price) {
        return KestrowLib::Model::Store::CurrencyPack::CreateOrEmpty(engine::GameServerObject{
            {"paymentUid", sku}, {"formatPrice", price}, {"amount", 5}, {"currencyType", std::uint8_t(0)}});
    }
    void Register(const std::string& sku) {
        const auto registered = Shop().RegisterProducts(std::vector{Pack(sku, "1")}, true);
        Until([&] { return registered.IsDone(); });
    }
    void Buy(const std::string& sku = Coins) {
        using namespace KestrowLib::Services::InApps;
        const ProductPtr product = Shop().TryRequestProduct(sku, "PLAYSTORE");
        ASSERT_TRUE(product) << sku;
        const auto onComplete = [this](Result result, ReceiptPtr) { results.push_back(result); };
        Shop().Purchase(product, PaymentZone::COINS_STORE, {*this, onComplete});
    }
    /// Until so many purchases have ended, and a moment longer.
    bool Ends(std::size_t purchases = 1) {
        const bool hasEnded = Until([&] { return results.size() >= purchases; });
        Step(10);
        return hasEnded && results.size() == purchases;
    }

    bool IsTheoreticallyConnected() const override { return isConnected; }
    std::int64_t GetPlayerKestrowId() const override { return account; }

    std::int64_t account;
    bool isConnected = true;
    bool serves = true;  ///< false where another process does
    std::vector<Result> results;
    std::shared_ptr<QuickReader> popups = std::make_shared<QuickReader>();
    std::shared_ptr<Payer> payer = std::make_shared<Payer>();
    TestApplication app;

private:
    StoreWorld& world_;
};

}  // namespace test_support
