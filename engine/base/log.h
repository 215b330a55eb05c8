#pragma once

#include <functional>
#include <string>

namespace engine {

enum class LogKind { Log, Warning, Error, Exception };

/// What the engine has to say. The console takes it over as soon as it exists; before that it goes to the error output.
void Log(LogKind kind, const std::string& text);
inline void LogWarning(const std::string& text) { Log(LogKind::Warning, text); }
inline void LogError(const std::string& text) { Log(LogKind::Error, text); }
inline void LogException(const std::string& text) { Log(LogKind::Exception, text); }

/// The former one is returned, so that a test can put it back.
using LogSink = std::function<void(LogKind, const std::string&)>;
LogSink SetLogSink(LogSink sink);

}  // namespace engine
