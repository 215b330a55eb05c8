#pragma once

#include <memory>
#include <string>

#include "engine/app/application.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

namespace Settings {
class ResourceSettings;
}

enum class LoadSceneMode { Single, Additive };

/// The way to everything that came with the game: resources by path, scenes by name. The project's resource settings
/// may send a path, a whole folder or a scene elsewhere, so that one build shows other content without a change of the
/// code that names it:
///   const auto card = Redirector::LoadResource<engine::SceneObject>("Menus/Card");
/// A path is that of the file below the assets folder, without extension and in any case of letters. "…Game" looks in
/// the folder that bears the game's name. What is missing is none.
class Redirector {
public:
    /// Makes it known to the folders that come before this one.
    static void Start();
    /// Forgets the old table and what was found by it. The settings call it whenever they are loaded.
    static void Init(const Settings::ResourceSettings& settings);

    template <class T = engine::SceneObject>
    static std::shared_ptr<T> LoadResource(const std::string& path) {
        return engine::Application::Current().Assets().Load<T>(FindFile(path));
    }
    template <class T = engine::SceneObject>
    static std::shared_ptr<T> LoadResourceGame(const std::string& path) {
        return LoadResource<T>(InGameFolder(path));
    }

    /// In the next frame.
    template <class T = engine::SceneObject>
    static engine::Task<std::shared_ptr<T>> LoadResourceAsync(std::string path) {
        co_await engine::NextFrame();
        co_return LoadResource<T>(path);
    }
    template <class T = engine::SceneObject>
    static engine::Task<std::shared_ptr<T>> LoadResourceAsyncGame(std::string path) {
        return LoadResourceAsync<T>(InGameFolder(path));
    }
    /// Calls back in a later frame; never when the game isn't playing.
    template <class T>
    static void LoadResourceAsync(const std::string& path, engine::Delegate<void(std::shared_ptr<T>)> onFinished) {
        if (!engine::Application::IsPlaying()) return;
        const auto task = LoadResourceAsync<T>(path);
        task.OnDone([task, onFinished] {
            if (task.Status() == engine::TaskStatus::Succeeded) onFinished(task.Result());
        });
    }
    template <class T>
    static void LoadResourceAsyncGame(const std::string& path, engine::Delegate<void(std::shared_ptr<T>)> onFinished) {
        LoadResourceAsync<T>(InGameFolder(path), std::move(onFinished));
    }
    /// All who ask for one path share one load, and what came of it.
    static engine::Task<std::shared_ptr<engine::SceneObject>> LoadResourceAsyncCached(const std::string& path);

    /// At once, in place of all others.
    static engine::Scene* LoadScene(const std::string& sceneName);
    /// None when there is no such scene.
    static std::shared_ptr<engine::SceneOperation> LoadSceneAsync(const std::string& sceneName,
                                                                  LoadSceneMode mode = LoadSceneMode::Single);

    /// A resource came with the game where this path leads.
    static bool Exists(const std::string& path);
    static bool GameExists(const std::string& path) { return Exists(InGameFolder(path)); }
    static bool PopupExists(const std::string& popupName) { return Exists("Prefabs/Popups/" + popupName); }
    static bool PopupGameExists(const std::string& popupName) { return GameExists("Prefabs/Popups/" + popupName); }

    // Where something lies instead.

    static std::string Redirect(const std::string& path);
    static std::string RedirectGame(const std::string& path) { return Redirect(InGameFolder(path)); }
    static std::string RedirectScene(const std::string& sceneName);

    /// The resource that a path of the project's files means: "Assets/Resources/Menus/X.json" is "Menus/X". With
    /// `isCommon` false the game's folder is left out as well.
    static std::string NormalizePath(const std::string& path, bool isCommon);

private:
    static std::string InGameFolder(const std::string& path);
    /// Where the path leads, with the letters that the file has.
    static std::string FindFile(const std::string& path);
};

}  // namespace KestrowLib
