/*
 * Keeps named sets of log categories and applies one of them to KWLog. Deserialize fills
 * cachedProfiles_, keyed by lower-case name, from the stored custom profile, the preinstalled ones
 * and the player's own; later calls look up and change these shared copies in place. Serialize
 * therefore writes them back into customProfile_ and profiles_ before storing. cachedProfile_ is
 * the present profile, lastProfile_ the name kept for the next run.
 */
#include "client/features/admin/debug_user_settings.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Settings {
namespace {

std::string Lower(const std::string& name) { return engine::Culture::Invariant().ToLower(name); }

std::vector<std::shared_ptr<DebugLogProfile>> Preinstalled() {
    std::vector<std::shared_ptr<DebugLogProfile>> profiles;
    for (const KestrowLib::LogProfile& profile : CommonLogCatProvider().CreateProfiles()) {
        profiles.push_back(std::make_shared<DebugLogProfile>());
        profiles.back()->profileName = profile.profileName;
        profiles.back()->logItems = profile.logItems;
        profiles.back()->IsPreinstalled = true;
    }
    return profiles;
}

}  // namespace

// IsPreinstalled is not stored, so profiles read back from the device count as the player's own.
void DebugLogProfile::Describe(ClassBuilder<DebugLogProfile>& type) {
    type.Field("name", &DebugLogProfile::profileName).Field("logItems", &DebugLogProfile::logItems);
}

// Only the argument is lowered, so the entries of logItems must already be in lower case to be
// found.
bool DebugLogProfile::IsLogEnabled(const std::string& category) const {
    return std::ranges::find(logItems, Lower(category)) != logItems.end();
}

void DebugLogProfile::EnableLog(const std::string& category, bool enable) {
    if (IsLogEnabled(category) == enable) return;
    if (enable)
        logItems.push_back(Lower(category));
    else
        std::erase(logItems, Lower(category));
}

void DebugLogProfile::Merge(const DebugLogProfile& other) {
    for (const std::string& item : other.logItems) EnableLog(item, true);
}

void DebugUserSettings::Describe(ClassBuilder<DebugUserSettings>& type) {
    using Self = DebugUserSettings;
    type.With(NameAttribute("debug"))
        .With(SettingAttribute(false, "debug"))
        .Field("customProfile", &Self::customProfile_)
        .Field("profiles", &Self::profiles_, HashableField().Named("Profiles"))
        .Field("lastProfile", &Self::lastProfile_, HashableField("None").Named("LastProfile"))
        .Field("adminServerHost", &Self::AdminServerHost, HashableField("0.0.0.0").Named("AdminServerHost"))
        .Field("adminServerPort", &Self::AdminServerPort, HashableField(5050).Named("AdminServerPort"))
        .Field("adminServerAutoConnect", &Self::AdminServerAutoConnect,
               HashableField(false).Named("AdminServerAutoConnect"))
        .Field("adminServerRemoteLog", &Self::AdminServerRemoteLog, HashableField(true).Named("AdminServerRemoteLog"));
}

DebugUserSettings::LogProfile DebugUserSettings::FindProfile(const std::string& name) const {
    const auto found = cachedProfiles_.find(Lower(name));
    return found == cachedProfiles_.end() ? nullptr : found->second;
}

// The first profile of a name stays and a later one only adds its items to it: a stored "default"
// would go into a preinstalled "Default". That way profileNames_ gets each name once.
void DebugUserSettings::Add(const LogProfile& profile) {
    if (const LogProfile known = FindProfile(profile->profileName)) return known->Merge(*profile);
    cachedProfiles_[Lower(profile->profileName)] = profile;
    profileNames_.push_back(profile->profileName);
}

void DebugUserSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    cachedProfiles_.clear();
    profileNames_.clear();
    const auto custom = std::make_shared<DebugLogProfile>();
    custom->profileName = CUSTOM_PROFILE;
    custom->logItems = customProfile_.logItems;
    // The order matters: Custom comes first to head profileNames_, and the preinstalled profiles
    // come before the player's own, so that a merge keeps the preinstalled object and its flag.
    Add(custom);
    for (const LogProfile& profile : Preinstalled()) Add(profile);
    for (const DebugLogProfile& profile : profiles_) Add(std::make_shared<DebugLogProfile>(profile));
    // "None" is also what stands there as long as nobody has chosen.
    const bool isChosen = lastProfile_ != "None" || !custom->logItems.empty();
    // With "None" and an empty Custom nothing is looked up, and Custom becomes the present
    // profile. It is also the fallback when no profile has the stored name.
    const LogProfile last = isChosen ? FindProfile(lastProfile_) : nullptr;
    cachedProfile_ = last ? last : custom;
}

/// As the profiles are now, also those that were changed in place.
engine::Table DebugUserSettings::Serialize(bool withDefaults) const {
    auto& self = const_cast<DebugUserSettings&>(*this);
    if (const LogProfile custom = FindProfile(CUSTOM_PROFILE)) self.customProfile_ = *custom;
    for (DebugLogProfile& own : self.profiles_)
        if (const LogProfile known = FindProfile(own.profileName)) own.logItems = known->logItems;
    return SettingsGroup::Serialize(withDefaults);
}

bool DebugUserSettings::ChangeProfile(const std::string& name) {
    const LogProfile profile = FindProfile(name);
    if (!profile) return false;
    cachedProfile_ = profile;
    SetProperty(lastProfile_, profile->profileName);
    // Everything goes off first, or categories of the previous profile would stay on beside the
    // new ones.
    KWLog::DisableAll();
    for (const std::string& category : profile->logItems) KWLog::EnableLogCat(category, false);
    return true;
}

void DebugUserSettings::ForgetProfile() {
    cachedProfile_ = FindProfile(CUSTOM_PROFILE);
    SetProperty(lastProfile_, std::string("None"));
    KWLog::DisableAll();
}

void DebugUserSettings::NewProfile(const std::string& name, const std::set<std::string>& categories) {
    // The lookup ignores case, so "net" is refused once there is a "Net".
    if (name.empty() || FindProfile(name)) return;
    DebugLogProfile profile;
    profile.profileName = name;
    profile.logItems.assign(categories.begin(), categories.end());
    profiles_.push_back(profile);
    NotifyPropertyChanged("Profiles");
    // Must be in the cache before ChangeProfile looks the name up. The cache gets a copy of its
    // own, and Serialize later carries its items over to the one in profiles_.
    Add(std::make_shared<DebugLogProfile>(profile));
    ChangeProfile(name);
}

void DebugUserSettings::SaveProfile() {
    if (!cachedProfile_ || cachedProfile_->IsPreinstalled) return;
    const std::set<std::string> enabled = KWLog::EnabledCategories();
    cachedProfile_->logItems.assign(enabled.begin(), enabled.end());
    NotifyPropertyChanged("Profiles");
}

void DebugUserSettings::DeleteProfile() {
    if (profiles_.empty() || !cachedProfile_ || cachedProfile_->IsPreinstalled) return;
    const std::string name = cachedProfile_->profileName;
    // Custom is not kept in profiles_, so when it is the present profile nothing is erased and the
    // method ends here.
    if (std::erase_if(profiles_, [&](const auto& own) { return own.profileName == name; }) == 0) return;
    std::erase(profileNames_, name);
    cachedProfiles_.erase(Lower(name));
    NotifyPropertyChanged("Profiles");
    ChangeProfile(DEFAULT_PROFILE);
}

// Only records the choice in the profiles; KWLog itself is not switched here.
void DebugUserSettings::EnableLog(const std::string& category, bool enable) {
    const LogProfile custom = FindProfile(CUSTOM_PROFILE), present = cachedProfile_;
    // A preinstalled profile hands over to Custom, which takes on its items and loses those it
    // had.
    if (present && present->IsPreinstalled && custom) {
        custom->logItems = present->logItems;
        cachedProfile_ = custom;
    }
    // When Custom is already the present profile it comes up twice. The second time its state
    // matches and it is skipped, so one notification goes out.
    for (const LogProfile& profile : {present, custom}) {
        if (!profile || profile->IsLogEnabled(category) == enable) continue;
        profile->EnableLog(category, enable);
        NotifyPropertyChanged(profile == custom ? "customProfile" : "Profiles");
    }
    if (cachedProfile_) SetProperty(lastProfile_, cachedProfile_->profileName);
}

}  // namespace KestrowLib::Settings
