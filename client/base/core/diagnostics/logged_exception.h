#pragma once

#include "engine/console/exception_text.h"

namespace Kestrow::SDK::Diagnostics {

/// Carries a fatal line, and the exception that it reports, into the console's exception channel.
class LoggedException : public engine::CausedException {
public:
    using CausedException::CausedException;
};

}  // namespace Kestrow::SDK::Diagnostics
