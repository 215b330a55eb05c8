/*
 * Registers a null service that knows no session, country, device or token: its texts are empty,
 * and it inherits null configuration and credentials and a refresh that does nothing.
 */
#include "client/base/core/neighbours/i_connection_data_provider.h"

namespace KestrowLib {
namespace {

class NoConnectionData : public IConnectionDataProvider {
public:
    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return {}; }
    std::string GetCachedAuthTokenString() const override { return {}; }
};

}  // namespace

void IConnectionDataProvider::Describe(engine::ClassBuilder<IConnectionDataProvider>& type) {
    type.With(IOC::ServiceAttribute().Null<NoConnectionData>());
}

}  // namespace KestrowLib
