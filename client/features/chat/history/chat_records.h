#pragma once

#include <cstdint>
#include <vector>

#include "client/base/core/serialization/hashable.h"

// How past talks lie in their files, see ChatCacheController.

namespace KestrowLib::Chat::Cache {

using Kestrow::SDK::Serialization::Record;

/// One talk in the list of all.
struct ChatInfo : Record<ChatInfo> {
    std::int64_t LastUpdate = -1;  ///< when a page was written last, in seconds since 1970
    std::int32_t Pages = -1;
    std::int64_t Id = -1;  ///< the partner's account

    static void Describe(ClassBuilder<ChatInfo>& type);
};

struct ChatsDescriptor : Record<ChatsDescriptor> {
    std::int64_t Owner = 0;  ///< the account whose talks these are
    std::vector<ChatInfo> Chats;

    static void Describe(ClassBuilder<ChatsDescriptor>& type);
};

struct UnreadMeta : Record<UnreadMeta> {
    engine::Table Messages;  ///< how many, by the partner's account
    std::int64_t HeardUntil = 0;

    static void Describe(ClassBuilder<UnreadMeta>& type);
};

/// What there is of one talk, without a gap between its pages.
struct ChatDescriptorMeta : Record<ChatDescriptorMeta> {
    std::int32_t PageIndex = 0;  ///< of the next page: numbers are never used again
    std::int32_t PageAmount = -1;
    std::int64_t Start = -1;             ///< the time of the newest message; -1: there is none
    std::int64_t End = -1;               ///< … of the oldest
    std::vector<std::int32_t> PageList;  ///< the newest first

    static void Describe(ClassBuilder<ChatDescriptorMeta>& type);
};

struct ChatPageResumeMeta : Record<ChatPageResumeMeta> {
    std::int64_t Start = -1, End = -1;
    std::vector<std::int64_t> SortedMessages;  ///< their times, the oldest first

    static void Describe(ClassBuilder<ChatPageResumeMeta>& type);
};

struct ChatContentMeta : Record<ChatContentMeta> {
    engine::Table Messages;  ///< the records by their times

    static void Describe(ClassBuilder<ChatContentMeta>& type);
};

}  // namespace KestrowLib::Chat::Cache
