#include "engine/files/preferences.h"

#include <cerrno>
#include <cstdio>
#include <cstring>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/data/json.h"

namespace engine {

FileProblem SetFileAside(const std::string& path) {
    if (std::rename(path.c_str(), (path + ".unreadable").c_str()) == 0 || errno == ENOENT) return {};
    return path + ": " + std::strerror(errno);
}

Preferences::Preferences() : path_(Application::Current().Settings().data + "/preferences.json") {
    FileProblem problem;
    const auto text = ReadTextFile(path_, &problem);
    if (!text && !problem) return;
    auto read = text ? ParseJson(*text) : std::nullopt;
    if (Table* entries = read ? read->If<Table>() : nullptr) {
        entries_ = std::move(*entries);
        return;
    }
    LogError("The preferences can't be read and start anew. " + problem.value_or("They are no JSON object."));
    if (const auto left = SetFileAside(path_)) LogError("They can't be kept beside the new ones: " + *left);
}

std::string Preferences::GetText(std::string_view key, std::string defaultValue) const {
    const auto* text = entries_[key].If<std::string>();
    return text ? *text : defaultValue;
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t defaultValue) const {
    const Value& value = entries_[key];
    return value.IsInteger() ? std::int32_t(value.ToInt64()) : defaultValue;
}

void Preferences::Store(std::string_view key, Value value) {
    const Value* present = entries_.Find(key);
    if (present && *present == value) return;
    entries_.Set(key, std::move(value));
    isChanged_ = true;
}

void Preferences::Delete(std::string_view key) {
    if (entries_.Remove(key)) isChanged_ = true;
}

void Preferences::DeleteAll() {
    isChanged_ |= !entries_.IsEmpty();
    entries_.Clear();
}

FileProblem Preferences::Save() {
    if (!isChanged_) return {};
    FileProblem problem = MakeFolders(Application::Current().Settings().data);
    if (!problem) problem = ReplaceFile(path_, WriteJson(entries_).value());
    isChanged_ = problem.has_value();
    return problem;
}

}  // namespace engine
