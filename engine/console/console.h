#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Tracked;

enum class LogKind { Log, Warning, Error, Assert, Exception };
/// "Log", "Warning" …
std::string_view NameOf(LogKind kind);

/// The console: every line that the program, the engine or a library has to say comes through here, from any thread.
/// Secrets are masked before anybody sees the line. `context` is the object that the line is about, if there is one.
void Log(LogKind kind, std::string text, const Tracked* context = nullptr);
inline void Log(std::string text, const Tracked* context = nullptr) { Log(LogKind::Log, std::move(text), context); }
inline void LogWarning(std::string text, const Tracked* context = nullptr) {
    Log(LogKind::Warning, std::move(text), context);
}
inline void LogError(std::string text, const Tracked* context = nullptr) {
    Log(LogKind::Error, std::move(text), context);
}
/// An exception with what caused it: `catch (...) { LogException(std::current_exception()); }`.
void LogException(const std::exception_ptr& error, const Tracked* context = nullptr);
inline void LogException(std::string text, const Tracked* context = nullptr) {
    Log(LogKind::Exception, std::move(text), context);
}

/// What a listener is told. Valid during that call only.
struct ConsoleMessage {
    LogKind kind;
    const std::string& text;
    const Tracked* context;
    const void* caller;  ///< the place in the program that wrote it

    /// The calls that led to the message; worked out only here, since it costs more than the message.
    std::string StackText() const;
};

/// Hears each message on the thread that wrote it, as long as the listener exists; its function is never called by two
/// threads at once. What the function itself logs reaches the terminal only, and what it throws is dropped: a log call
/// never fails.
class ConsoleListener {
public:
    using Function = std::function<void(const ConsoleMessage&)>;

    explicit ConsoleListener(Function hear);
    ~ConsoleListener();
    ConsoleListener(const ConsoleListener&) = delete;

private:
    std::shared_ptr<struct ConsoleListenerEntry> entry_;
};

/// Lines also go to the terminal, unless this is switched off. Answers how it was before.
bool SetTerminalOutput(bool on);

}  // namespace engine
