#pragma once

#include "client/core/ioc/loader.h"

namespace TandrelRudivirod::Application {

/// Composes the game: every service that lives as long as the program, subsystem by subsystem.
class GameLoader : public KestrowLib::IOC::Loader {
protected:
    KestrowLib::IOC::Bucket CreateBucket() override;
};

}  // namespace TandrelRudivirod::Application
