#pragma once

#include <string>

#include "client/base/core/ioc/service.h"

namespace TandrelRudivirod::Application {

/// The names of the tags and layers that the game's scenes use.
class IEngineConstantsService : public KestrowLib::IOC::IService {
public:
    virtual std::string GetMainCameraTag() const = 0;
    virtual std::string GetUntaggedTag() const = 0;
    /// Of what the tutorial lifts above the dimmed screen.
    virtual std::string GetOverlayTutorialLayer() const = 0;
    virtual std::string GetSystemPopupsSortingLayer() const = 0;
};

class ZuruvevEngineConstantsService : public IEngineConstantsService {
public:
    std::string GetMainCameraTag() const override { return "MainCamera"; }
    std::string GetUntaggedTag() const override { return "Untagged"; }
    std::string GetOverlayTutorialLayer() const override { return "Overlay Tutorial"; }
    std::string GetSystemPopupsSortingLayer() const override { return "System popups"; }
};

}  // namespace TandrelRudivirod::Application
