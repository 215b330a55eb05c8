/*
 * Finds the engine that shows web pages: the one that was set, or else one from a shared library,
 * loaded at the first call of Find. The outcome is kept either way, so a failed search is neither
 * repeated nor logged again.
 */
#include "engine/ports/web_engine.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <dlfcn.h>

#include <filesystem>
#include <optional>

#include "engine/console/console.h"

namespace engine {
namespace {

constexpr const char* ModuleFile = "web_pages.so";
constexpr const char* Maker = "MakeWebEngine";

std::shared_ptr<WebEngine>& ReplacedEngine() {
    static std::shared_ptr<WebEngine> engine;
    return engine;
}

/// Beside the program, or in a folder above it.
std::string FindModule() {
    char* const base = SDL_GetBasePath();
    std::filesystem::path folder = base ? base : "";
    SDL_free(base);
    std::error_code ignored;
    // SDL's base path ends with a separator, which the first parent_path merely strips: from
    // /a/b/c/ the three looks go to /a/b/c/, /a/b/c and /a/b. An empty path or the root ends the
    // loop early.
    for (int levels = 0; levels < 3 && folder.has_relative_path(); ++levels, folder = folder.parent_path())
        if (std::filesystem::exists(folder / ModuleFile, ignored)) return (folder / ModuleFile).string();
    return {};
}

/// Never unloaded: what it stands on has threads that outlive every page.
WebEngine* LoadModule() {
    const std::string file = FindModule();
    void* const module = file.empty() ? nullptr : ::dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* const maker = module ? ::dlsym(module, Maker) : nullptr;
    if (maker) {
        WebEngine* const engine = reinterpret_cast<WebEngine* (*)()>(maker)();
        if (engine && !engine->IsSandboxed())
            LogWarning("Pages of the web run without a sandbox: the system makes none");
        return engine;
    }
    const char* const problem = file.empty() ? "the module is missing" : ::dlerror();
    LogWarning(std::string("There are no pages of the web: ") + (problem ? problem : "unknown"));
    return nullptr;
}

// Empty means not tried yet; a null pointer inside means tried without success.
std::optional<WebEngine*> loaded;

}  // namespace

WebEngine* WebEngine::Find() {
    if (ReplacedEngine()) return ReplacedEngine().get();
    if (!loaded) loaded = LoadModule();
    return *loaded;
}

// Null both before the first try and after a failed one.
WebEngine* WebEngine::FindLoaded() { return ReplacedEngine() ? ReplacedEngine().get() : loaded.value_or(nullptr); }

void WebEngine::SetCurrent(std::shared_ptr<WebEngine> engine) { ReplacedEngine() = std::move(engine); }

}  // namespace engine
