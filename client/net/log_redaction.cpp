/*
 * Makes copies of server data for the log with the secrets replaced, leaving the originals as they
 * are. The two Redact overloads call each other to reach every depth of objects and arrays.
 */
#include "client/net/log_redaction.h"

#include <algorithm>
#include <string>

#include "engine/culture/unicode.h"

namespace KestrowLib {

// Looks for the words anywhere in the folded name, so "accessToken" and "SessionId" both match.
bool LogRedaction::IsSecret(std::string_view name) {
    static constexpr std::string_view Words[] = {"password", "token", "secret", "session", "authorization", "receipt"};
    const std::string folded = engine::FoldCase(name);
    return std::any_of(std::begin(Words), std::end(Words),
                       [&](std::string_view word) { return folded.find(word) != std::string::npos; });
}

engine::GameServerObject LogRedaction::Redact(const engine::GameServerObject& object) {
    engine::GameServerObject shown;
    // A secret name hides its whole value, even an object or array, without looking inside.
    for (const auto& [key, value] : object) shown.Put(key, IsSecret(key) ? Hidden : Redact(value));
    return shown;
}

engine::GameServerValue LogRedaction::Redact(const engine::GameServerValue& value) {
    if (const auto* object = value.If<engine::GameServerObject>()) return Redact(*object);
    const auto* array = value.If<engine::GameServerArray>();
    if (!array) return value;
    engine::GameServerArray shown;
    for (const auto& item : *array) shown.Add(Redact(item));
    return shown;
}

}  // namespace KestrowLib
