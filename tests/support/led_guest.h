#pragma once

#include <optional>
#include <string>

#include "client/features/tutorial/tutorial_step.h"
#include "engine/app/application.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/text_renderer.h"

namespace test_support {

/// Somebody who does what the hand shows, and nothing else.
struct LedGuest {
    using TutorialStep = Kestrow::SDK::Tutorial::TutorialStep;

    /// The step that is seen, or none.
    static TutorialStep* Step() {
        for (auto* const step : engine::Application::Current().Scenes().FindAll<TutorialStep>())
            if (step->IsShown()) return step;
        return nullptr;
    }
    /// What the guide says; empty without a guide.
    static std::string Words() {
        const auto* const title = Step() ? engine::Application::Current().Scenes().FindObject("Bubble/Title") : nullptr;
        return title ? title->Get<engine::TextRenderer>()->Text() : "";
    }
    /// Where the hand taps right now, in pixels; nothing while it is on its way.
    static std::optional<engine::Vec2> TapOfHand() {
        const auto* const hand = Step() ? engine::Application::Current().Scenes().FindObject("Hand/Down") : nullptr;
        if (!hand) return {};
        return engine::Camera::Main()->WorldToScreen(hand->Parent()->Transform().Position());
    }
};

}  // namespace test_support
