/*
 * Carries events between the game and the scripts of a page, and lets several handlers decide
 * whether a page may close. Messages from the page reach OnMessage through the widget's chain;
 * Process sorts them, and then the page is asked for its next one. In the other direction
 * SendEvent wraps an event in a script and RunJavascript keeps its Completed in zones_ under a new
 * id. The page's "eval" message, a failed script or an exception takes it out again and answers
 * it, while Detach drops those still waiting.
 */
#include "client/screens/web_pages/web_view_interaction.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/string_utils.h"

namespace Kestrow::SDK::WebView {

// All living handlers are asked, even after one has refused, since some do work of their own when
// a page closes, as Detach does. Answers of true, false and true make three calls and a false.
// With no handlers, or only dead ones, the page may close.
bool ShouldCloseChain::operator()(IWebViewClient& client) const {
    bool mayClose = true;
    for (const ShouldCloseDelegate& handler : std::vector(handlers_))  // they may take themselves out
        if (handler.IsAlive() && !handler(client)) mayClose = false;
    return mayClose;
}

}  // namespace Kestrow::SDK::WebView

namespace Kestrow::SDK::Services::WebView {

using Diagnostics::CoreLogger;
using SDK::WebView::IWebViewMessage;
using SDK::WebView::IWidgetWebView;
using SDK::WebView::ScriptHandler;
using SDK::WebView::ScriptResult;

namespace {

using PageMessageHandler = SDK::WebView::MessageHandler;

/// A text as scripts write it, whatever it holds: 'buy'.
std::string Quote(const std::string& text) {
    // Wrapping the text in a list lets the JSON writer escape it: buy becomes ["buy"], seven
    // characters, and the three from the third on are the text again. This counts on a list
    // written without spaces. A text that can't be written ends up as ''.
    const std::string json = Extensions::JSONExtensions::ToJSONString(engine::ValueList{text}).value_or("[\"\"]");
    std::string quoted = "'";
    for (const char c : json.substr(2, json.size() - 4)) quoted += c == '\'' ? "\\u0027" : std::string(1, c);
    return quoted + "'";
}

// The map sorts by name, so event=buy and data=5 are listed as "[data: 5][event: buy]".
std::string Listed(const IWebViewMessage::Data& parameters) {
    std::string list;
    for (const auto& [name, value] : parameters) list += "[" + name + ": " + value + "]";
    return list;
}

ScriptHandler LogsResult(const engine::Tracked& owner) {
    return {owner, [](const ScriptResult& result) {
                CoreLogger::WebView().Info()("EvalJavaScript complete, resultCode: '{0}'", result.resultCode);
            }};
}

}  // namespace

// What every platform does

GenericWebViewInteraction::GenericWebViewInteraction(IWidgetWebView& widget) : widget_(&widget) {
    // Taken out before it is added, so that the chain holds this handler once and no message is
    // handled twice.
    const auto handler = PageMessageHandler::Of<&GenericWebViewInteraction::OnMessage>(this);
    widget.OnMessageReceived.Remove(handler);
    widget.OnMessageReceived += handler;
}

void GenericWebViewInteraction::Destroy() {
    initialized_ = false;
    callbacks_.clear();
    // The widget may be gone before the interaction, and then there is no chain left to leave.
    if (widget_) widget_->OnMessageReceived.Remove(PageMessageHandler::Of<&GenericWebViewInteraction::OnMessage>(this));
}

void GenericWebViewInteraction::OnMessage(const std::string&, const IWebViewMessage::Data& parameters) {
    const auto event = parameters.find("event");
    if (event == parameters.end()) {
        CoreLogger::WebView().Warning()("Ignoring invalid message without event on the parameters");
        return;
    }
    const engine::Ref<GenericWebViewInteraction> self(this);  // a handler may end this
    try {
        // Asked first, so that the list of parameters isn't put together when nobody logs it.
        if (CoreLogger::WebView().IsEnabled())
            CoreLogger::WebView().Info()(
                "Handling message from webview: event '{0}', params: '{1}' , initialized: '{2}'", event->second,
                Listed(parameters), initialized_);
        // The data is JSON within the parameter: event=buy with data={"id":5} becomes
        // Process("buy", {id: 5}). Missing data and data that isn't JSON both arrive as an empty
        // table.
        const auto data = parameters.find("data");
        Process(event->second,
                data == parameters.end()
                    ? engine::Table()
                    : Extensions::JSONExtensions::FromJSONString(data->second).value_or(engine::Table()));
    } catch (...) {
        CoreLogger::WebView().Error()("ExceptionOccurred while processing message from webview: {0}",
                                      std::current_exception());
    }
    // Also reached when a handler has thrown, so that one bad message doesn't hold up those behind
    // it. If the handler has ended this object, no member may be touched any more.
    if (self) AskForNextMessage();
}

void GenericWebViewInteraction::Process(const std::string& eventUid, const engine::Table& data) {
    // "loadFinished" and "eval" are taken here first, so a callback subscribed under either name
    // isn't called. Other events without a callback are passed over silently.
    if (eventUid == "loadFinished") {
        initialized_ = true;
    } else if (eventUid == "eval") {
        ProcessEvalMessage(data);
    } else if (const auto found = callbacks_.find(eventUid); found != callbacks_.end()) {
        // A copy, because the callback may subscribe the same event again or call Destroy, and
        // both would end the one in the map while it runs.
        const EventCallback callback = found->second;
        callback(eventUid, data);
    }
}

// With KwWebview

NativeWebViewInteraction::NativeWebViewInteraction(IWidgetWebView& widget) : GenericWebViewInteraction(widget) {
    CoreLogger::WebView().Debug()("Attaching To Webview");
    widget.OnWebViewShouldClose += SDK::WebView::ShouldCloseDelegate::Of<&NativeWebViewInteraction::Detach>(this);
}

void NativeWebViewInteraction::SendEvent(const std::string& eventUid, const engine::Table& data,
                                         Completed onCompleted) {
    const auto json = Extensions::JSONExtensions::ToJSONString(data);
    if (!json) {
        CoreLogger::WebView().Error()("The event '{0}' holds what a page can't read", eventUid);
        return onCompleted(false);
    }
    // The data goes in as a literal and the name by Quote: for "balance" with 500 coins the page
    // runs var data = {"coins":500}; KwWebview.receive('balance', data).
    RunJavascript(eventUid, " var data = " + *json + "; KwWebview.receive(" + Quote(eventUid) + ", data)",
                  std::move(onCompleted));
}

std::string NativeWebViewInteraction::RunJavascript(const std::string& name, const std::string& code,
                                                    Completed onCompleted) {
    if (!Widget() || !Widget()->IsInitialized()) {
        CoreLogger::WebView().Error()("The webview isn't ready for '{0}'", name);
        onCompleted(false);  // nobody else would ever answer
        return {};
    }
    const std::string zoneId = KestrowLib::StringUtils::NewGuid();
    CoreLogger::WebView().Debug()("Trying to run JS: {0}", name);
    // Stored before the script starts, as its answer may come while EvaluateJavascript is still
    // running and has to find the zone.
    zones_[zoneId] = std::move(onCompleted);
    try {
        Widget()->EvaluateJavascript("KwWebview.eval(function () { " + code + " }, '" + zoneId + "')",
                                     {*this, [this, zoneId](const ScriptResult& result) {
                                          // A "0" only says that the script ran. The zone then
                                          // stays open until the page sends "eval" with this id,
                                          // which leads to ProcessEvalMessage.
                                          LogsResult (*this)(result);
                                          // A page without that script, or one that broke, won't answer.
                                          if (result.resultCode != "0" && zones_.contains(zoneId))
                                              RunZoneCallback(zoneId, false);
                                      }});
    } catch (...) {
        CoreLogger::WebView().Fatal(std::current_exception())("Failed to run javascript for zone '{0}'", zoneId);
        // Does nothing if the zone has been answered already. The id returned below then belongs
        // to a zone that is closed.
        RunZoneCallback(zoneId, false);
    }
    return zoneId;
}

void NativeWebViewInteraction::ProcessEvalMessage(const engine::Table& data) {
    using Extensions::HashtableExtensions::Get;
    // A missing status counts as "OK"; any other text answers the zone with false.
    const std::string status = Get(data, "status", std::string("OK")), message = Get(data, "message", std::string());
    const std::string zoneId = Get(data, "zoneId", std::string());
    CoreLogger::WebView().Info()("ProcessEvalMessage status: {0}", status);
    // An id may be unknown because its zone was answered before or dropped by Detach; then there
    // is only the log entry.
    if (zones_.contains(zoneId)) return RunZoneCallback(zoneId, status == "OK");
    CoreLogger::WebView().Error()("ProcessEvalMessage no callback on zone '{0}'. status: '{1}' message: '{2}'", zoneId,
                                  status, message);
}

void NativeWebViewInteraction::RunZoneCallback(const std::string& zoneId, bool success) {
    // Taken out before the call, so that a second answer finds nothing. The extracted node keeps
    // the callback alive even if it sends further events or the map is cleared meanwhile.
    const auto zone = zones_.extract(zoneId);
    if (!zone) return;
    try {
        zone.mapped()(bool(success));
    } catch (...) {
        CoreLogger::WebView().Fatal(std::current_exception())("Failed to run callback for zone '{0}'", zoneId);
    }
}

void NativeWebViewInteraction::AskForNextMessage() {
    // The handler that has just run may have ended the widget.
    if (Widget()) Widget()->EvaluateJavascript("KwWebview.nextMessageOnQueue();", LogsResult(*this));
}

// Sits in the closing chain to learn of the end, not to decide on it, and so agrees every time.
// Callbacks still waiting are dropped uncalled. Removing itself in the middle of the round works
// because the chain loops over a copy.
bool NativeWebViewInteraction::Detach(SDK::WebView::IWebViewClient&) {
    CoreLogger::WebView().Debug()("Detaching From Webview");
    zones_.clear();
    if (Widget())
        Widget()->OnWebViewShouldClose.Remove(
            SDK::WebView::ShouldCloseDelegate::Of<&NativeWebViewInteraction::Detach>(this));
    return true;
}

}  // namespace Kestrow::SDK::Services::WebView
