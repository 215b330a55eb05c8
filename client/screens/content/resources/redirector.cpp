/*
 * Maps resource and scene paths to their replacements from the project settings, and finds
 * packaged files whatever the case of their path. Redirector is a static front; the state lives in
 * one Redirections object per application, which Init refills whenever settings are loaded. A
 * resource path goes through the exact table, then the folder table, and the result is remembered.
 * Find then walks the packaged folders, listing each on first use.
 */
#include "client/screens/content/resources/redirector.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/servers/settings/project/resource_settings.h"
#include "engine/culture/culture.h"
#include "engine/files/files.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::ContainsIgnoreCase;
using Settings::ResourceSettings;

std::string ToLower(std::string_view text) { return engine::Culture::Invariant().ToLower(text); }

/// The tables of one run of the game.
class Redirections : public IRedirector {
public:
    // Registers itself as the current IRedirector and listens for later settings, then fills the
    // tables from those already there.
    Redirections() {
        SetCurrent(this);
        ResourceSettings::OnLoaded.AddListener<&Redirections::Init>(this);
        Init(ResourceSettings::Current());
    }

    void Init(const ResourceSettings& settings) {
        resources_.clear();
        folders_.clear();
        scenes_.clear();
        // Remembered results and requests were made with the former tables, so they go too. The
        // folder listings stay, since they depend on the packaged files and not on the settings.
        resolved_.clear();
        requests.clear();
        for (const auto& entry : settings.Redirectors) {
            const std::string from = ToLower(entry.Original), to = ToLower(entry.Redirector);
            // Tested first: an entry with "scenes" anywhere in its path is a scene entry, even if
            // it ends with a slash.
            if (from.find("scenes") != from.npos)
                scenes_[from] = to;
            else if (from.ends_with('/'))
                folders_.emplace_back(from, to);
            else
                resources_[from] = to;
        }
    }

    std::string Redirect(const std::string& path) const override {
        if (!engine::Application::IsPlaying()) return path;
        const auto known = resolved_.find(path);
        // Kept under the path as the caller wrote it, so each spelling has its own entry.
        return known != resolved_.end() ? known->second : resolved_[path] = Resolve(path);
    }
    std::string RedirectScene(const std::string& name) const override {
        const auto entry = engine::Application::IsPlaying() ? scenes_.find(ToLower(name)) : scenes_.end();
        // A redirected name comes out in small letters, as the table holds it; others keep their
        // case.
        return entry == scenes_.end() ? name : entry->second;
    }

    std::string FindFile(const std::string& path) override {
        const std::string redirected = Redirect(path);
        const std::string* const file = Find(redirected);
        return file ? *file : redirected;
    }
    /// The packaged file of that path, in whatever case; none when there is none.
    const std::string* Find(const std::string& path) { return Find(path, &Folder::files); }

    std::unordered_map<std::string, engine::Task<std::shared_ptr<engine::SceneObject>>> requests;

private:
    std::string Resolve(const std::string& path) const {
        const auto exact = resources_.find(ToLower(path));
        // The folder rules work on the outcome of the exact one. With "a/b" to "ui/b" and "ui/" to
        // "skin/", "A/B" becomes "ui/b" and then "skin/b". Of several matching folders the first
        // in the settings wins.
        std::string result = exact == resources_.end() ? path : exact->second;
        const auto folder =
            std::ranges::find_if(folders_, [&](const auto& entry) { return result.starts_with(entry.first); });
        if (folder == folders_.end()) return result;
        const auto& [from, to] = *folder;
        // Goes on behind the inserted text, or a replacement that contains the original would
        // never end: with "ui/" to "skin/ui/", "ui/x" becomes "skin/ui/x" and the search resumes
        // at 8.
        for (std::size_t at = 0; (at = result.find(from, at)) != result.npos; at += to.size())
            result.replace(at, from.size(), to);
        return result;
    }

    /// Its files without extension and its folders: their paths by their names in small letters.
    struct Folder {
        using Paths = std::unordered_map<std::string, std::string>;
        Paths files, folders;
    };

    // Works with FindFolder in turns, one level up each time: for "ui/icons/star" the folder
    // "ui/icons" is needed, for that "ui", and for that the root, whose path is empty.
    const std::string* Find(const std::string& path, Folder::Paths Folder::*kind) {
        const std::size_t slash = path.rfind('/');
        if (slash == 0) return nullptr;  // of a folder without a name, as that of no game
        const Folder* const folder = FindFolder(slash == path.npos ? "" : path.substr(0, slash));
        if (!folder) return nullptr;
        const auto found = (folder->*kind).find(ToLower(path.substr(slash + 1)));  // npos + 1 is 0
        return found == (folder->*kind).end() ? nullptr : &found->second;
    }
    /// Looks into each folder when the first path leads there: to list them all would take a large part of the start.
    const Folder* FindFolder(const std::string& path) {
        const auto [entry, isNew] = listed_.try_emplace(ToLower(path));
        // A reference, because Find below may add parent folders to listed_; growth can invalidate
        // the iterator but not references to elements.
        std::optional<Folder>& folder = entry->second;
        if (!isNew) return folder ? &*folder : nullptr;
        const std::string none;
        const std::string* const own = path.empty() ? &none : Find(path, &Folder::folders);
        // The entry stays empty, so a missing folder is not looked for again.
        if (!own) return nullptr;
        const std::string prefix = own->empty() ? "" : *own + "/";
        const std::string place = engine::Application::Current().Settings().assets + "/" + prefix;
        folder.emplace();
        for (const std::string& file : engine::FilesIn(place)) {
            // A name without a dot stays whole, since rfind then gives npos.
            const std::string name = file.substr(0, file.rfind('.'));
            // Of files that differ only in extension or case, the first one listed is kept.
            folder->files.emplace(ToLower(name), prefix + name);
        }
        for (const std::string& name : engine::FoldersIn(place)) folder->folders.emplace(ToLower(name), prefix + name);
        return &*folder;
    }

    std::unordered_map<std::string, std::string> resources_, scenes_;
    std::vector<std::pair<std::string, std::string>> folders_;
    mutable std::unordered_map<std::string, std::string> resolved_;
    std::unordered_map<std::string, std::optional<Folder>> listed_;  ///< by small letters; nothing where there is none
};

Redirections& Tables() { return engine::Application::Current().Get<Redirections>(); }

}  // namespace

// Creates the tables, and with them the listener for the settings, if nobody has used them yet.
void Redirector::Start() { Tables(); }
void Redirector::Init(const ResourceSettings& settings) { Tables().Init(settings); }

std::string Redirector::Redirect(const std::string& path) { return Tables().Redirect(path); }
std::string Redirector::RedirectScene(const std::string& sceneName) { return Tables().RedirectScene(sceneName); }

engine::Task<std::shared_ptr<engine::SceneObject>> Redirector::LoadResourceAsyncCached(const std::string& path) {
    auto& requests = Tables().requests;
    auto request = requests.find(path);
    // The task itself is stored, so callers that come while it is loading share it, and later ones
    // get its result until the next Init.
    if (request == requests.end()) request = requests.emplace(path, LoadResourceAsync(path)).first;
    return request->second;
}

engine::Scene* Redirector::LoadScene(const std::string& sceneName) {
    return engine::Application::Current().Scenes().LoadNow(RedirectScene(sceneName));
}

std::shared_ptr<engine::SceneOperation> Redirector::LoadSceneAsync(const std::string& sceneName, LoadSceneMode mode) {
    auto& scenes = engine::Application::Current().Scenes();
    const std::string name = RedirectScene(sceneName);
    return mode == LoadSceneMode::Single ? scenes.Load(name) : scenes.LoadAdditive(name);
}

// Redirects first, so it tells about the replacement and not about the path given.
bool Redirector::Exists(const std::string& path) { return Tables().Find(Redirect(path)) != nullptr; }

std::string Redirector::InGameFolder(const std::string& path) {
    return IProjectSettings::Current().GetGameName() + "/" + path;
}

std::string Redirector::FindFile(const std::string& path) { return Tables().FindFile(path); }

std::string Redirector::NormalizePath(const std::string& path, bool isCommon) {
    std::string unixPath = path;
    std::ranges::replace(unixPath, '\\', '/');
    const std::string game = IProjectSettings::Current().GetGameName() + "/";
    // The position just behind the first occurrence of the folder in any case, or npos without
    // one.
    const auto after = [&](const std::string& folder) {
        const auto isSame = [](char a, char b) {
            // std::tolower is undefined for negative values, which a plain char can have.
            return std::tolower(std::uint8_t(a)) == std::tolower(std::uint8_t(b));
        };
        const auto found = std::ranges::search(unixPath, folder, isSame);
        return found.empty() ? std::string::npos : std::size_t(found.end() - unixPath.begin());
    };
    std::size_t start = after(isCommon ? "Resources/" : "Resources/" + game);
    // For paths already relative to Resources. With the game "Pairs", both
    // "Assets\Resources\Pairs\UI\Star" and "Pairs/UI/Star" give "UI/Star"; as a common path the
    // first gives "Pairs/UI/Star".
    if (start == unixPath.npos && !isCommon) start = after(game);
    // Without a match the path comes back whole, with its slashes turned.
    return start == unixPath.npos ? unixPath : unixPath.substr(start);
}

}  // namespace KestrowLib
