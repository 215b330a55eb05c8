#include "client/base/util/collections/utils.h"

#include "client/base/core/extensions/value_conversion.h"

namespace KestrowLib::Utils {

std::string ArrayListToString(const engine::ValueList& array) {
    std::string text = "[";
    for (const engine::Value& item : array) {
        const auto* word = item.If<std::string>();
        if (!word) Kestrow::SDK::Extensions::ThrowInvalidCast(item, "a text");
        if (text.size() > 1) text += ", ";
        text += *word;
    }
    return text + "]";
}

}  // namespace KestrowLib::Utils
