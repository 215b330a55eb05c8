#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace KestrowPlugin {

/// The logger of what runs beside the game on the device. What players type, and what messages hold, never gets there.
class NativeLogger : public Kestrow::SDK::Diagnostics::BaseLogger<NativeLogger> {
public:
    NativeLogger();
    ~NativeLogger() override;

    static Kestrow::SDK::Diagnostics::Category& Native() { return Instance().native_; }
    static Kestrow::SDK::Diagnostics::Category& MobileInput() { return Instance().mobileInput_; }
    static Kestrow::SDK::Diagnostics::Category& WebGL() { return Instance().webGL_; }

private:
    Kestrow::SDK::Diagnostics::Category native_{"Native", *this};
    Kestrow::SDK::Diagnostics::Category mobileInput_{"MobileInput", *this};
    Kestrow::SDK::Diagnostics::Category webGL_{"WebGL", *this};
};

}  // namespace KestrowPlugin
