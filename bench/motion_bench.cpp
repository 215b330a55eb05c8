// What motions cost in a frame: 100 tweens in sequences that never end, and 200 running node actions.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/node/node.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/scene/scene_object.h"
#include "tests/support/allocations.h"

namespace {

using engine::SceneObject;
using namespace KestrowLib;

// The application has to exist before start() fills it with objects. Ten frames pass before the
// counting, about 0.17 of a second, so the start of the motions isn't measured.
void Measure(benchmark::State& state, void (*start)()) {
    engine::Application game({.data = std::filesystem::temp_directory_path()});
    start();
    // The point after 60 matters: 1 / 60 in whole numbers would be 0, and no time would pass.
    for (int i = 0; i < 10; ++i) game.Step(1 / 60.);
    const std::uint64_t before = test_support::AllocationCount();
    for (auto _ : state) game.Step(1 / 60.);
    state.counters["allocations"] =
        benchmark::Counter(double(test_support::AllocationCount() - before), benchmark::Counter::kAvgIterations);
}

// 25 cards with four tweens each make the 100. The turn is joined to the first move, and the other
// three follow one another, so a sequence takes 3 × 0.5 = 1.5 seconds one way before it runs back.
void Start100Tweens() {
    for (int i = 0; i < 25; ++i) {
        engine::Transform& place = SceneObject::Create("card").Transform();
        engine::TweenSequence()
            .Append(engine::MoveTo(place, {100, 0}, 0.5f).SetEase(engine::Ease::OutBack))
            .Join(engine::RotateBy(place, 90, 0.5f))
            .Append(engine::ScaleTo(place, {2, 2, 1}, 0.5f))
            .Append(engine::MoveTo(place, {0, 0}, 0.5f))
            .Start()
            .SetLoops(-1, engine::LoopKind::Yoyo);
    }
}

void Start200NodeActions() {
    for (int i = 0; i < 200; ++i) {
        auto& node = SceneObject::Create("node").Add<Node>();
        // Odd numbers move and even ones scale, which makes 100 actions of each kind. Both last
        // half a second and are set to repeat, so none drops out during the measurement.
        const auto there = i % 2 ? NodeActionMoveTo::Create(0.5f, {100, 0}) : NodeActionScaleTo::Create(0.5f, 2);
        node.RunAction(there->SetPingPong(true)->Repeat(true));
    }
}

BENCHMARK_CAPTURE(Measure, tweens_100, Start100Tweens);
BENCHMARK_CAPTURE(Measure, node_actions_200, Start200NodeActions);

}  // namespace
