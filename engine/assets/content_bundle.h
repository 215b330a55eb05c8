#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/app/application.h"

namespace engine {

class SpriteCollection;

/// Content in one file, packaged or downloaded: scenes, templates, sprites, sounds, texts and data assets. It is data
/// only, nothing in it runs, and a file that isn't whole is none.
///
///     std::string problem;
///     const auto shop = ContentBundle::Open(path, "shop", &problem);
///     shop->Load<SceneObject>("card");             // its templates/…/card.json
///     application.Scenes().LoadAdditive("Shop");   // its scenes/Shop.json
///
/// While it lives its files stand behind those that came with the game: scenes and templates find them by the same
/// paths, and never find them in place of a packaged one. What was loaded from it lives on with its users.
///
/// The files lie in folders by their kind: scenes, templates, collections (see SpriteCollection), art, sounds, texts,
/// data.
class ContentBundle : public virtual Tracked {
public:
    using Files = std::vector<std::pair<std::string, std::string>>;  ///< path and content

    /// None when the file is missing, damaged or no bundle.
    static std::shared_ptr<ContentBundle> Open(const std::string& file, std::string name, std::string* problem);
    /// The first half of it, on any thread: reads and checks the file. Join() makes its content known.
    static std::shared_ptr<ContentBundle> Read(const std::string& file, std::string* problem);
    /// The same for what such a file would hold.
    static std::shared_ptr<ContentBundle> ReadBytes(std::string bytes, std::string* problem);
    void Join(std::string name);
    /// The content of a bundle's file. Throws an EngineException for paths that no bundle has.
    static std::string Pack(const Files& files);

    ~ContentBundle() override;

    const std::string& Name() const { return name_; }
    /// In the order in which they were packed.
    std::vector<std::string> Paths() const;
    std::optional<std::string_view> Find(std::string_view path) const;
    /// Names of its scenes.
    std::vector<std::string> Scenes() const;

    /// By the name of its file, with or without extension, in any case of letters. None when it has no such asset.
    template <class T>
    std::shared_ptr<T> Load(std::string_view name) {
        const auto paths = PathsOf(TypeOf<std::remove_const_t<T>>(), name);
        return paths.empty() ? nullptr : Application::Current().Assets().Load<T>(paths.front());
    }
    /// All of a kind, or all of one name.
    template <class T>
    std::vector<std::shared_ptr<T>> LoadAll(std::string_view name = {}) {
        std::vector<std::shared_ptr<T>> all;
        for (const std::string& path : PathsOf(TypeOf<std::remove_const_t<T>>(), name))
            if (auto asset = Application::Current().Assets().Load<T>(path)) all.push_back(std::move(asset));
        return all;
    }
    /// By its whole path, without extension.
    template <class T>
    std::shared_ptr<T> LoadAt(const std::string& path) {
        for (const std::string& own : PathsOf(TypeOf<std::remove_const_t<T>>(), {}))
            if (own == prefix_ + path) return Application::Current().Assets().Load<T>(own);
        return nullptr;
    }
    bool Contains(std::string_view name) const;
    /// Held from the first call on.
    const std::vector<std::shared_ptr<SpriteCollection>>& Collections();

private:
    friend class OpenBundles;
    struct Entry {
        std::string path;
        std::string_view content;
    };

    ContentBundle() = default;
    bool Check(std::string& problem);
    bool ReadIndex(std::string_view index, std::string_view files, std::string& problem);
    /// As the asset library knows the files, without their extensions.
    std::vector<std::string> PathsOf(const Type& type, std::string_view name) const;

    std::string name_;
    std::string prefix_;  ///< tells its files from those of the same path elsewhere
    std::string bytes_;
    std::vector<Entry> entries_;
    std::optional<std::vector<std::shared_ptr<SpriteCollection>>> collections_;
};

/// The bundles that are open, for whoever reads files.
class OpenBundles {
public:
    /// A path with a bundle's prefix is looked for there alone.
    std::optional<std::string_view> Find(std::string_view path) const;
    const std::vector<ContentBundle*>& All() const { return bundles_; }

private:
    friend class ContentBundle;
    std::vector<ContentBundle*> bundles_;
    int lastNumber_ = 0;
};

}  // namespace engine
