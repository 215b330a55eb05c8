#pragma once

#include "client/base/core/ioc/service.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The service interface of one kind of request, with the data that it is asked with.
template <class TQueryData, class TResponse>
class IServerRequest : public IOC::IService {
public:
    virtual engine::Task<TResponse> SendAsync(TQueryData data) = 0;
    virtual void CancelAllPending() = 0;
};
/// One that is asked with nothing.
template <class TResponse>
class IServerRequest<void, TResponse> : public IOC::IService {
public:
    virtual engine::Task<TResponse> SendAsync() = 0;
    virtual void CancelAllPending() = 0;
};

}  // namespace KestrowLib
