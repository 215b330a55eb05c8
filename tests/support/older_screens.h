#pragma once

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "client/screens/legacy_ui/widgets/button.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "tests/support/started_game.h"

namespace test_support {

/// An older scene arranges itself for phones and tablets that stand and that lie: each of its buttons is on the screen,
/// none lies on another one, and all are as large as in the rest of the game.
inline void ExpectRoomForButtons(StartedGame& game, std::size_t count) {
    for (const auto& [width, height] : {std::pair(720, 1280), {1280, 720}, {1080, 2340}, {1536, 2048}, {2048, 1536}}) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        game.app->Get<engine::Screen>().Set(width, height, 0);
        game.Run(0.5);
        const engine::Rect seen = engine::Camera::Main()->WorldView();
        EXPECT_NEAR(engine::Canvas::ScaleIn(seen.Size(), {720, 1280}, true), 1, 0.01);
        std::vector<std::pair<std::string, engine::Rect>> places;
        for (const auto* const button : game.app->Scenes().FindAll<KestrowLib::Button>()) {
            const auto area = engine::AreaOf(button->Object());
            const auto* const around = button->Object().Parent();
            const bool liesOnAnother = around && around->GetInAncestors<KestrowLib::Button>();
            if (!button->IsRunning() || !area || area->width < 1 || liesOnAnother) continue;
            if (!seen.Overlaps(*area)) continue;  // on a panel that waits outside
            const std::string& name = button->Object().Name();
            EXPECT_TRUE(seen.Contains(area->Min()) && seen.Contains(area->Max())) << name;
            for (const auto& [other, taken] : places) EXPECT_FALSE(taken.Overlaps(*area)) << name << " and " << other;
            places.emplace_back(name, *area);
        }
        EXPECT_GE(places.size(), count);
    }
}

}  // namespace test_support
