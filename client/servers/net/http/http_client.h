#pragma once

#include <functional>
#include <string>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/servers/net/http/web_response.h"

namespace engine {
struct WebFile;
}

namespace KestrowLib {

/// The one way by which the game makes HTTP calls. Eight of them run at a time, the others wait; each calls back once,
/// on the main thread, with an answer or with an error:
///   HTTPClient::GetStatic(url, HTTPClient::Completion::Of<&News::OnLoaded>(this));   // void OnLoaded(WebResponse)
/// Time-outs are in seconds, 0 or less for none. Nothing is repeated; that is up to the caller.
class HTTPClient : public PersistentSingleton<HTTPClient, ReuseSceneObject> {
public:
    using Completion = engine::Delegate<void(const WebResponse&)>;

    void Get(const std::string& url, Completion onFinished, int timeout = 30);
    /// The parameters go into the query, see MiscExt::BuildURL.
    void Get(const std::string& url, const engine::Table& urlParams, Completion onFinished, int timeout = 60,
             const engine::Table& headers = {});
    /// Goes out as it is when the headers say that it is JSON, else escaped like a value in a form.
    void Post(const std::string& url, Completion onFinished, const std::string& data, const engine::Table& headers,
              const engine::Table& extraParams = {}, int timeout = 60);
    void SendForm(const std::string& url, const engine::Table& fields, const engine::Table& headers = {},
                  Completion onFinished = {}, int timeout = 60);
    void Head(const std::string& url, engine::Delegate<void(bool exists)> onFinished);
    /// The file changes only when all of it has come.
    void DownloadFile(const std::string& url, const engine::WebFile& file, Completion onFinished = {},
                      engine::Delegate<void(float)> onProgress = {});

    // The same on the instance. When there is none any more they send nothing, and nobody is called.

    static void GetStatic(const std::string& url, Completion onFinished, int timeout = 30);
    static void GetStatic(const std::string& url, const engine::Table& urlParams, Completion onFinished,
                          int timeout = 30, const engine::Table& headers = {});
    static engine::Task<WebResponse> GetAsync(const std::string& url, const engine::Table& urlParams, int timeout,
                                              const engine::Table& headers = {});
    static void PostStatic(const std::string& url, Completion onFinished, const std::string& data,
                           const engine::Table& headers, const engine::Table& extraParams = {}, int timeout = 60);
    static void SendFormStatic(const std::string& url, const engine::Table& fields, Completion onFinished = {},
                               const engine::Table& headers = {}, int timeout = 60);

    /// Where redirects lead to. An address that isn't on the web is its own answer.
    static void ResolveUrl(const std::string& url, engine::Delegate<void(const std::string&)> onResolved,
                           int timeout = 30);

    /// Exactly under this name; empty when it is no text.
    static std::string GetHeader(const engine::Table& headers, const std::string& name,
                                 const std::string& defaultValue = {});
    static std::string GetLocation(const engine::Table& headers, const std::string& defaultValue = {}) {
        return GetHeader(headers, "location", defaultValue);
    }

protected:
    void OnLateUpdate() override;

private:
    struct Queue;
    using Answered = std::function<void(const WebResponse&)>;

    static Queue& GetQueue();
    /// Begins the request now or when its turn comes. `start` gets what to call at its end.
    void Send(const std::string& url, Completion onFinished, std::function<void(Answered)> start);
    void LogStatistics();

    int throttleLimit_ = 0;
};

}  // namespace KestrowLib
