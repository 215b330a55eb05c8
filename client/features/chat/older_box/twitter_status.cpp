#include "client/features/chat/older_box/twitter_status.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/culture/unicode.h"

namespace KestrowLib::Model::Twitter {
namespace {

using Kestrow::SDK::Extensions::StringExtensions::ReplaceAll;

constexpr const char* Site = "https://twitter.com/";
constexpr const char* SizeNames[] = {"thumb", "small", "medium", "large"};

template <class Entity>
void AddAll(const ServerArray& source, std::vector<std::shared_ptr<TwitterEntity>>& entities) {
    for (std::size_t i = 0; i < source.Size(); ++i)
        entities.push_back(std::make_shared<Entity>(Entity::CreateOrEmpty(source.GetObject(i))));
}

}  // namespace

std::string TwitterEntity::Replace(const std::string& text) const { return ReplaceAll(text, Text); }

void TwitterMediaSize::UpdateObject(const ServerObject& source) {
    Width = source.GetInt("width", 0);
    Height = source.GetInt("height", 0);
    AspectRation = Height < 1 ? 0 : float(Width) / float(Height);
}

// Pictures

void TwitterMediaEntity::UpdateObject(const ServerObject& source) {
    constexpr std::string_view types[] = {"photo", "video", "animated_gif"};
    Text = source.GetString("text");
    Url = source.GetString("mediaURLHttps");
    Type = MediaEntityType(std::ranges::find(types, source.GetString("type")) - types);
    source.Read("sizes", Sizes);
    BestSize.reset();
    if (Sizes.size() != std::size(SizeNames))
        return KWLog::E(CommonLogCategories::Chat)("A picture has {0} sizes, not {1}", int(Sizes.size()),
                                                   int(std::size(SizeNames)));
    for (std::size_t i = 0; i < Sizes.size(); ++i) Sizes[i].Type = TwitterMediaSize::TwitterMediaSizeType(i);
}

std::string TwitterMediaEntity::GetRemoteResource() const {
    return Url + ":" + SizeNames[std::size_t(BestSize.value_or(TwitterMediaSize()).Type)];
}

bool TwitterMediaEntity::CalcBestSize(float width) {
    const auto nearest = std::ranges::min_element(
        Sizes, {}, [width](const TwitterMediaSize& size) { return std::abs(float(size.Width) - width); });
    if (nearest == Sizes.end()) return false;
    BestSize = *nearest;
    return true;
}

// Links

void TwitterURLEntity::UpdateObject(const ServerObject& source) {
    Text = source.GetString("text");
    Url = source.GetString("expandedURL");
    DisplayUrl = source.GetString("displayURL");
    if (DisplayUrl != Url) DisplayUrl += "...";
    const std::string folded = engine::FoldCase(Url);
    const bool isImage = folded.ends_with(".jpg") || folded.ends_with(".png");
    Type = isImage ? URLEntityType::Image : URLEntityType::Unknown;
}

std::string TwitterURLEntity::Replace(const std::string& text) const { return ReplaceAll(text, Text, DisplayUrl); }

// The whole

void TwitterUser::UpdateObject(const ServerObject& source) {
    ScreenName = source.GetString("screenName");
    ProfileImageURL = source.GetString("profileImageURL");
    DisplayName = "@" + ScreenName;
}

void TwitterStatus::UpdateObject(const ServerObject& source) {
    ID = source.GetLong("id", -1);
    RawText = source.GetString("text");
    source.Read("user", User);
    Entities.clear();
    AddAll<TwitterMediaEntity>(source.GetCollection("mediaEntities"), Entities);
    AddAll<TwitterURLEntity>(source.GetCollection("urlEntities"), Entities);
}

std::string TwitterStatus::GetText() const {
    std::string text = RawText;
    for (const auto& entity : Entities) text = entity->Replace(text);
    return std::string(engine::Trim(text));
}

std::shared_ptr<TwitterEntity> TwitterStatus::GetFirstValidEntity() const {
    const auto found = std::ranges::find_if(Entities, [](const auto& entity) { return entity->IsValid(); });
    return found == Entities.end() ? nullptr : *found;
}

std::string TwitterStatus::GetStatusURL() const { return Site + User.ScreenName + "/status/" + std::to_string(ID); }

}  // namespace KestrowLib::Model::Twitter
