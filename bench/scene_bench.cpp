// What a busy scene costs in each pass of a frame: 2,000 sprites, of which 500 components move four each, and 200
// labels.

#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>
#include <functional>

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/render/camera.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/scene_object.h"
#include "tests/support/allocations.h"

namespace {

using engine::SceneObject;

// Swings its object sideways, up to 20 units to either side of where it was created. The time
// grows by a fixed sixtieth per call and isn't read from the game's clock, so the object moves
// even when the frame pass is run alone, without a step of the application.
class Swinging : public engine::Component {
private:
    void Created() override { place_ = Transform().LocalPosition(); }
    void Frame() override {
        time_ += 1 / 60.f;
        Transform().SetLocalPosition({place_.x + 20 * std::sin(time_), place_.y, 0});
    }

    engine::Vec3 place_;
    float time_ = 0;
};

class BusyScene {
public:
    BusyScene() {
        // The screen takes its measures from the device, which is headless and has no window to
        // give them.
        game.Get<engine::Screen>().Set(device_.Width(), device_.Height(), device_.Density());
        auto& camera = SceneObject::Create("camera").Add<engine::Camera>();
        camera.SetHalfHeight(640);
        const auto sprites = atlas_.Sprites();
        for (int i = 0; i < 500; ++i) {
            SceneObject& group = SceneObject::Create("group");
            // 25 columns and 20 rows, from -340 to 332 across and from -600 to 578 upwards, which
            // fits into the camera's half height of 640. The place is set before Swinging is
            // added, because that remembers it as the middle of its swing.
            group.Transform().SetLocalPosition({float(i % 25) * 28 - 340, float(i / 25) * 62 - 600, 0});
            group.Add<Swinging>();
            for (int part = 0; part < 4; ++part) {
                // The sprites are children of the group and get no place of their own, so all four
                // lie on one spot and follow the group as it swings.
                SceneObject& object = SceneObject::Create("sprite", group);
                object.Transform().SetLocalScale({0.1f, 0.1f, 1});
                // Each group starts one sprite further on: group 0 takes 0 to 3, group 1 takes 1
                // to 4, and past the end it starts over at 0. The atlas needs at least one sprite
                // for this.
                object.Add<engine::SpriteRenderer>().SetSprite(sprites[std::size_t(i + part) % sprites.size()]);
            }
        }
        for (int i = 0; i < 200; ++i) {
            SceneObject& label = SceneObject::Create("label");
            // 8 columns and 25 rows, from -310 to 306 and from -600 to 600.
            label.Transform().SetLocalPosition({float(i % 8) * 88 - 310, float(i / 8) * 50 - 600, 0});
            label.Add<engine::TextRenderer>().SetText("Player " + std::to_string(i));
        }
        // Letters get to their texture, lists grow to their size.
        for (int i = 0; i < 10; ++i) {
            game.Step(1 / 60.);
            Draw();
        }
    }

    engine::Application game{{.assets = engine::DefaultAssetsFolder(), .data = std::filesystem::temp_directory_path()}};

    void Draw() { renderer_.DrawFrame(); }

private:
    // The order of these members counts: the renderer is built on the device, so the device comes
    // first and is destroyed after it.
    engine::GraphicsDevice device_{{.headless = true}};
    engine::RenderSystem renderer_{device_};
    engine::SpriteAtlas atlas_{engine::PackagedFilePath("art"), {}};
};

// Every pass gets a new scene that has already been through its first frames. One more call before
// the counting takes in what this pass allocates only once.
void Measure(benchmark::State& state, const std::function<void(BusyScene&)>& pass) {
    BusyScene scene;
    pass(scene);
    const std::uint64_t before = test_support::AllocationCount();
    for (auto _ : state) pass(scene);
    state.counters["allocations"] =
        benchmark::Counter(double(test_support::AllocationCount() - before), benchmark::Counter::kAvgIterations);
}

// The passes are called directly here, without the rest of a step, so each shows its own share.
// The last benchmark runs a full step for comparison.
BENCHMARK_CAPTURE(Measure, frame_pass, [](BusyScene& scene) { scene.game.Scenes().FramePass(); });
BENCHMARK_CAPTURE(Measure, late_pass, [](BusyScene& scene) { scene.game.Scenes().LatePass(); });
BENCHMARK_CAPTURE(Measure, drawing, [](BusyScene& scene) { scene.Draw(); });
BENCHMARK_CAPTURE(Measure, whole_frame_without_drawing, [](BusyScene& scene) { scene.game.Step(1 / 60.); });

}  // namespace
