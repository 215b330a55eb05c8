#include "client/screens/content/pictures/remote_atlas_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/collections/enumerable_ext.h"
#include "engine/data/json.h"
#include "engine/gfx/texture.h"

namespace KestrowLib {
namespace {

using engine::Rect;
using engine::Table;
using engine::Value;
using engine::ValueList;
using engine::Vec2;
using Kestrow::SDK::Diagnostics::CoreLogger;

constexpr int CacheSeconds = 3600;

std::optional<Vec2> ToCorner(const ValueList& corners, std::size_t index) {
    const auto* corner = index < corners.size() ? corners[index].If<Table>() : nullptr;
    if (!corner) return {};
    return Vec2{float((*corner)["x"].ToDouble()), float((*corner)["y"].ToDouble())};
}

/// The place of a sprite in the picture, in pixels from the lower left corner: from the first to the fourth of its
/// corners, each from 0 to 1. Nothing when it doesn't lie within the picture.
std::optional<Rect> ReadPlace(const Table& sprite, Vec2 size) {
    const auto* corners = sprite["uvs"].If<ValueList>();
    const auto low = corners ? ToCorner(*corners, 0) : std::nullopt,
               high = corners ? ToCorner(*corners, 3) : std::nullopt;
    if (!low || !high || low->x < 0 || low->y < 0 || high->x > 1 || high->y > 1) return {};
    if (!(low->x < high->x && low->y < high->y)) return {};
    return Rect{low->x * size.x, low->y * size.y, (high->x - low->x) * size.x, (high->y - low->y) * size.y};
}

std::shared_ptr<const engine::SpriteCollection> ReadAtlas(const Table& description,
                                                          const std::shared_ptr<engine::Texture>& texture) {
    const auto* name = description["collectionName"].If<std::string>();
    const auto atlas = std::make_shared<engine::SpriteCollection>(name ? *name : "");
    const Vec2 size{float(texture->Width()), float(texture->Height())};
    const auto* sprites = description["spriteDefinitions"].If<ValueList>();
    for (const Value& entry : Extensions::EnumerableExt::NullToEmpty(sprites)) {
        const auto* data = entry.If<Table>();
        const auto* spriteName = data ? (*data)["spriteName"].If<std::string>() : nullptr;
        const auto place = spriteName ? ReadPlace(*data, size) : std::nullopt;
        if (!place) {
            CoreLogger::Sprites().Error()("A sprite of the atlas {0} has no name or lies outside", atlas->Name());
            continue;
        }
        const auto sprite = engine::Sprite::Whole(texture, 1);
        sprite->name = *spriteName;
        sprite->rect = *place;
        atlas->Add(sprite);
    }
    return atlas;
}

}  // namespace

engine::Task<> RemoteAtlasManager::LoadRemoteAtlas(std::string remoteAtlasPath, std::string fallbackPath) {
    if (remoteAtlasPath.empty()) co_return;
    const bool isThere = co_await LoadFolder(remoteAtlasPath);
    if (!isThere && !fallbackPath.empty()) co_await LoadFolder(fallbackPath);
}

engine::Task<bool> RemoteAtlasManager::LoadFolder(std::string folder) {
    const std::optional<Table> description = co_await DownloadDescription(folder);
    if (!description) co_return false;  // nobody waits for the picture then, which would be tried for minutes
    const TextureHandle picture = co_await DownloadPicture(folder);
    if (picture.IsValid()) Use(*description, picture);
    co_return picture.IsValid();
}

engine::Task<std::optional<Table>> RemoteAtlasManager::DownloadDescription(std::string folder) {
    auto* const downloads = DownloadController::Instance();
    if (!downloads) co_return std::nullopt;
    engine::CompletionSource<std::optional<Table>> answered;
    const DownloadController::TextCompletion onText(*this, [answered](bool success, const std::string& text) mutable {
        answered.Complete(success ? engine::ParseJsonTable(text) : std::nullopt);
    });
    downloads->DownloadTextFile(folder + "/atlas_data.json", CacheType::ExpireTime, CacheSeconds, onText);
    co_return co_await answered.Task();
}

engine::Task<RemoteAtlasManager::TextureHandle> RemoteAtlasManager::DownloadPicture(std::string folder) {
    auto* const downloads = DownloadController::Instance();
    if (!downloads) co_return TextureHandle();
    engine::CompletionSource<TextureHandle> answered;
    const DownloadController::ImageCompletion onPicture(
        *this, [answered](bool, const TextureHandle& texture) mutable { answered.Complete(texture); });
    downloads->DownloadImage(folder + "/atlas.png", CacheType::ExpireTime, CacheSeconds, onPicture, true);
    co_return co_await answered.Task();
}

void RemoteAtlasManager::Use(const Table& description, const TextureHandle& picture) {
    atlas_ = ReadAtlas(description, picture.Data()->Data());
    texture_ = picture;
    for (const Waiting& each : std::exchange(waiting_, {})) RequestSprite(each.spriteName, each.onSprite);
}

void RemoteAtlasManager::ClearCachedData() {
    atlas_ = nullptr;
    texture_ = {};
}

bool RemoteAtlasManager::IsForGame(std::string_view spriteName) {
    return std::ranges::find(ValidSpriteNamesGame, spriteName) != std::end(ValidSpriteNamesGame);
}

void RemoteAtlasManager::RequestSprite(const std::string& spriteName, OnSprite onSprite) {
    auto* const manager = Instance();
    if (!manager) return;
    if (const SpritePtr sprite = manager->atlas_ ? manager->atlas_->Find(spriteName) : nullptr) return onSprite(sprite);
    std::erase_if(manager->waiting_, [](const Waiting& each) { return !each.onSprite.IsAlive(); });
    manager->waiting_.push_back({spriteName, std::move(onSprite)});
}

}  // namespace KestrowLib
