#pragma once

#include <string>
#include <string_view>

#include "engine/data/value.h"

/// Files that are kept for the player beside the downloads, such as past chats, each folder with a descriptor of the
/// form {"touched": …, "game_version": …, "meta": what the caller keeps}.
namespace KestrowLib::CacheController {

std::string GetDownloadBasePath();

/// The whole descriptor; an empty table when there is none that can be read.
engine::Table LoadDescriptor(const std::string& path);
/// False when it can't be written; the old one stays then.
bool SaveDescriptor(const engine::Table& meta, const std::string& path);
// The descriptor of the base path itself.

engine::Table LoadCacheDescriptor();
bool SaveCacheDescriptor(const engine::Table& cacheDescriptor);

/// Nothing happens without a table.
void SetKey(engine::Table* table, std::string_view key, engine::Value value);
/// With all that is missing above it. False when it can't be made.
bool CreateDirectory(const std::string& path);

}  // namespace KestrowLib::CacheController
