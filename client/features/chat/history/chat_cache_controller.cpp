#include "client/features/chat/history/chat_cache_controller.h"

#include <algorithm>
#include <filesystem>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/path_utils.h"
#include "client/screens/content/downloads/cache_controller.h"
#include "engine/app/application.h"
#include "engine/culture/number_text.h"
#include "engine/files/files.h"

namespace KestrowLib {
namespace {

using namespace Chat::Cache;

constexpr std::int32_t MostPages = 50;  ///< of all talks together

std::string PathOf(std::initializer_list<std::string> parts) {
    std::string path = Utils::CombinePaths({CacheController::GetDownloadBasePath(), "chat"});
    for (const std::string& part : parts) path = Utils::CombinePaths({path, part});
    return path;
}
std::string ListPath() { return PathOf({"chatsDescriptor.json"}); }
/// Beside the talks, which are gone as soon as their player is.
std::string UnreadPath(std::int64_t player) {
    return Utils::CombinePaths({CacheController::GetDownloadBasePath(), "unread." + std::to_string(player) + ".json"});
}
/// Where earlier versions kept it, for the owner of the talks.
std::string FormerUnreadPath() { return PathOf({"unread.json"}); }
std::string TalkPath(std::int64_t partner) { return PathOf({std::to_string(partner)}); }
std::string DescriptorPath(std::int64_t partner) { return PathOf({std::to_string(partner), "chatDescriptor.json"}); }
std::string PagePath(std::int64_t partner, std::int32_t page, const char* ending) {
    const std::string name = std::to_string(page);
    return PathOf({std::to_string(partner), name, name + ending});
}

template <class Record>
Record Read(const std::string& path) {
    const engine::Table file = CacheController::LoadDescriptor(path);
    const auto* const meta = file["meta"].If<engine::Table>();
    return Record::template CreateOrNull<Record>(meta ? *meta : engine::Table(), true);
}

template <class Record>
bool Write(const Record& record, const std::string& path) {
    return CacheController::SaveDescriptor(record.ToHash(true, true), path);
}

bool Delete(const std::string& path) {
    const auto problem = engine::Remove(path);
    if (problem) KWLog::E(CommonLogCategories::ChatCacheController)("A past talk can't be removed: {0}", *problem);
    return !problem;
}

std::int64_t TimeOf(const ChatMessageItemPtr& item) { return item->ChatMessageItemData().TimeStamp; }

}  // namespace

ChatCacheController& ChatCacheController::Current() {
    return engine::Application::Current().Get<ChatCacheController>();
}

// Whose they are

std::optional<ChatsDescriptor> ChatCacheController::OpenStore() {
    const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
    if (player == 0) return {};
    auto store = Read<ChatsDescriptor>(ListPath());
    if (store.Owner == player) return store;
    Forget();
    store = {};
    store.Owner = player;
    if (!CacheController::CreateDirectory(PathOf({}))) return {};
    std::error_code ignored;
    std::filesystem::permissions(PathOf({}), std::filesystem::perms::owner_all, ignored);
    if (!Write(store, ListPath())) return {};
    return store;
}

void ChatCacheController::Forget() {
    CleanChatBuffer();
    Delete(PathOf({}));
}

// Reading

ChatCacheController::Talk& ChatCacheController::Load(std::int64_t partner) {
    if (talk_.partner == partner) return talk_;
    talk_ = {partner, Read<ChatDescriptorMeta>(DescriptorPath(partner)), {}};
    for (const std::int32_t index : talk_.descriptor.PageList) {
        const auto summary = Read<ChatPageResumeMeta>(PagePath(partner, index, ".json"));
        talk_.pages.insert(talk_.pages.begin(), {index, summary.SortedMessages, {}});
    }
    return talk_;
}

bool ChatCacheController::LoadItems(std::int64_t partner, Page& page) {
    if (page.items.size() == page.times.size()) return true;
    page.items.clear();
    const auto content = Read<ChatContentMeta>(PagePath(partner, page.index, "content.json"));
    for (const std::int64_t time : page.times) {
        const auto* const record = content.Messages[std::to_string(time)].If<engine::Table>();
        const ChatMessageItemPtr item = record ? ChatMessageItemFactory::Create(*record) : nullptr;
        if (!item) return false;
        page.items.push_back(item);
    }
    return true;
}

std::int64_t ChatCacheController::NewestMessage(std::int64_t partner) {
    return OpenStore() ? Load(partner).descriptor.Start : -1;
}

std::optional<ChatMessageItems> ChatCacheController::GetMessages(std::int64_t partner, std::int64_t start,
                                                                 std::int32_t amount, bool backward) {
    if (amount < 1 || !OpenStore()) return {};
    Talk& talk = Load(partner);
    std::vector<std::pair<Page*, std::size_t>> places;
    for (Page& page : talk.pages)
        for (std::size_t i = 0; i < page.times.size(); ++i) places.emplace_back(&page, i);
    const auto isStart = [&](const auto& place) { return place.first->times[place.second] == start; };
    const auto found = start == -1 ? places.end() : std::ranges::find_if(places, isStart);
    if (start != -1 && found == places.end()) return {};
    const auto first = backward ? found - std::min<std::ptrdiff_t>(amount, found - places.begin())
                                : found + (found == places.end() ? 0 : 1);
    const auto last = backward ? found : first + std::min<std::ptrdiff_t>(amount, places.end() - first);
    if (last - first != amount) return {};
    ChatMessageItems items;
    for (auto place = first; place != last; ++place) {
        if (!LoadItems(partner, *place->first)) return {};
        items.push_back(place->first->items[place->second]);
    }
    return items;
}

// Writing

void ChatCacheController::WriteMessages(std::int64_t partner, const ChatMessageItems& messages,
                                        const Request& request) {
    auto store = messages.empty() || partner < 1 ? std::nullopt : OpenStore();
    if (!store) return;
    ChatMessageItems sorted = messages;
    std::ranges::stable_sort(sorted, {}, TimeOf);
    const auto repeated = std::ranges::unique(sorted, {}, TimeOf);
    sorted.erase(repeated.begin(), repeated.end());

    // The newest lines, however few, that don't reach back to those which are kept: nobody has seen what lies between.
    const bool isNewestPage = request.from == -1 && request.until == -1;
    const std::int64_t keptUntil = Load(partner).descriptor.Start;
    if (isNewestPage && keptUntil != -1 && TimeOf(sorted.front()) > keptUntil) {
        if (!Delete(TalkPath(partner))) return;
        CleanChatBuffer();
    }
    Talk& talk = Load(partner);
    const ChatDescriptorMeta& known = talk.descriptor;
    ChatMessageItems fresh = sorted;
    std::erase_if(fresh, [&](const auto& item) { return known.Start != -1 && TimeOf(item) <= known.Start; });
    const bool isNewest = !fresh.empty();
    if (!isNewest) {
        fresh = sorted;
        std::erase_if(fresh, [&](const auto& item) { return TimeOf(item) >= known.End; });
    }
    const bool touches = known.Start == -1 ||
                         (isNewest ? request.from <= known.Start : request.until == -1 || request.until >= known.End);
    if (fresh.empty() || !touches || !WritePage(talk, fresh, isNewest)) return;

    auto entry = std::ranges::find(store->Chats, partner, &ChatInfo::Id);
    if (entry == store->Chats.end()) entry = store->Chats.insert(entry, ChatInfo());
    entry->Id = partner;
    entry->Pages = std::int32_t(talk.pages.size());
    entry->LastUpdate = TimeUtils::CurrentTimeMillis() / 1000;
    KeepLimit(*store);
    Write(*store, ListPath());
}

/// The page is there before anything names it: a program that is ended in between has lost nothing but the page.
bool ChatCacheController::WritePage(Talk& talk, const ChatMessageItems& messages, bool isNewest) {
    Page page{talk.descriptor.PageIndex, {}, messages};
    ChatContentMeta content;
    for (const ChatMessageItemPtr& item : messages) {
        page.times.push_back(TimeOf(item));
        content.Messages.Set(std::to_string(TimeOf(item)), item->ChatMessageItemData().ToHash(true));
    }
    ChatPageResumeMeta summary;
    summary.Start = page.times.back();
    summary.End = page.times.front();
    summary.SortedMessages = page.times;

    ChatDescriptorMeta next = talk.descriptor;
    next.PageList.insert(isNewest ? next.PageList.begin() : next.PageList.end(), page.index);
    next.PageAmount = std::int32_t(next.PageList.size());
    next.PageIndex = page.index + 1;
    next.Start = std::max(next.Start, summary.Start);
    next.End = next.End == -1 ? summary.End : std::min(next.End, summary.End);

    const bool isWritten =
        CacheController::CreateDirectory(PathOf({std::to_string(talk.partner), std::to_string(page.index)})) &&
        Write(content, PagePath(talk.partner, page.index, "content.json")) &&
        Write(summary, PagePath(talk.partner, page.index, ".json")) && Write(next, DescriptorPath(talk.partner));
    if (!isWritten) return false;
    talk.descriptor = next;
    talk.pages.insert(isNewest ? talk.pages.end() : talk.pages.begin(), std::move(page));
    return true;
}

// What isn't read

ChatCacheController::Unread ChatCacheController::LoadUnread() {
    const auto store = OpenStore();
    if (!store) return {};
    const std::string path = UnreadPath(store->Owner);
    const auto kept = Read<UnreadMeta>(engine::FileExists(path) ? path : FormerUnreadPath());
    Unread unread{{}, kept.HeardUntil};
    for (const auto& [partner, count] : kept.Messages)
        if (const auto account = engine::ParseInt64(partner)) unread.unread[*account] = int(count.ToInt64());
    return unread;
}

void ChatCacheController::SaveUnread(const Unread& unread) {
    const auto store = OpenStore();
    if (!store) return;
    UnreadMeta meta;
    meta.HeardUntil = unread.heardUntil;
    for (const auto& [partner, count] : unread.unread) meta.Messages.Set(std::to_string(partner), std::int32_t(count));
    Write(meta, UnreadPath(store->Owner));
}

// Only so much

void ChatCacheController::KeepLimit(ChatsDescriptor& store) {
    const auto count = [&] {
        std::int32_t pages = 0;
        for (const ChatInfo& chat : store.Chats) pages += std::max(0, chat.Pages);
        return pages;
    };
    while (count() > MostPages) {
        const auto oldest = std::ranges::min_element(store.Chats, {}, &ChatInfo::LastUpdate);
        const bool isDeleted = DeleteLastPage(oldest->Id);
        if (!isDeleted || --oldest->Pages < 1) store.Chats.erase(oldest);
    }
}

bool ChatCacheController::DeleteLastPage(std::int64_t partner) {
    auto descriptor = Read<ChatDescriptorMeta>(DescriptorPath(partner));
    if (talk_.partner == partner) CleanChatBuffer();
    if (descriptor.PageList.empty()) return false;
    const std::int32_t last = descriptor.PageList.back();
    descriptor.PageList.pop_back();
    if (descriptor.PageList.empty()) return Delete(TalkPath(partner));
    descriptor.PageAmount = std::int32_t(descriptor.PageList.size());
    descriptor.End = Read<ChatPageResumeMeta>(PagePath(partner, descriptor.PageList.back(), ".json")).End;
    return Write(descriptor, DescriptorPath(partner)) &&
           Delete(PathOf({std::to_string(partner), std::to_string(last)}));
}

}  // namespace KestrowLib
