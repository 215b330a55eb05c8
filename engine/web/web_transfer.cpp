#include "engine/web/web_transfer.h"

#include <algorithm>

#include "engine/culture/unicode.h"
#include "engine/web/web_address.h"
#include "engine/web/web_cookies.h"

namespace engine {
namespace {

constexpr int MostRedirects = 20;
constexpr std::size_t MostHeaderBytes = 256 << 10;

bool IsPrivate(const WebHeader& header) {
    return header.isPrivate || curl_strequal(header.name.c_str(), "Authorization") ||
           curl_strequal(header.name.c_str(), "Cookie");
}

bool HasOriginOf(const std::string& a, const std::string& b) {
    const auto first = WebAddress::Parse(a);
    const auto second = WebAddress::Parse(b);
    return first && second && first->HasOriginOf(*second);
}

/// Names of files may have them, and people write them as they are.
std::string EscapeSpaces(std::string url) {
    for (std::size_t at = 0; (at = url.find(' ', at)) != url.npos;) url.replace(at, 1, "%20");
    return url;
}

/// A Post says by this header that it may be repeated. It is empty, or has a key by which the server knows it again.
constexpr const char* RepeatableHeader = "Idempotency-Key";

bool IsNamed(const WebHeader& header, const char* name) { return curl_strequal(header.name.c_str(), name) != 0; }

bool MayArriveTwice(const WebRequest& request) {
    const auto has = [&](const char* name) {
        return std::ranges::any_of(request.headers, [name](const WebHeader& header) { return IsNamed(header, name); });
    };
    return !has(ArrivesOnceHeader) && (request.method != WebMethod::Post || has(RepeatableHeader));
}

/// What the header says is for this program, not for the server.
bool StaysHere(const WebHeader& header) {
    return IsNamed(header, ArrivesOnceHeader) || (IsNamed(header, RepeatableHeader) && header.value.empty());
}

bool IsRedirect(int status) { return (status >= 301 && status <= 303) || status == 307 || status == 308; }

}  // namespace

WebTransfer::WebTransfer(WebRequest request)
    : request_(std::move(request)),
      handle_(curl_easy_init(), &curl_easy_cleanup),
      headers_(nullptr, &curl_slist_free_all),
      form_(nullptr, &curl_mime_free) {
    request_.url = EscapeSpaces(std::move(request_.url));
    Prepare();
}

void WebTransfer::Prepare() {
    Set(CURLOPT_COOKIEFILE, static_cast<const char*>(nullptr));  // which a reset would lose sight of
    curl_easy_reset(handle_.get());
    *errorText_ = 0;
    bodyBytes_ = 0;
    Set(CURLOPT_URL, request_.url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_QUICK_EXIT, 1L);  // a request that is given up doesn't wait for the name of its host
    Set(CURLOPT_ACCEPT_ENCODING, "");
    Set(CURLOPT_ERRORBUFFER, errorText_);
    Set(CURLOPT_HEADERFUNCTION, &WebTransfer::OnHeader);
    Set(CURLOPT_HEADERDATA, this);
    Set(CURLOPT_WRITEFUNCTION, &WebTransfer::OnBody);
    Set(CURLOPT_WRITEDATA, this);
    if (request_.cookies) {
        Set(CURLOPT_SHARE, request_.cookies->Handle());
        Set(CURLOPT_COOKIEFILE, "");  // nothing to read, but it makes the transfer take part
    }
    const auto address = WebAddress::Parse(request_.url);
    if (address && address->IsLoopback()) Set(CURLOPT_PROXY, "");

    // A request whose kept line breaks goes out once more by itself. The server may have carried it out by then, so
    // that something would be paid twice.
    if (!MayArriveTwice(request_)) Set(CURLOPT_FRESH_CONNECT, 1L);

    if (request_.method == WebMethod::Head) Set(CURLOPT_NOBODY, 1L);
    if (request_.method == WebMethod::Post) PrepareBody();
    PrepareHeaders();
}

void WebTransfer::PrepareHeaders() {
    headers_.reset();
    const auto add = [this](const std::string& line) {
        headers_.reset(curl_slist_append(headers_.release(), line.c_str()));
    };
    for (const WebHeader& header : request_.headers) {
        // A line break would begin another header.
        if ((header.name + header.value).find_first_of("\r\n") != std::string::npos) continue;
        if (StaysHere(header)) continue;
        add(header.name + (header.value.empty() ? ";" : ": " + header.value));
    }
    add("Expect:");  // else long bodies wait for a word that many servers never say
    Set(CURLOPT_HTTPHEADER, headers_.get());
}

void WebTransfer::PrepareBody() {
    if (request_.form.empty()) {
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request_.body.size()));
        Set(CURLOPT_POSTFIELDS, request_.body.data());
        return;
    }
    form_.reset(curl_mime_init(handle_.get()));
    for (const auto& [name, value] : request_.form) {
        curl_mimepart* const part = curl_mime_addpart(form_.get());
        curl_mime_name(part, name.c_str());
        curl_mime_data(part, value.data(), value.size());
    }
    Set(CURLOPT_MIMEPOST, form_.get());
}

bool WebTransfer::Finish(CURLcode result) {
    if (!problem_.empty()) {
        Fail(problem_);
    } else if (result != CURLE_OK) {
        Fail(*errorText_ ? errorText_ : curl_easy_strerror(result));
    } else {
        answer_.status = int(Get<long>(CURLINFO_RESPONSE_CODE));
        const char* const next = Get<const char*>(CURLINFO_REDIRECT_URL);
        if (next && request_.followsRedirects && IsRedirect(answer_.status)) return !Follow(next);
        answer_.url = Get<const char*>(CURLINFO_EFFECTIVE_URL);
        if (answer_.status >= 400)
            answer_.error = "The server answered with status " + std::to_string(answer_.status);
        else if (!request_.file.path.empty())
            CompleteFile();
    }
    return true;
}

/// libcurl could do this by itself, but it would take private headers along to other hosts.
bool WebTransfer::Follow(const std::string& url) {
    if (++redirects_ > MostRedirects) {
        Fail("The server redirects without end");
        return false;
    }
    if (request_.method == WebMethod::Post && answer_.status <= 303) {
        request_.method = WebMethod::Get;
        std::erase_if(request_.headers,
                      [](const WebHeader& header) { return curl_strequal(header.name.c_str(), "Content-Type"); });
    }
    if (!HasOriginOf(request_.url, url)) std::erase_if(request_.headers, &IsPrivate);
    request_.url = url;
    answer_ = {};
    Prepare();
    return true;
}

bool WebTransfer::Age(double seconds) {
    const curl_off_t bytes =
        Get<curl_off_t>(CURLINFO_SIZE_DOWNLOAD_T) + Get<curl_off_t>(CURLINFO_SIZE_UPLOAD_T) + curl_off_t(headerBytes_);
    silence_ = bytes == bytes_ ? silence_ + seconds : 0;
    bytes_ = bytes;
    age_ += seconds;
    if (request_.timeout > 0 ? age_ < request_.timeout : silence_ < request_.longestSilence) return true;
    Fail("The server took too long to answer");
    return false;
}

void WebTransfer::TellProgress(bool isFinished) const {
    if (!request_.onProgress) return;
    const auto whole = double(Get<curl_off_t>(CURLINFO_CONTENT_LENGTH_DOWNLOAD_T));
    const auto done = double(Get<curl_off_t>(CURLINFO_SIZE_DOWNLOAD_T));
    const bool isKnown = whole > 0;  // servers may leave it open
    request_.onProgress(isFinished ? 1.f : isKnown ? float(std::min(done / whole, 1.0)) : 0.f);
}

void WebTransfer::Fail(std::string error) {
    const bool isOurs = file_ && file_->Problem();
    const int status = isOurs ? WebAnswer::CantStore : isTooLong_ ? WebAnswer::TooLong : 0;
    answer_ = {.error = std::move(error), .status = status, .url = request_.url};
    file_.reset();
}

void WebTransfer::CompleteFile() {
    if (answer_.status >= 300) return Fail("The server sent no file but status " + std::to_string(answer_.status));
    if (!file_) file_.emplace(request_.file.path);
    if (const FileProblem problem = file_->Commit(FileSafety::Crash)) Fail(*problem);
}

std::size_t WebTransfer::OnHeader(char* text, std::size_t, std::size_t size, void* self) noexcept {
    return static_cast<WebTransfer*>(self)->TakeHeader({text, size});
}

std::size_t WebTransfer::OnBody(char* bytes, std::size_t, std::size_t size, void* self) noexcept {
    return static_cast<WebTransfer*>(self)->TakeBody({bytes, size});
}

std::size_t WebTransfer::TakeHeader(std::string_view line) {
    headerBytes_ += line.size();
    if (headerBytes_ > MostHeaderBytes) {
        problem_ = "The server's headers are too long";
        return 0;
    }
    if (line.starts_with("HTTP/")) answer_.headers.clear();  // what came before was preliminary
    const std::size_t colon = line.find(':');
    if (colon != line.npos) answer_.headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    return line.size();
}

std::size_t WebTransfer::TakeBody(std::string_view bytes) {
    const long status = Get<long>(CURLINFO_RESPONSE_CODE);
    const bool isForFile = !request_.file.path.empty() && status >= 200 && status < 300;
    bodyBytes_ += bytes.size();
    isTooLong_ = bodyBytes_ > (isForFile ? request_.file.longest : request_.longestBody);
    if (isTooLong_) {
        problem_ = "The server's answer is too long";
        return 0;
    }
    if (isForFile) {
        if (!file_) file_.emplace(request_.file.path);
        file_->Write(bytes);
        if (!file_->Problem()) return bytes.size();
        problem_ = *file_->Problem();
        return 0;
    }
    answer_.body += bytes;
    return bytes.size();
}

}  // namespace engine
