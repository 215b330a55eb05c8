/*
 * Parses JSON text and hands out the root only when it has the wanted type. Both public functions
 * share one template and differ in the type they ask for.
 */
#include "client/base/util/json/json_extensions.h"

namespace Kestrow::SDK::Extensions::JSONExtensions {
namespace {

template <class T>
std::optional<T> Parse(std::string_view text) {
    auto value = engine::ParseJson(text, engine::JsonNumbers::Doubles);
    // A failed parse and a root of another type both end as null here, so "[1]" asked for as a
    // table gives nothing.
    T* held = value ? value->If<T>() : nullptr;
    return held ? std::optional<T>(std::move(*held)) : std::nullopt;
}

}  // namespace

std::optional<engine::Table> FromJSONString(std::string_view text) { return Parse<engine::Table>(text); }
std::optional<engine::ValueList> ArrayFromJSONString(std::string_view text) { return Parse<engine::ValueList>(text); }

}  // namespace Kestrow::SDK::Extensions::JSONExtensions
