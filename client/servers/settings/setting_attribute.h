#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/types/type.h"

namespace KestrowLib {

/// On a settings group: where its values are stored and whether they follow the player.
///   type.With(NameAttribute("audio")).With(SettingAttribute(true))
struct SettingAttribute : engine::Attribute {
    static constexpr const char* DEFAULT_BUCKET = "prefs";
    static constexpr char VERSION_SEPARATOR = '#';
    static constexpr int REMOTE_SETTINGS_VERSION = 2;

    explicit SettingAttribute(bool isRemote = false, std::optional<std::string> bucket = {}, std::string source = {})
        : IsRemote(isRemote), Bucket(bucket.value_or(DEFAULT_BUCKET)), Source(std::move(source)) {
        if (isRemote) Bucket += VERSION_SEPARATOR + std::to_string(REMOTE_SETTINGS_VERSION);
    }

    /// "prefs" for "prefs#2".
    static std::string BucketWithoutVersion(std::string_view bucket) {
        return std::string(bucket.substr(0, bucket.find(VERSION_SEPARATOR)));
    }
    bool HasSource() const { return !Source.empty(); }

    bool IsRemote;       ///< kept in step with the backend
    std::string Bucket;  ///< what is stored and synchronised as one
    std::string Source;  ///< name or address of the table that fills a server group; empty: the global properties
};

}  // namespace KestrowLib
