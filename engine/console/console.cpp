#include "engine/console/console.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <vector>

#include "engine/console/call_stack.h"
#include "engine/console/exception_text.h"
#include "engine/console/redaction.h"

namespace engine {

struct ConsoleListenerEntry {
    explicit ConsoleListenerEntry(ConsoleListener::Function function) : hear(std::move(function)) {}

    std::recursive_mutex gate;  // recursive: a listener may end itself inside its own call
    ConsoleListener::Function hear;
    bool ended = false;
};

namespace {

struct Listeners {
    std::mutex lock;
    std::vector<std::shared_ptr<ConsoleListenerEntry>> entries;

    static Listeners& Instance() {
        static Listeners listeners;
        return listeners;
    }
    std::vector<std::shared_ptr<ConsoleListenerEntry>> Present() {
        const std::lock_guard guard(lock);
        return entries;
    }
};

std::atomic<bool> terminalOutput = true;

void Print(const ConsoleMessage& message) {
    if (terminalOutput) std::fprintf(stderr, "[%s] %s\n", NameOf(message.kind).data(), message.text.c_str());
}

void Notify(const ConsoleMessage& message) {
    thread_local bool notifying = false;
    if (notifying) return;
    notifying = true;
    for (const auto& entry : Listeners::Instance().Present()) {
        const std::lock_guard guard(entry->gate);
        if (entry->ended) continue;
        try {
            entry->hear(message);
        } catch (...) {
            std::fprintf(stderr, "A console listener failed: %s\n", ExceptionText(std::current_exception()).c_str());
        }
    }
    notifying = false;
}

}  // namespace

std::string_view NameOf(LogKind kind) {
    static constexpr std::string_view names[] = {"Log", "Warning", "Error", "Assert", "Exception"};
    return names[int(kind)];
}

[[gnu::noinline]] void Log(LogKind kind, std::string text, const Tracked* context) {
    MaskSecrets(text);
    const ConsoleMessage message{kind, text, context, __builtin_return_address(0)};
    Print(message);
    Notify(message);
}

void LogException(const std::exception_ptr& error, const Tracked* context) {
    Log(LogKind::Exception, ExceptionText(error), context);
}

std::string ConsoleMessage::StackText() const { return CurrentStackText(caller); }

ConsoleListener::ConsoleListener(Function hear) : entry_(std::make_shared<ConsoleListenerEntry>(std::move(hear))) {
    Listeners& listeners = Listeners::Instance();
    const std::lock_guard guard(listeners.lock);
    listeners.entries.push_back(entry_);
}

ConsoleListener::~ConsoleListener() {
    {
        Listeners& listeners = Listeners::Instance();
        const std::lock_guard guard(listeners.lock);
        std::erase(listeners.entries, entry_);
    }
    const std::lock_guard guard(entry_->gate);
    entry_->ended = true;
}

bool SetTerminalOutput(bool on) { return terminalOutput.exchange(on); }

}  // namespace engine
