#include "client/shell/drifting_bubbles.h"

#include <cmath>

#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

using namespace engine;

void DriftingBubbles::Describe(ClassBuilder<DriftingBubbles>& type) {
    type.Base<Component>().Field("sprite", &DriftingBubbles::sprite_).Field("count", &DriftingBubbles::count_);
}

void DriftingBubbles::Created() {
    Random& random = Application::Current().Random();
    for (int i = 0; i < count_; ++i) {
        SceneObject& object = SceneObject::Create("Bubble", Object());
        auto& rectangle = object.MakeTransform<RectTransform>();
        const float size = random.Between(40.f, 200.f);
        rectangle.SetSizeDelta({size, size});
        object.Add<SpriteRenderer>().SetSprite(sprite_);
        bubbles_.push_back({&object, {random.Unit(), random.Unit()}, 0.4f / (size + 30), random.Between(0.f, 2 * Pi)});
    }
}

void DriftingBubbles::Frame() {
    const FrameClock& clock = Application::Current().Clock();
    for (Bubble& bubble : bubbles_) {
        if (!bubble.object) continue;
        bubble.place.y += bubble.speed * clock.Delta();
        if (bubble.place.y > 1.1f) bubble.place.y = -0.1f;
        const float x = bubble.place.x + 0.01f * std::sin(clock.Time() * 0.3f + bubble.sway);
        bubble.object->Transform().AsRect()->SetAnchor({x, bubble.place.y});
    }
}
