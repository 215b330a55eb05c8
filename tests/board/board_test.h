#pragma once

#include <gmock/gmock.h>

#include "engine/gfx/sprite.h"
#include "tests/board/board_stage.h"
#include "tests/support/test_application.h"

namespace test_support {

/// An application that draws nothing, for the boards that a test puts up.
class BoardTest : public testing::Test {
protected:
    BoardTest() {
        app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
    }
    /// The stage's board, drawn.
    TandrelRudivirod::Presentation::BoardGenerator& PutUp(const BoardStage& stage) {
        auto& generator = engine::SceneObject::Create("Board").Add<TandrelRudivirod::Presentation::BoardGenerator>();
        stage.SendBoard();
        app.Step();
        return generator;
    }

    TestApplication app;
};

}  // namespace test_support
