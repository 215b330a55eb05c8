#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/features/admin/account_menus.h"
#include "client/features/admin/diagnostics_menus.h"
#include "client/features/admin/general_menu.h"
#include "client/features/admin/integration_settings.h"
#include "client/features/admin/log_menus.h"
#include "client/features/admin/remote_menu.h"
#include "client/features/admin/tester_menus.h"
#include "client/servers/settings/project/build_time_settings.h"

namespace KestrowLib {
namespace {

/// The makers' own, then those of the project.
std::vector<AdminMenu::Category> AllCategories() {
    using Kestrow::SDK::Extensions::HashtableExtensions::Get;
    std::vector<AdminMenu::Category> all{
        AdminGameMenu::CreateCategory(),         AdminLogNewMenu::CreateCategory(),
        AdminLogMenu::CreateCategory(),          AdminCampaignMenu::CreateCategory(),
        AdminRemoteClientMenu::CreateCategory(), AdminIntegrationsMenu::CreateCategory(),
        AdminPerfMenu::CreateCategory(),         AdminFacebookMenu::CreateCategory(),
        PrefsAdminMenu::CreateCategory(),        AdminMatchMenu::CreateCategory(),
        AdminUrlMenu::CreateCategory(),          AdminStoreMenu::CreateCategory(),
        AdminBundlesMenu::CreateCategory(),      AdminGlobalPropertiesMenu::CreateCategory(),
        AdminFeatureFlagsMenu::CreateCategory(), AdminQaMenu::CreateCategory(),
        AdminConnectionMenu::CreateCategory(),
    };
    for (const engine::Table& own : Settings::AdminMenuSettings::Current().Categories)
        all.push_back({Get(own, "Title", ""), Get(own, "TemplateResource", ""), Get(own, "AdminOnly", false)});
    return all;
}

}  // namespace

std::vector<AdminMenu::Category>& AdminMenu::Categories() {
    static std::vector<Category> categories = AllCategories();
    return categories;
}

}  // namespace KestrowLib
