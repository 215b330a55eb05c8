#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/admin/admin_menu.h"
#include "client/features/admin/profiling.h"
#include "client/screens/content/templates/scene_object_pool.h"
#include "client/screens/views/base_ui_view.h"
#include "client/screens/views/ui_view_service.h"

// What shared parts of the program do, tried by hand.

namespace Kestrow::SDK::Services::UIView::Tests {

/// Views with nothing in them. The first one calls its parameters "OnLoadEvent" and "OnUnloadEvent" as it comes and
/// goes.
class TestPopupView : public Views::BaseUIView {
public:
    using Action = engine::Delegate<void()>;

    static void Describe(engine::ClassBuilder<TestPopupView>& type);
    engine::Task<> Initialize(const Views::ViewParameters& parameters) override;

protected:
    void OnDie() override;

private:
    Action onUnload_;
};
class TestPopupViewAlt : public Views::BaseUIView {
public:
    static void Describe(engine::ClassBuilder<TestPopupViewAlt>& type);
};

/// Opens and closes them in all the ways that screens get in each other's way. There is one for the application: a test
/// goes on when the tools are closed.
class PopupsTest : public virtual engine::Tracked {
public:
    engine::Task<> TEST_OPEN_CLOSE_AWAIT();
    engine::Task<> TEST_OPEN_WAIT_CLOSE();
    engine::Task<> TEST_OPEN_TWICE();
    engine::Task<> TEST_OPEN_TWO_POPUPS();

private:
    engine::Task<> TestOpenPopup();
    engine::Task<> TestOpenPopupAlt();
    engine::Task<> TestClosePopup();
};

}  // namespace Kestrow::SDK::Services::UIView::Tests

namespace KestrowLib::Test {

/// Tells the log when a pool hands it out, and when it comes back.
class PooledTestElement : public engine::Component, public IPooledSceneObject {
public:
    static void Describe(engine::ClassBuilder<PooledTestElement>& type);
    void OnRequested() override;
    void OnReturned() override;
};

}  // namespace KestrowLib::Test

namespace KestrowLib {

/// Sorts numbers, as something to measure a device by.
class SortBenchmark : public Kestrow::SDK::Profiling::Benchmark {
public:
    static void Describe(engine::ClassBuilder<SortBenchmark>& type);
    void Init() override { GenerateRandomNumbers(numbers_, 1); }

protected:
    void PreSample() override { sorted_ = numbers_; }
    void RunBenchmark() override;

private:
    std::vector<float> numbers_, sorted_;
};

/// "Samples": views in each other's way, a measured device, and the widgets that no screen of this game has.
class AdminSamplesMenu : public AdminMenuCategory<AdminSamplesMenu> {
public:
    static void Describe(engine::ClassBuilder<AdminSamplesMenu>& type);
    void OnOpen() override;
    void OnClose() override;

private:
    using PopupsTest = Kestrow::SDK::Services::UIView::Tests::PopupsTest;
    void AddTest(const char* name, engine::Task<> (PopupsTest::*test)());
    void AddPopup(const char* name, const char* popup);
    void ShowOlderGift();
    engine::Task<> Measure();
    void UseAgain();

    engine::Ref<Kestrow::SDK::Profiling::BenchmarkRunner> runner_;
    engine::Ref<AdminRow> result_, pooled_;
};

}  // namespace KestrowLib
