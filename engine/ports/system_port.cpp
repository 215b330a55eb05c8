/*
 * Carries out the program's requests to the system through SDL, on a default object that a
 * replacement can stand in for. Current looks for the replacement at each call, so a change takes
 * effect with the next one.
 */
#include "engine/ports/system_port.h"

#include <SDL.h>

#include <fstream>
#include <utility>

#include "engine/app/application.h"

namespace engine {
namespace {

std::shared_ptr<SystemPort>& Replacement() {
    static std::shared_ptr<SystemPort> port;
    return port;
}

}  // namespace

SystemPort& SystemPort::Current() {
    static SystemPort system;
    return Replacement() ? *Replacement() : system;
}

std::shared_ptr<SystemPort> SystemPort::SetCurrent(std::shared_ptr<SystemPort> port) {
    // The former port goes to the caller, who can hand it back later to restore it.
    return std::exchange(Replacement(), std::move(port));
}

bool SystemPort::OpenUrl(const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; }
void SystemPort::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
void SystemPort::MoveToBackground() {
    if (SDL_Window* const window = SDL_GetKeyboardFocus()) SDL_MinimizeWindow(window);
}
float SystemPort::ShowKeyboard(bool shown) {
    // Text input belongs to SDL's video part, so without that, as in a program with no window,
    // nothing is asked.
    if (SDL_WasInit(SDL_INIT_VIDEO)) shown ? SDL_StartTextInput() : SDL_StopTextInput();
    return 0;
}
void SystemPort::KeepScreenOn() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_DisableScreenSaver();
}
std::string SystemPort::Clipboard() {
    char* const text = SDL_GetClipboardText();
    const std::string taken = text ? text : "";
    // SDL allocated the text, so it is copied first and then released by SDL's own function.
    SDL_free(text);
    return taken;
}

void SystemPort::Share(const Shared& shared) {
    SetClipboard(shared.text);
    std::ofstream file(Application::Current().Settings().data + "/shared.txt", std::ios::app);
    file << shared.title << " | " << shared.subject << " | " << shared.text << " | " << shared.picture << "\n";
}

}  // namespace engine
