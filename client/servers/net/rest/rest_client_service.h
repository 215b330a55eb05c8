#pragma once

#include "client/base/core/ioc/service.h"
#include "client/servers/net/rest/rest_client.h"

namespace KestrowLib {

/// RESTClient for what lives in the service container, so that a test can answer in its place.
class IRestClientService : public IOC::IService {
public:
    virtual void Get(const std::string& path, const engine::Table& extraParams = {}, const engine::Table& headers = {},
                     BackendWebService webService = BackendWebService::WebApi,
                     OnRESTRequestCompleted onCompleted = {}) = 0;
    virtual void Post(const std::string& path, const engine::Table& extraParams = {},
                      std::optional<std::string> data = {}, const engine::Table& headers = {},
                      BackendWebService webService = BackendWebService::WebApi,
                      OnRESTRequestCompleted onCompleted = {}) = 0;
    virtual void Form(const std::string& path, const engine::Table& formData = {}, const engine::Table& headers = {},
                      BackendWebService webService = BackendWebService::WebApi,
                      OnRESTRequestCompleted onCompleted = {}) = 0;
    virtual void Put(const std::string& path, const engine::Table& extraParams = {}, const engine::Table& headers = {},
                     BackendWebService webService = BackendWebService::WebApi,
                     OnRESTRequestCompleted onCompleted = {}) = 0;
    virtual void Delete(const std::string& path, const engine::Table& extraParams = {},
                        const engine::Table& headers = {}, BackendWebService webService = BackendWebService::WebApi,
                        OnRESTRequestCompleted onCompleted = {}) = 0;
};

class RestClientServiceProxy : public IRestClientService {
public:
    void Get(const std::string& path, const engine::Table& extraParams, const engine::Table& headers,
             BackendWebService webService, OnRESTRequestCompleted onCompleted) override {
        RESTClient::Get(path, extraParams, headers, webService, std::move(onCompleted));
    }
    void Post(const std::string& path, const engine::Table& extraParams, std::optional<std::string> data,
              const engine::Table& headers, BackendWebService webService, OnRESTRequestCompleted onCompleted) override {
        RESTClient::Post(path, extraParams, std::move(data), headers, webService, std::move(onCompleted));
    }
    void Form(const std::string& path, const engine::Table& formData, const engine::Table& headers,
              BackendWebService webService, OnRESTRequestCompleted onCompleted) override {
        RESTClient::Form(path, formData, headers, webService, std::move(onCompleted));
    }
    void Put(const std::string& path, const engine::Table& extraParams, const engine::Table& headers,
             BackendWebService webService, OnRESTRequestCompleted onCompleted) override {
        RESTClient::Put(path, extraParams, headers, webService, std::move(onCompleted));
    }
    void Delete(const std::string& path, const engine::Table& extraParams, const engine::Table& headers,
                BackendWebService webService, OnRESTRequestCompleted onCompleted) override {
        RESTClient::Delete(path, extraParams, headers, webService, std::move(onCompleted));
    }
};

}  // namespace KestrowLib
