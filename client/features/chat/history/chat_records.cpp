#include "client/features/chat/history/chat_records.h"

namespace KestrowLib::Chat::Cache {

void ChatInfo::Describe(ClassBuilder<ChatInfo>& type) {
    type.Field("lastupdate", &ChatInfo::LastUpdate).Field("pages", &ChatInfo::Pages).Field("id", &ChatInfo::Id);
}

void ChatsDescriptor::Describe(ClassBuilder<ChatsDescriptor>& type) {
    type.Field("owner", &ChatsDescriptor::Owner).Field("chats", &ChatsDescriptor::Chats);
}

void UnreadMeta::Describe(ClassBuilder<UnreadMeta>& type) {
    type.Field("messages", &UnreadMeta::Messages).Field("heard_until", &UnreadMeta::HeardUntil);
}

void ChatDescriptorMeta::Describe(ClassBuilder<ChatDescriptorMeta>& type) {
    type.Field("pageindex", &ChatDescriptorMeta::PageIndex)
        .Field("pageamount", &ChatDescriptorMeta::PageAmount)
        .Field("start", &ChatDescriptorMeta::Start)
        .Field("end", &ChatDescriptorMeta::End)
        .Field("pagelist", &ChatDescriptorMeta::PageList);
}

void ChatPageResumeMeta::Describe(ClassBuilder<ChatPageResumeMeta>& type) {
    type.Field("start", &ChatPageResumeMeta::Start)
        .Field("end", &ChatPageResumeMeta::End)
        .Field("sortedmessages", &ChatPageResumeMeta::SortedMessages);
}

/// The name of the entry is that of earlier versions.
void ChatContentMeta::Describe(ClassBuilder<ChatContentMeta>& type) { type.Field("start", &ChatContentMeta::Messages); }

}  // namespace KestrowLib::Chat::Cache
