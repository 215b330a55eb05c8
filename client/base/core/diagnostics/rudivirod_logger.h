/*
 * Gives the game a logger with a single category, reached through the shared instance.
 */
#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace TandrelRudivirod {

/// The logger of the game itself: `RudivirodLogger::Rudivirod().Error()("…")`.
class RudivirodLogger : public Kestrow::SDK::Diagnostics::BaseLogger<RudivirodLogger> {
public:
    RudivirodLogger();
    ~RudivirodLogger() override;

    static Kestrow::SDK::Diagnostics::Category& Rudivirod() { return Instance().rudivirodCategory_; }

private:
    // Joins the logger's list while the logger is still being built; the base that holds the list
    // is complete by then.
    Kestrow::SDK::Diagnostics::Category rudivirodCategory_{"Rudivirod", *this};
};

}  // namespace TandrelRudivirod
