/*
 * Builds two panels for logging. The first joins the categories of KWLog with the profiles of
 * DebugUserSettings: its handlers change one or both, then bring the rows back in line through
 * RefreshProfileDropdown for the profile rows and UpdateLogItems for the switches. The settings
 * may be absent, so each use checks for null, and the category switches work without them. The
 * second panel needs no such care, as it sets levels and categories directly on the registered
 * loggers.
 */
#include "client/features/admin/log_menus.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/logger.h"
#include "client/base/core/diagnostics/logger_registry.h"
#include "client/features/admin/debug_user_settings.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib {

using Settings::DebugUserSettings;

void AdminLogMenu::Describe(engine::ClassBuilder<AdminLogMenu>& type) { type.Base<AdminMenuWidget>(); }
void AdminLogNewMenu::Describe(engine::ClassBuilder<AdminLogNewMenu>& type) { type.Base<AdminMenuWidget>(); }

void AdminLogMenu::OnOpen() {
    rows_.Title("Profiles");
    // Starts without entries; RefreshProfileDropdown fills it at the end of OnOpen, when the name
    // field and the buttons it also changes exist.
    profile_ = &rows_.Add("Profile").WithChoice({}, 0);
    profile_->Choice().OnValueChanged.AddListener<&AdminLogMenu::OnProfileChanged>(this);
    name_ = &rows_.Add("Name").WithField("");
    name_->Field().OnChanged({*this, [this](const std::string& name) { OnProfileNameChanged(name); }});
    save_ = &rows_.Add("Keep what is written now").WithButton("Save", *this, [] {
        if (auto* settings = DebugUserSettings::Instance()) settings->SaveProfile();
    });
    create_ = &rows_.Add("A profile of that name").WithButton("Make", *this, [this] {
        if (auto* settings = DebugUserSettings::Instance())
            settings->NewProfile(name_->Text(), KWLog::EnabledCategories());
        RefreshProfileDropdown();
    });
    remove_ = &rows_.Add("Forget this profile").WithButton("Delete", *this, [this] {
        if (auto* settings = DebugUserSettings::Instance()) settings->DeleteProfile();
        RefreshProfileDropdown();
        UpdateLogItems();
    });
    rows_.Title("Categories");
    rows_.Add("All").WithButton("On", *this, [this] { SwitchAll(true); });
    rows_.Add("All").WithButton("Off", *this, [this] { SwitchAll(false); });
    for (const LogCatItem& item : CommonLogCatProvider::GetCategories()) {
        // A copy, because the handler keeps the id after this loop is over.
        const std::string id = item.Category;
        const auto enable = [this, id](bool isOn) {
            isOn ? KWLog::EnableLogCat(id) : KWLog::SuppressLogCat(id);
            if (auto* settings = DebugUserSettings::Instance()) settings->EnableLog(id, isOn);
            RefreshProfileDropdown();
        };
        AdminRow& row = rows_.Add("<b>" + item.FriendlyName + "</b> (" + id + ")");
        // The switch starts as off whatever the category's state; UpdateLogItems sets it right
        // below, and again after each change that concerns several categories.
        logItems_.emplace_back(id, &row.WithSwitch(false, {*this, enable}));
    }
    RefreshProfileDropdown();
    UpdateLogItems();
}

void AdminLogMenu::UpdateLogItems() {
    for (const auto& [id, row] : logItems_) row->SetOn(KWLog::IsEnabled(id));
}

void AdminLogMenu::SwitchAll(bool isOn) {
    isOn ? KWLog::EnableAll() : KWLog::DisableAll();
    UpdateLogItems();
}

void AdminLogMenu::RefreshProfileDropdown() {
    const auto* settings = DebugUserSettings::Instance();
    // Without settings or a current profile the rows stay as they are.
    if (!settings || !settings->Profile()) return;
    const auto& names = settings->ProfileNames();
    const auto found = std::ranges::find(names, settings->Profile()->profileName);
    profile_->Choice().SetOptions(names, found == names.end() ? 0 : int(found - names.begin()));
    name_->SetText(settings->Profile()->profileName);
    // Called directly, so that the buttons fit the new name whether or not setting the text
    // reports a change.
    OnProfileNameChanged(name_->Text());
}

/// Who came with the game is only looked at.
void AdminLogMenu::OnProfileNameChanged(const std::string& name) {
    const auto* settings = DebugUserSettings::Instance();
    const auto profile = settings ? settings->FindProfile(name) : nullptr;
    // A player's own profile can be saved and deleted, a preinstalled one neither. A name that no
    // profile has offers only "Make", and without settings all three rows are hidden.
    const bool isOwn = profile && !profile->IsPreinstalled;
    save_->Object().SetActive(isOwn);
    remove_->Object().SetActive(isOwn);
    create_->Object().SetActive(settings && !profile);
    rows_.Arrange();
}

void AdminLogMenu::OnProfileChanged(int) {
    // Goes by the entry's text, not its index, since profiles are found by name. The switches are
    // updated last, because another profile may enable other categories.
    if (auto* settings = DebugUserSettings::Instance()) settings->ChangeProfile(profile_->Choice().Text());
    name_->SetText(profile_->Choice().Text());
    OnProfileNameChanged(name_->Text());
    UpdateLogItems();
}

void AdminLogNewMenu::OnOpen() {
    using namespace Kestrow::SDK::Diagnostics;
    std::vector<std::string> levels;
    // The null pointer is never read; its type alone tells which enum's names are wanted.
    for (const engine::EnumValue& level : EnumNames(static_cast<LogLevels*>(nullptr)))
        levels.push_back(std::string(level.name));
    for (ILogger* const logger : LoggerRegistry::GetLoggers()) {
        AdminRow& head = rows_.Title(logger->Name());
        // The level serves as the index in the list, and the handler turns the index back into a
        // level. This holds only while the values of LogLevels run from 0 without gaps, in the
        // order of their names.
        head.WithChoice(levels, int(logger->GetLevel()));
        head.Choice().OnValueChanged.AddListener(
            engine::Delegate<void(int)>::Free([logger](int level) { logger->SetLevel(LogLevels(level)); }));
        for (Category* const category : logger->GetCategories()) {
            // Holds the bare pointer, as the handler above does with its logger, so both have to
            // live as long as these rows can be pressed.
            const auto change = [category](bool isOn) { category->ChangeEnableStatus(isOn); };
            rows_.Add(category->Name()).WithSwitch(category->IsEnabled(), engine::Delegate<void(bool)>::Free(change));
        }
    }
}

}  // namespace KestrowLib
