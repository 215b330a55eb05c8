#pragma once

#include <memory>

#include "client/base/core/ioc/service.h"

namespace Kestrow::SDK::WebView {
class IWebViewClient;
}

namespace Kestrow::SDK::Services::WebView {

/// Makes clients, and knows them as long as they live.
class IWebViewService : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IWebViewService>& type);

    virtual std::shared_ptr<SDK::WebView::IWebViewClient> BuildClient() = 0;
    /// Pages forget who was logged in, whether one is there now or not: their cookies go, and all else that they kept.
    virtual void ClearCookies() = 0;
};

}  // namespace Kestrow::SDK::Services::WebView
