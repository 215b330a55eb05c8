#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace Kestrow::SDK::Addressable {

/// The logger of what comes by the catalogue of remote content.
class AddressableContentLogger : public Diagnostics::BaseLogger<AddressableContentLogger> {
public:
    static Diagnostics::Category& AddressableContent() { return Instance().addressableContent_; }

private:
    Diagnostics::Category addressableContent_{"AddressableContent", *this};
};

}  // namespace Kestrow::SDK::Addressable
