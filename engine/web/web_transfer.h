#pragma once

#include <curl/curl.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/files/file_replacement.h"
#include "engine/web/web_request.h"

namespace engine {

/// One request on its way, with the redirects that it is led through. Web hands its handle to libcurl and tells it how
/// things go.
class WebTransfer {
public:
    explicit WebTransfer(WebRequest request);
    WebTransfer(const WebTransfer&) = delete;

    CURL* Handle() const { return handle_.get(); }

    /// libcurl is done with the handle. False when a redirect leads on, and the handle has to be handed over again.
    bool Finish(CURLcode result);
    /// So much time has passed. False when that was too much.
    bool Age(double seconds);

    void TellProgress(bool isFinished) const;
    /// Once it has finished or aged too much.
    WebAnswer TakeAnswer() { return std::move(answer_); }

private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(handle_.get(), option, value);
    }
    template <class Value>
    Value Get(CURLINFO info) const {
        Value value{};
        curl_easy_getinfo(handle_.get(), info, &value);
        return value;
    }

    void Prepare();
    void PrepareHeaders();
    void PrepareBody();
    bool Follow(const std::string& url);
    void Fail(std::string error);
    void CompleteFile();

    static std::size_t OnHeader(char* text, std::size_t, std::size_t size, void* self) noexcept;
    static std::size_t OnBody(char* bytes, std::size_t, std::size_t size, void* self) noexcept;
    std::size_t TakeHeader(std::string_view line);
    std::size_t TakeBody(std::string_view bytes);

    WebRequest request_;
    std::unique_ptr<CURL, void (*)(CURL*)> handle_;
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers_;
    std::unique_ptr<curl_mime, void (*)(curl_mime*)> form_;
    char errorText_[CURL_ERROR_SIZE] = {};

    WebAnswer answer_;
    std::optional<FileReplacement> file_;
    std::size_t headerBytes_ = 0, bodyBytes_ = 0;
    std::string problem_;  ///< why the answer is not taken
    bool isTooLong_ = false;
    int redirects_ = 0;

    double age_ = 0;      ///< since it was sent
    double silence_ = 0;  ///< since the last byte went either way
    curl_off_t bytes_ = 0;
};

}  // namespace engine
