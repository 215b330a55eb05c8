#include "engine/console/call_stack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <unwind.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <mutex>
#include <string_view>
#include <unordered_map>

namespace engine {
namespace {

constexpr std::size_t DeepestCall = 64;

struct Calls {
    const void* from;
    std::size_t most;
    std::array<const void*, DeepestCall> places;
    std::size_t count = 0;
    std::size_t first = 1;  ///< behind the function that asks
    std::size_t end = from ? DeepestCall : first + most;
};

/// Each step costs much: none is taken beyond the last call that is wanted.
_Unwind_Reason_Code AddCall(_Unwind_Context* context, void* into) {
    Calls& calls = *static_cast<Calls*>(into);
    const void* const place = reinterpret_cast<const void*>(_Unwind_GetIP(context));
    if (place == calls.from && calls.end == DeepestCall) {
        calls.first = calls.count;
        calls.end = std::min(calls.first + calls.most, DeepestCall);
    }
    calls.places[calls.count++] = place;
    return calls.count < calls.end ? _URC_NO_REASON : _URC_END_OF_STACK;
}

/// Without result, template arguments and parameters: "Pawn::Move".
std::string ShortName(std::string_view function) {
    std::string name;
    int angles = 0;
    for (const char c : function) {
        const bool isOperator = name.ends_with("operator");
        if (c == '(' && angles == 0 && !name.empty() && !isOperator) break;
        if (c == ' ' && angles == 0 && !isOperator) {
            name.clear();
            continue;
        }
        if (c == '<') ++angles;
        if (angles == 0) name += c;
        if (c == '>') --angles;
    }
    return name;
}

std::string Describe(const void* place) {
    Dl_info info{};
    if (!dladdr(place, &info) || !info.dli_fname) return "?";
    if (info.dli_sname) {
        int status = 0;
        char* readable = abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status);
        std::string name = ShortName(readable ? readable : info.dli_sname);
        std::free(readable);
        return name;
    }
    const std::string_view file = info.dli_fname;
    char offset[24];
    std::snprintf(offset, sizeof offset, "+0x%zx",
                  std::size_t(static_cast<const char*>(place) - static_cast<const char*>(info.dli_fbase)));
    return std::string(file.substr(file.rfind('/') + 1)) + offset;
}

/// Looking a name up walks the whole symbol table, and the same few places log again and again.
std::string NameOfPlace(const void* place) {
    static std::mutex lock;
    static std::unordered_map<const void*, std::string> names;
    const std::lock_guard guard(lock);
    const auto [entry, isNew] = names.try_emplace(place);
    if (isNew) entry->second = Describe(place);
    return entry->second;
}

}  // namespace

std::string CurrentStackText(const void* from, std::size_t most) {
    Calls calls{.from = from, .most = most};
    _Unwind_Backtrace(AddCall, &calls);

    std::string text;
    for (std::size_t i = calls.first; i < calls.count && i < calls.first + most; ++i) {
        if (!text.empty()) text += " < ";
        text += NameOfPlace(calls.places[i]);
    }
    return text;
}

}  // namespace engine
