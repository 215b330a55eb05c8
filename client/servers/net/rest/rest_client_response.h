#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/servers/net/http/web_response.h"

namespace KestrowLib {

class RESTClientRequest;

/// What the backend says of a request in its own words.
struct ResultCode {
    static constexpr std::int64_t Success = -1;
    static constexpr std::int64_t NotFound = 0;
    static constexpr std::int64_t Unknown = 2;
    static constexpr std::int64_t InsufficientCurrency = 4;

    std::int64_t Code = Success;
    std::string Type;
    std::string Message;

    std::string ToString() const;
};

/// The backend's answer to a call. Copies are cheap.
class RESTClientResponse {
public:
    RESTClientResponse(std::shared_ptr<const RESTClientRequest> request, WebResponse response);

    const RESTClientRequest& Request() const { return *request_; }
    const WebResponse& Response() const { return response_; }
    const ResultCode& Result() const { return result_; }

    bool IsSuccess() const { return CheckResult(ResultCode::Success); }
    bool IsNotFound() const { return CheckResponseCode(404) || CheckResult(ResultCode::NotFound); }
    bool IsInsufficientCurrency() const {
        return CheckResponseCode(402) || CheckResult(ResultCode::InsufficientCurrency);
    }
    bool CheckResult(std::int64_t code) const { return result_.Code == code; }
    bool CheckResponseCode(std::int64_t status) const { return response_.ResponseCode() == status; }

    /// Empty for a success, and never else.
    const std::string& GetError() const { return result_.Message; }
    const std::string& GetErrorType() const { return result_.Type; }

    /// Nothing when the body is no JSON object.
    const std::optional<engine::Table>& GetResultHash() const { return response_.GetResultHash(); }
    /// Nothing when the body is no JSON array.
    const std::optional<engine::ValueList>& GetResultArray() const { return response_.GetResultArray(); }
    const std::string& GetResultString() const { return response_.GetResultString(); }
    /// Of a body that is one JSON text: what stands between its quotes.
    std::string GetResultJsonString() const;

private:
    std::shared_ptr<const RESTClientRequest> request_;
    WebResponse response_;
    ResultCode result_;
};

/// The name by which completions know it.
using IRESTClientResponse = RESTClientResponse;
using OnRESTRequestCompleted = engine::Delegate<void(const IRESTClientResponse&)>;

}  // namespace KestrowLib
