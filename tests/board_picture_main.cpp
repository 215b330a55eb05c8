#include <cstdlib>
#include <cstring>

#include "client/register_types.h"
#include "engine/app/application.h"
#include "engine/app/main_loop.h"
#include "engine/register_types.h"
#include "engine/render/camera.h"
#include "tests/board/board_stage.h"

namespace {

using namespace TandrelRudivirod;
using test_support::BoardStage;

/// Stand here and there, some of them together.
const std::vector<std::pair<sandbox::rules::PawnId, sandbox::rules::SquareId>> Placed = {
    {{0, 0}, {0, 5}},  {{0, 1}, {0, 5}},  {{1, 0}, {1, 1}},  {{1, 1}, {2, 8}}, {{2, 0}, {3, 12}},
    {{2, 1}, {2, 19}}, {{2, 2}, {2, 19}}, {{2, 3}, {2, 19}}, {{3, 0}, {0, 11}}};

void ShowBoard() {
    auto& view = SceneObject::Create("Camera");
    view.SetTag("MainCamera");
    auto& camera = view.Add<engine::Camera>();
    camera.SetHalfHeight(640);
    camera.SetLeastWidth(720);
    camera.SetBackground(engine::Color::Hex(0x4B3587));
    SceneObject::Create("Squares").Add<Presentation::BoardGenerator>();
}

}  // namespace

/// board_picture rudivirod|ludo ZONE, then the options of the game: draws a board in the midst of a match as the player
/// of that zone sees it.
int main(int argc, char** argv) {
    if (argc < 3) return 2;
    const auto mode = std::strcmp(argv[1], "ludo") == 0 ? BoardStage::GameMode::Ludo : BoardStage::GameMode::Rudivirod;
    const int zone = std::atoi(argv[2]);
    engine::ProgramOptions options;
    int exitCode = 0;
    if (!options.Read(argc - 2, argv + 2, exitCode)) return exitCode;
    engine::RegisterEngineTypes();
    RegisterClientTypes();
    std::unique_ptr<BoardStage> stage;
    return engine::RunProgram(
        options, "Board",
        [&] {
            stage = std::make_unique<BoardStage>(mode, zone, Placed);
            stage->SendBoard();
            ShowBoard();
        },
        [&] { stage.reset(); });
}
