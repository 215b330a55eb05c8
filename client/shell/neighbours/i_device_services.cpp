#include "client/shell/neighbours/i_device_services.h"

namespace KestrowLib {
namespace {

class NoTermsOfService : public ITermsOfService {
public:
    void Check(const std::string&, Callback onFinished) override { onFinished(); }
    void Show(Callback onFinished) override { onFinished(); }
    void Accept(Callback onFinished) override { onFinished(); }
};
class NoAdvertisingId : public IAdvertisingIdService {
public:
    bool IsRequestEnabledForZone(const std::string&) const override { return false; }
    engine::Task<std::string> RequestAdvertisingIdentifier(std::string) override {
        return engine::Task<std::string>::Done(std::string());
    }
};

}  // namespace

void ITermsOfService::Describe(engine::ClassBuilder<ITermsOfService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoTermsOfService>());
}
void IAdvertisingIdService::Describe(engine::ClassBuilder<IAdvertisingIdService>& type) {
    type.With(IOC::ServiceAttribute().Null<NoAdvertisingId>());
}

}  // namespace KestrowLib
