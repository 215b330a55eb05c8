#pragma once

#include <array>

#include "engine/app/application.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_object.h"

namespace test_support {

/// Somebody who taps, drags and flings without looking, sometimes with two fingers, now and then with the back key; and
/// calls come in. The same for the same seed.
class RandomFingers {
public:
    explicit RandomFingers(std::uint64_t seed) : random_(seed) {}

    /// In each frame.
    void Step() {
        auto& input = engine::Application::Current().Get<engine::Input>();
        for (int id = 0; id < int(fingers_.size()); ++id) Step(input, id);
        if (random_.Below(400) == 0) input.PressKey(engine::Key::Escape);
        if (random_.Below(600) != 0) return;
        input.CancelAll();
        fingers_ = {};
    }
    void LetGo() {
        for (int id = 0; id < int(fingers_.size()); ++id)
            if (fingers_[std::size_t(id)].isDown)
                engine::Application::Current().Get<engine::Input>().Release(id, fingers_[std::size_t(id)].place);
        fingers_ = {};
    }

private:
    struct Finger {
        bool isDown = false;
        engine::Vec2 place, speed;
    };

    void Step(engine::Input& input, int id) {
        Finger& finger = fingers_[std::size_t(id)];
        if (!finger.isDown) {
            if (random_.Below(id == 0 ? 8 : 80) != 0) return;
            const float reach = random_.Below(3) == 0 ? 25 : 0;  // one in three drags
            finger = {true, ChoosePlace(), {random_.Between(-reach, reach), random_.Between(-reach, reach)}};
            return input.Press(id, finger.place);
        }
        finger.place += finger.speed;
        if (random_.Below(10) != 0) return input.Move(id, finger.place);
        finger.isDown = false;
        input.Release(id, finger.place);
    }
    /// Mostly on something that takes touches.
    engine::Vec2 ChoosePlace() {
        auto& app = engine::Application::Current();
        const auto& screen = app.Get<engine::Screen>();
        const engine::Vec2 anywhere{random_.Between(0.f, float(screen.Width())),
                                    random_.Between(0.f, float(screen.Height()))};
        const auto areas = app.Scenes().FindAll<engine::TouchArea>();
        const engine::Camera* const camera = engine::Camera::Main();
        if (areas.empty() || !camera || random_.Below(3) == 0) return anywhere;
        const auto* area = areas[std::size_t(random_.Below(int(areas.size())))];
        return camera->WorldToScreen(area->Transform().Position());
    }

    engine::Random random_;
    std::array<Finger, 2> fingers_;
};

}  // namespace test_support
