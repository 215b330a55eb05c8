#pragma once

namespace Kestrow::Game {

/// Makes the loggers that exist from the start, so that the admin screen lists them before they are first used.
class Loggers {
public:
    static void Initialize();
};

}  // namespace Kestrow::Game
