/*
 * Offers samples to try by hand: views, popups, a present, a mocked ranking, an object pool and a
 * sort benchmark. Rows that open something hide the menu first, while the pool and the benchmark
 * write their result into their own row. The view tests are coroutines of PopupsTest that go
 * through the view service; one waits for each step, the others start steps and carry on. The
 * benchmark works between Begin and End of its runner, and closing the panel ends it too.
 */
#include "client/features/admin/samples_menu.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/progress/ranking/ranking_manager.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::UIView::Tests {

using Diagnostics::CoreLogger;

void TestPopupView::Describe(engine::ClassBuilder<TestPopupView>& type) { type.Base<BaseUIView>(); }

engine::Task<> TestPopupView::Initialize(const Views::ViewParameters& parameters) {
    // The first action is called at once and not kept; the second is stored for OnDie.
    // TestOpenPopup supplies both.
    parameters.Get<Action>("OnLoadEvent")();
    onUnload_ = parameters.Get<Action>("OnUnloadEvent");
    return BaseUIView::Initialize(parameters);
}

void TestPopupView::OnDie() {
    onUnload_();
    BaseUIView::OnDie();
}

// A type of its own, so that two different views can be open together. It takes no parameters.
void TestPopupViewAlt::Describe(engine::ClassBuilder<TestPopupViewAlt>& type) { type.Base<BaseUIView>(); }

namespace {

Views::IUIViewService& AllViews() {
    return KestrowLib::IOC::ActiveContainer::Resolve<Views::IUIViewService>().Service();
}

}  // namespace

engine::Task<> PopupsTest::TestOpenPopup() {
    // The action keeps just the pointer to the text. That holds because the callers pass string
    // literals, which live as long as the program, while the popup may close long after this
    // coroutine has ended.
    const auto log = [](const char* line) {
        return TestPopupView::Action::Free([line] { CoreLogger::UI().Info()("{0}", line); });
    };
    const auto request = AllViews().CreateViewRequest<TestPopupView>();
    request->AddViewParameter("OnLoadEvent", log("Opening popup"))
        .AddViewParameter("OnUnloadEvent", log("Closing popup"));
    co_await request->Execute(AllViews());
}
engine::Task<> PopupsTest::TestOpenPopupAlt() {
    const auto request = AllViews().CreateViewRequest<TestPopupViewAlt>();
    co_await request->Execute(AllViews());
}
engine::Task<> PopupsTest::TestClosePopup() { co_await AllViews().CloseView<TestPopupView>(); }

// Each step waits for the one before, so "Popup open" is logged after the request has been carried
// out, and the two seconds start there.
engine::Task<> PopupsTest::TEST_OPEN_CLOSE_AWAIT() {
    CoreLogger::UI().Info()("Popup not open");
    co_await TestOpenPopup();
    CoreLogger::UI().Info()("Popup open");
    co_await engine::Delay(2);
    co_await TestClosePopup();
    CoreLogger::UI().Info()("Popup closed");
}

// Nothing waits for the opening, so the two seconds count from the call. If loading takes longer
// than that, the closing is asked for while the view is still on its way.
engine::Task<> PopupsTest::TEST_OPEN_WAIT_CLOSE() {
    TestOpenPopup();
    co_await engine::Delay(2);
    TestClosePopup();
}

// The first view isn't closed here before the second request for the same type, which shows how
// the service deals with a duplicate.
engine::Task<> PopupsTest::TEST_OPEN_TWICE() {
    TestOpenPopup();
    co_await engine::Delay(5);
    TestOpenPopup();
}

engine::Task<> PopupsTest::TEST_OPEN_TWO_POPUPS() {
    TestOpenPopup();
    co_await engine::Delay(5);
    TestOpenPopupAlt();
}

}  // namespace Kestrow::SDK::Services::UIView::Tests

namespace KestrowLib::Test {

using Kestrow::SDK::Diagnostics::CoreLogger;

void PooledTestElement::Describe(engine::ClassBuilder<PooledTestElement>& type) { type.Base<Component>(); }
void PooledTestElement::OnRequested() { CoreLogger::Core().Info()("OnRequested!!!"); }
void PooledTestElement::OnReturned() { CoreLogger::Core().Info()("OnReturned!!!"); }

}  // namespace KestrowLib::Test

namespace KestrowLib {

void SortBenchmark::Describe(engine::ClassBuilder<SortBenchmark>& type) { type.Base<Benchmark>(); }
// Sorts in place, so a run leaves its numbers in order. Refilling them belongs in PreSample,
// outside the measured time.
void SortBenchmark::RunBenchmark() { std::ranges::sort(sorted_); }

void AdminSamplesMenu::Describe(engine::ClassBuilder<AdminSamplesMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminSamplesMenu::OnOpen() {
    rows_.Title("Views");
    AddTest("Open, wait for it, close", &PopupsTest::TEST_OPEN_CLOSE_AWAIT);
    AddTest("Open, close two seconds later", &PopupsTest::TEST_OPEN_WAIT_CLOSE);
    AddTest("Open the same one twice", &PopupsTest::TEST_OPEN_TWICE);
    AddTest("Open two", &PopupsTest::TEST_OPEN_TWO_POPUPS);
    rows_.Title("Widgets of other games");
    AddPopup("Letters, numbers and a wheel", "PopupMinigameSamples");
    AddPopup("A supplier's game", "PopupSupplierSample");
    rows_.Add("A present in its box").WithButton("Try", {*this, [this] {
                                                             HideWindow();
                                                             ShowOlderGift();
                                                         }});
    rows_.Title("Players who don't exist");
    rows_.Add("The ranking of the week").WithButton("Try", {*this, [this] {
                                                                HideWindow();
                                                                RankingManager::Current().OpenMockedRank();
                                                            }});
    rows_.Title("Pictures");
    AddPopup("Any of the content server", "TestRemoteSpriteRenderer");
    rows_.Title("Objects that are used again");
    pooled_ =
        &rows_.Add("Take one out of its pool, and give it back").WithButton("Try", {*this, [this] { UseAgain(); }});
    rows_.Title("This device");
    // The runner and the benchmark share the panel's object because Begin searches from the
    // runner's object downwards. It does so when Measure calls it, so the order of these two lines
    // doesn't matter.
    runner_ = &Object().Add<Kestrow::SDK::Profiling::BenchmarkRunner>();
    Object().Add<SortBenchmark>();
    result_ = &rows_.Add("Sort 1000 numbers").WithButton("Measure", {*this, [this] { Measure(); }});
}

// The button keeps the pointer to the popup's name and uses it when touched, so it has to be a
// literal or something else that lasts as long.
void AdminSamplesMenu::AddPopup(const char* name, const char* popup) {
    rows_.Add(name).WithButton("Try", {*this, [this, popup] {
                                           HideWindow();
                                           IPopups::Current().Open({.popup = popup, .unique = true});
                                       }});
}

/// It gives the player nothing.
void AdminSamplesMenu::ShowOlderGift() {
    const engine::Table coins{{"description", "lobby.coins"}, {"type", "INTEGER"}, {"value", 500}};
    const GiftPtr gift = GiftModel::CreateOrNull(coins);
    engine::Application::Current().Get<LegacySpriteShowGiftService>().ShowGift(gift, std::string(), {});
}

// The test runs on an object of the application, not of the panel that is being hidden. Its task
// isn't awaited, so the touch returns while the test goes on.
void AdminSamplesMenu::AddTest(const char* name, engine::Task<> (PopupsTest::*test)()) {
    rows_.Add(name).WithButton("Try", {*this, [this, test] {
                                           HideWindow();
                                           (engine::Application::Current().Get<PopupsTest>().*test)();
                                       }});
}

void AdminSamplesMenu::UseAgain() {
    engine::SceneObject& original = engine::SceneObject::Create("PooledTestElement", Object());
    original.Add<Test::PooledTestElement>();
    SceneObjectPool& pools = *SceneObjectPool::Instance();
    // With a fixed size of one, the second request can be met by nothing but the object that was
    // just returned, which is what the test wants to see.
    const auto pool = pools.InitPool(&original, {1, 1, PoolBehaviorType::FixedSize});
    engine::SceneObject* const first = pool->Request(&Object());
    const bool isBack = pool->Return(first);
    // Compares addresses: an equal copy wouldn't count as the same object.
    const bool isSame = pool->Request(&Object()) == first;
    pool->Return(first);
    // The pool goes before the original it was set up with.
    pools.RemovePool(pool);
    original.Destroy();
    pooled_->SetLabel(isBack && isSame ? "The same one came twice" : "The pool doesn't work");
}

engine::Task<> AdminSamplesMenu::Measure() {
    constexpr float Seconds = 1;
    // Off until the end, so that a second touch during the wait can't start another measurement.
    result_->EnableButton(false);
    runner_->Begin();
    // The runner does the work in its own frames meanwhile, 100 sorts in each by default.
    co_await engine::Delay(Seconds);
    // Has to come before End, which empties the list. The time is the average of the last frame's
    // runs, not of the whole second, and the fraction is cut off: 0.0000257 seconds show as 25 µs.
    for (const auto& benchmark : runner_->Benchmarks())
        result_->SetLabel("Sort 1000 numbers: " + std::to_string(int(benchmark->SecondsPerRun() * 1e6)) + " µs");
    runner_->End();
    result_->EnableButton(true);
}

// Stops the sorting if the panel closes during the measured second. Otherwise the list is already
// empty and this changes nothing.
void AdminSamplesMenu::OnClose() { runner_->End(); }

}  // namespace KestrowLib
