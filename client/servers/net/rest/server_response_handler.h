#pragma once

#include <functional>

#include "client/base/core/ioc/service.h"
#include "client/servers/net/rest/json_result.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Turns the backend's answers into what callers await.
class IServerResponseHandler : public IOC::IService {
public:
    using EvalException = std::function<std::exception_ptr(const IRESTClientResponse&)>;

    /// Ends the task with its result, or with what went wrong: the exception that `evaluate` makes of the answer, or a
    /// RestResponseUnreadableException for a body that is no T. Without `evaluate` the usual exceptions stand for
    /// failures.
    template <class T>
    void ParseResponse(engine::CompletionSource<T> source, const IRESTClientResponse& response,
                       const EvalException& evaluate = {}) const {
        try {
            const std::exception_ptr error =
                evaluate ? evaluate(response) : RestClientErrorParser::ParseException(response);
            if (error) std::rethrow_exception(error);
            if constexpr (std::same_as<T, VoidResponse>)
                source.Complete(VoidResponse::Default);
            else
                source.Complete(Read<T>(response));
        } catch (...) {
            source.Fail(std::current_exception());
        }
    }

protected:
    /// The body's JSON. Throws when it is none.
    virtual engine::Value Deserialize(const IRESTClientResponse& response) const = 0;
    [[noreturn]] static void ThrowUnreadable(const IRESTClientResponse& response, const std::string& reason);

private:
    template <class T>
    T Read(const IRESTClientResponse& response) const {
        try {
            return FromJson<T>(Deserialize(response));
        } catch (const engine::InvalidCastException& error) {
            ThrowUnreadable(response, error.what());
        }
    }
};

class ServerResponseHandler : public IServerResponseHandler {
protected:
    engine::Value Deserialize(const IRESTClientResponse& response) const override;
};

}  // namespace KestrowLib
