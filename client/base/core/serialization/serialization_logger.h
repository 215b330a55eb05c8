#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace Kestrow::SDK::Serialization::Diagnostics {

class SerializationLogger : public SDK::Diagnostics::BaseLogger<SerializationLogger> {
public:
    static SDK::Diagnostics::Category& Hashable() { return Instance().hashable_; }

private:
    SDK::Diagnostics::Category hashable_{"Hashable", *this};
    SDK::Diagnostics::Category jsonNet_{"JsonNet", *this};
};

}  // namespace Kestrow::SDK::Serialization::Diagnostics
