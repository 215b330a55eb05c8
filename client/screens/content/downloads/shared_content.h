#pragma once

#include <memory>
#include <string>

#include "client/base/util/sharedpointers/shared_pointer_handle.h"
#include "client/screens/content/downloads/texture_extensions.h"
#include "engine/assets/content_bundle.h"
#include "engine/audio/audio_clip.h"
#include "engine/gfx/texture.h"

// What downloads are made into: large things that several screens may hold at once. `Hash` is the name of the file that
// it is kept in.

namespace Kestrow::SDK {

/// Counts the holders of one downloaded thing.
template <class T>
class HashedSharedPointer : public SharedPointers::SharedPointer<std::shared_ptr<T>>,
                            public SharedPointers::IHashSharedPointer {
public:
    HashedSharedPointer(std::shared_ptr<T> data, std::string hash)
        : SharedPointers::SharedPointer<std::shared_ptr<T>>(std::move(data)), hash_(std::move(hash)) {}
    const std::string& Hash() const override { return hash_; }

private:
    std::string hash_;
};

namespace Graphics {
class TextureSharedPointer : public HashedSharedPointer<engine::Texture> {
public:
    using HashedSharedPointer::HashedSharedPointer;
    std::int64_t GetSize() const override { return Data() ? TextureExtensions::GetSize(*Data()) : 0; }
};
using TextureHandle = SharedPointers::SharedPointerHandle<TextureSharedPointer>;
}  // namespace Graphics

namespace Audio {
class AudioClipSharedPointer : public HashedSharedPointer<engine::AudioClip> {
public:
    using HashedSharedPointer::HashedSharedPointer;
};
using AudioClipHandle = SharedPointers::SharedPointerHandle<AudioClipSharedPointer>;
}  // namespace Audio

namespace Bundles {
class AssetBundleSharedPointer : public HashedSharedPointer<engine::ContentBundle> {
public:
    using HashedSharedPointer::HashedSharedPointer;
};
using AssetBundleHandle = SharedPointers::SharedPointerHandle<AssetBundleSharedPointer>;
}  // namespace Bundles

}  // namespace Kestrow::SDK
