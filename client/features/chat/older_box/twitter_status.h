#pragma once

#include "client/servers/net/records/server_object_wrapper.h"

/// What the accounts of the house write elsewhere, as the game server passes it on: "twitter.status".
namespace KestrowLib::Model::Twitter {

/// Something within the text: a picture, or a link.
struct TwitterEntity {
    std::string Text;  ///< as it stands there

    virtual ~TwitterEntity() = default;
    /// The text as people read it.
    virtual std::string Replace(const std::string& text) const;
    /// The entry can be shown.
    virtual bool IsValid() const { return !Text.empty(); }
    /// The picture's address.
    virtual std::string GetRemoteResource() const { return {}; }
};

struct TwitterMediaSize : ServerObjectWrapper<TwitterMediaSize> {
    enum class TwitterMediaSizeType : std::int32_t { thumb, small, medium, large };

    std::int32_t Width = 0, Height = 0;  ///< in pixels
    TwitterMediaSizeType Type = TwitterMediaSizeType::medium;
    float AspectRation = 0;  ///< of the width to the height

    void UpdateObject(const ServerObject& source);
};

struct TwitterMediaEntity : ServerObjectWrapper<TwitterMediaEntity, TwitterEntity> {
    enum class MediaEntityType : std::int32_t { Photo, Video, Gif, Unknown };

    std::string Url;
    MediaEntityType Type = MediaEntityType::Unknown;
    std::vector<TwitterMediaSize> Sizes;
    std::optional<TwitterMediaSize> BestSize;

    void UpdateObject(const ServerObject& source);
    bool IsValid() const override { return TwitterEntity::IsValid() && Type == MediaEntityType::Photo; }
    /// In the best size, once that has been chosen.
    std::string GetRemoteResource() const override;
    /// Chooses the size that comes nearest to the width. False when there are none.
    bool CalcBestSize(float width);
};

struct TwitterURLEntity : ServerObjectWrapper<TwitterURLEntity, TwitterEntity> {
    enum class URLEntityType : std::int32_t { Image, Unknown };

    std::string Url, DisplayUrl;
    URLEntityType Type = URLEntityType::Unknown;

    void UpdateObject(const ServerObject& source);
    /// The address in its short form.
    std::string Replace(const std::string& text) const override;
    bool IsValid() const override { return TwitterEntity::IsValid() && Type == URLEntityType::Image; }
    std::string GetRemoteResource() const override { return Url; }
};

struct TwitterUser : ServerObjectWrapper<TwitterUser> {
    std::string ScreenName, ProfileImageURL;
    std::string DisplayName;  ///< "@" and the name

    void UpdateObject(const ServerObject& source);
};

struct TwitterStatus : ServerObjectWrapper<TwitterStatus> {
    std::int64_t ID = -1;
    std::string RawText;
    TwitterUser User;
    std::vector<std::shared_ptr<TwitterEntity>> Entities;  ///< the pictures first

    void UpdateObject(const ServerObject& source);
    /// For people: without the names of pictures, with short links.
    std::string GetText() const;
    std::shared_ptr<TwitterEntity> GetFirstValidEntity() const;
    /// The page with it.
    std::string GetStatusURL() const;
};

}  // namespace KestrowLib::Model::Twitter
