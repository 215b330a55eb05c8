#include "engine/base/log.h"

#include <cstdio>
#include <utility>

namespace engine {
namespace {

LogSink& Sink() {
    static LogSink sink;
    return sink;
}

}  // namespace

void Log(LogKind kind, const std::string& text) {
    if (const LogSink& sink = Sink())
        sink(kind, text);
    else
        std::fprintf(stderr, "%s\n", text.c_str());
}

LogSink SetLogSink(LogSink sink) { return std::exchange(Sink(), std::move(sink)); }

}  // namespace engine
