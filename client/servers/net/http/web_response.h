#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/value.h"
#include "engine/tasks/task.h"

namespace engine {
struct WebAnswer;
}

namespace KestrowLib {

/// The answer to an HTTP request, or why there is none:
///   if (response.HasError()) return ShowError(response.DisplayError());
///   const std::optional<engine::Table>& prices = response.GetResultHash();
/// Copies are cheap: they share the body, and what was parsed of it.
class WebResponse {
public:
    explicit WebResponse(engine::WebAnswer answer);
    static WebResponse CreateSuccess(std::int64_t status, std::string data = {}, const engine::Table& headers = {},
                                     std::string requestUrl = {}, std::string responseUrl = {});
    static WebResponse CreateError(std::int64_t status, std::string error, std::string data = {},
                                   const engine::Table& headers = {}, std::string requestUrl = {},
                                   std::string responseUrl = {});
    /// Status 400.
    static WebResponse CreateError(std::string error) { return CreateError(400, std::move(error)); }

    /// Empty for a success: a whole answer with a status below 400.
    const std::string& Error() const { return content_->error; }
    bool HasError() const { return !Error().empty(); }
    /// Some networks answer every request with a page of their own, and call that a success.
    bool IsWebPage() const;
    /// For the player: "Error: …".
    std::string DisplayError() const;

    /// The HTTP status; 0 when no whole answer came.
    std::int64_t ResponseCode() const { return content_->status; }
    /// Texts by their names in small letters.
    const engine::Table& Headers() const { return content_->headers; }
    const std::string& RequestUrl() const { return content_->requestUrl; }
    /// Who answered, after redirects. Empty for an error.
    const std::string& ResponseUrl() const { return content_->responseUrl; }

    /// The body, byte for byte. Errors have one too.
    const std::string& Data() const { return content_->data; }
    bool HasData() const { return !Data().empty(); }
    const std::string& GetResultString() const { return Data(); }
    /// Nothing when the body is no JSON object.
    const std::optional<engine::Table>& GetResultHash() const;
    /// Nothing when the body is no JSON array.
    const std::optional<engine::ValueList>& GetResultArray() const;

    /// Reading the JSON of a longer body would hold up the frame: await this before you ask for it.
    static constexpr std::size_t LongBody = 64 << 10;
    engine::Task<> ParseInBackground() const { return ParseInBackground(content_); }

    std::string ToString() const;

private:
    struct Content {
        std::int64_t status = 0;
        std::string error;
        std::string data;
        engine::Table headers;
        std::string requestUrl, responseUrl;

        bool isParsed = false;
        std::optional<engine::Table> hash;
        std::optional<engine::ValueList> array;

        void Take(const std::optional<engine::Value>& json);
    };
    explicit WebResponse(Content content) : content_(std::make_shared<Content>(std::move(content))) {}
    const Content& Parsed() const;
    static engine::Task<> ParseInBackground(std::shared_ptr<Content> content);

    std::shared_ptr<Content> content_;
};

/// The name by which completions know it.
using IWebResponse = WebResponse;

}  // namespace KestrowLib
