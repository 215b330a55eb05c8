/*
 * Fills four panels of the admin tools, each in its OnOpen, which adds rows to rows_ from what the
 * game holds at that moment. Nothing here refreshes them afterwards, so the figures are those of
 * the opening. The performance panel shows script times first, then textures and audio clips, then
 * resource names, with the long lists going through AddLines. The bundle and property panels only
 * read, apart from copying to the clipboard, while the switches for frame times and features call
 * into the profiler and the feature service.
 */
#include "client/features/admin/diagnostics_menus.h"

#include <cmath>

#include "client/base/core/diagnostics/loaded_resources.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/screens/content/bundles/local_bundle_cache.h"
#include "client/servers/settings/project/resource_settings.h"
#include "client/servers/settings/server/feature.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "engine/data/json.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {
namespace {

constexpr std::size_t LongestGroup = 500;

// Rounds to hundredths of a millisecond: 0.0123456 s becomes 1234.56, is rounded to 1235 and comes
// out as 12.35.
double Milliseconds(double seconds) { return std::round(seconds * 1e5) / 100; }

}  // namespace

void AdminPerfMenu::Describe(engine::ClassBuilder<AdminPerfMenu>& type) { type.Base<AdminMenuWidget>(); }
void AdminBundlesMenu::Describe(engine::ClassBuilder<AdminBundlesMenu>& type) { type.Base<AdminMenuWidget>(); }
void AdminGlobalPropertiesMenu::Describe(engine::ClassBuilder<AdminGlobalPropertiesMenu>& type) {
    type.Base<AdminMenuWidget>();
}
void AdminFeatureFlagsMenu::Describe(engine::ClassBuilder<AdminFeatureFlagsMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminFeatureFlagsMenu::features_);
}

void AdminPerfMenu::OnOpen() {
    AddTimes();
    for (const LoadedResources& group : GetLoadedResources({ResourceType::Texture, ResourceType::AudioClip})) {
        const bool isTexture = group.type == ResourceType::Texture;
        rows_.Title(std::string(isTexture ? "Texture" : "AudioClip") +
                    " Size:" + Extensions::MiscExt::ToHumanReadableSize(std::int64_t(group.totalSize)) +
                    " Count:" + std::to_string(group.resources.size()));
        std::vector<std::string> lines;
        for (const ResourceObject& resource : group.resources)
            lines.push_back(resource.Name + " info: " + resource.ResourceInfo + ", Size:" + resource.HumanReadableSize);
        AddLines(lines);
    }
    const std::vector<std::string>& names = Settings::ResourceSettings::Current().Resources();
    rows_.Title("Resources Count:" + std::to_string(names.size()));
    AddLines(names);
}

void AdminPerfMenu::AddLines(const std::vector<std::string>& lines) {
    std::string text;
    // Counts down with an unsigned index, so the test has to come before the decrement; an empty
    // list adds no row.
    for (std::size_t i = lines.size(); i-- > 0;) {
        text += (text.empty() ? " - " : "\n - ") + lines[i];
        // A row ends at each index divisible by MAX_LINES. With 250 lines the rows hold 249 to
        // 200, 199 to 100 and 99 to 0, so the short one comes first, and index 0 flushes whatever
        // is left. The exchange empties the text, which also makes the next row start without a
        // line break.
        if (i % MAX_LINES == 0) rows_.Add(std::exchange(text, {}));
    }
}

/// The longest way to the lobby and the slowest server are here; what frames do only while somebody wants to know.
void AdminPerfMenu::AddTimes() {
    using Kestrow::SDK::Profiling::ScriptProfiler;
    rows_.Title("Times");
    rows_.Add("Measure each frame, until the game ends")
        .WithSwitch(ScriptProfiler::MeasuresFrames(),
                    engine::Delegate<void(bool)>::Free(&ScriptProfiler::MeasureFrames));
    for (const auto* const stat : ScriptProfiler::All()) {
        // Leaves out what was never measured, which also keeps the average below from dividing by
        // zero.
        if (stat->Count() == 0) continue;
        // After a single measurement the average and the longest time are the same, so the short
        // text leaves out the last two values.
        const char* const text = stat->Count() == 1 ? "<b>{0}</b> {1} ms" : "<b>{0}</b> {1} ms, {2} at most, {3} times";
        rows_.Add(Extensions::MiscExt::Fmt(text, stat->Name(), Milliseconds(stat->Seconds() / stat->Count()),
                                           Milliseconds(stat->LongestSeconds()), stat->Count()));
    }
}

void AdminBundlesMenu::OnOpen() {
    const auto& cache = Settings::LocalBundleCache::Current();
    if (cache.Bundles.empty()) rows_.Add("This device has fetched none yet");
    // The row is added in the initialiser of the if, so each bundle gets one; the condition
    // decides only about the colour.
    for (const auto& [guid, bundle] : cache.Bundles)
        if (AdminRow& row = rows_.Add(bundle.BaseName + " " + guid); cache.IsLoaded(guid))
            row.SetColor(engine::Color::Hex(0x7BE0AE));
}

/// The device keeps them for the next run: then none may have come in this one.
void AdminGlobalPropertiesMenu::OnOpen() {
    const auto copy = [](const std::string& text) {
        // Captures the text by value, since the button is pressed after OnOpen has returned and
        // its locals are gone.
        return engine::Delegate<void()>::Free([text] { engine::SystemPort::Current().SetClipboard(text); });
    };
    const std::string& address = IGameController::Current().ServerSettingsLastUsedUrl;
    rows_.Add("Address").WithButton("Copy", copy(address));
    rows_.Add(address);
    engine::Table properties = IGameController::Current().ServerSettingsLastReceivedProperties;
    if (properties.IsEmpty()) {
        rows_.Add("They are still those of an earlier run");
        properties = IOC::ActiveContainer::Resolve<Settings::IServerSettingsManager>()->Values();
    }
    // The button copies the properties whole, whereas the rows below cut the JSON of each group to
    // LongestGroup.
    rows_.Add("Properties").WithButton("Copy", copy(engine::WriteJson(properties).value_or("{}")));
    for (const auto& [group, values] : properties)
        rows_.Add("<b>" + group + "</b> " + engine::WriteJson(values).value_or("").substr(0, LongestGroup));
}

void AdminFeatureFlagsMenu::OnOpen() {
    for (const Settings::Feature& feature : features_->Features()) {
        const std::string name = feature.FeatureName();
        rows_.Add(name).WithSwitch(features_->IsEnabled(name),
                                   {*this, [this, name](bool isOn) { features_->Enable(name, isOn); }});
    }
}

}  // namespace KestrowLib
