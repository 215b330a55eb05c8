/*
 * Writes the report on game and device as text, one labelled value to a line. DeviceReport puts
 * the part about the game first and appends DeviceLines, which can also be used alone. The values
 * are read anew at each call, from the project settings, the game client, the engine and the
 * container, so these have to be there already.
 */
#include "client/shell/app/device_report.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_sprite_toolkit.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/application.h"
#include "engine/app/device_facts.h"
#include "engine/culture/composite_format.h"
#include "engine/render/screen.h"

namespace KestrowLib {
namespace {

/// Whoever has the device's id can log in as its guest, so the id itself stays at home.
std::string DeviceTag() {
    // Resolved from the container, so even DeviceLines alone needs the services to be registered.
    const std::string id = IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->KestrowDeviceId();
    // The text in front makes this differ from a plain SHA-1 of the id, so the tag can't be
    // matched with one made elsewhere. A device without an id gets an empty tag; otherwise all of
    // them would share the hash of that text alone.
    return id.empty() ? "" : Kestrow::SDK::Extensions::CipherExt::GenerateSHA1("support report:" + id).substr(0, 8);
}

// The invariant culture keeps numbers in the same form whatever language the player has set.
std::string Format(const char* text, std::initializer_list<engine::Value> arguments) {
    return engine::FormatText(engine::Culture::Invariant(), text, arguments);
}

}  // namespace

std::string DeviceReport(const std::string& backOffice) {
    const IGameClient& client = IGameClient::Current();
    return "\nGENERAL:" + Format("\n - Env: {0}", {backOffice}) +
           Format("\n - Platform: {0}", {ProjectSettings::GetEnvironmentLabel()}) +
           Format("\n - Locale: {0}", {ILocales::Current().LocaleCode()}) +
           Format("\n - Game: {0}", {ProjectSettings::GetGameName()}) +
           Format("\n - Version: v{0} [{1}]", {client.GameVersionLabel(), ProjectSettings::GetGameVersion()}) +
           Format("\n - IdUser: {0}", {client.GetPlayerKestrowId()}) + "\n\nDEVICE:" + DeviceLines();
}

// Each line brings its own break in front, so the first one ends the heading that DeviceReport
// puts before it. A screen of 1920 by 1080 gives "\n - Resolution: 1920x1080".
std::string DeviceLines() {
    const auto& screen = engine::Application::Current().Get<engine::Screen>();
    const engine::DeviceFacts& device = engine::DeviceFacts::Get();
    return Format("\n - DPI: {0}", {screen.Density()}) +
           Format("\n - Resolution: {0}x{1}", {screen.Width(), screen.Height()}) +
           Format("\n - Sprites Platform: {0}", {ISpriteToolkit::Current().CurrentPlatform()}) +
           Format("\n - Memory: {0}", {device.memoryMegabytes}) +
           Format("\n - GPU Memory: {0}", {device.graphicsMemoryMegabytes}) +
           Format("\n - CPU: {0} ({1})", {device.processor, device.processorCount}) +
           Format("\n - Model: {0} ({1} - {2})", {device.model, device.name, device.type}) +
           Format("\n - UID: {0}", {DeviceTag()}) + Format("\n - OS: {0}", {device.system});
}

}  // namespace KestrowLib
