/*
 * Gives the code that logs a fixed set of named categories, all members of one logger object. An
 * accessor such as Http() fetches that object with Instance() and returns a reference to the
 * member, so callers choose a category at compile time and need no logger of their own. Each
 * category receives its label and the logger it belongs to, and lives as long as that logger. A
 * new category needs both a member with its label and an accessor that returns it.
 */
#pragma once

#include "client/base/core/diagnostics/base_logger.h"

namespace Kestrow::SDK::Diagnostics {

/// The logger of the shared libraries and of most of what stands on them: `CoreLogger::Ads().Info()("…")`.
class CoreLogger : public BaseLogger<CoreLogger> {
public:
    // The base and the categories below are built before its body runs, so the body may already
    // use them.
    CoreLogger();
    // Compiles only while the destructor of the base is virtual; deleting the logger through a
    // pointer to its base therefore destroys the categories too.
    ~CoreLogger() override;

    static Category& Core() { return Instance().core_; }
    static Category& Actor() { return Instance().actor_; }
    static Category& Crypto() { return Instance().crypto_; }
    static Category& React() { return Instance().react_; }
    static Category& Gameplay() { return Instance().gameplay_; }
    static Category& Lobby() { return Instance().lobby_; }
    static Category& Sprites() { return Instance().sprites_; }
    static Category& GameServer() { return Instance().gameServer_; }
    static Category& DDA() { return Instance().dda_; }
    static Category& UI() { return Instance().ui_; }
    static Category& Facebook() { return Instance().facebook_; }
    static Category& Bundles() { return Instance().bundles_; }
    static Category& Http() { return Instance().http_; }
    // Accessor and label are tied only by the member between them: Scenes() returns the category
    // labelled "Scene", UIViewCat() the one labelled "UIView".
    static Category& Scenes() { return Instance().scene_; }
    static Category& Traveler() { return Instance().traveler_; }
    static Category& Backoff() { return Instance().backoff_; }
    static Category& DeepLinking() { return Instance().deepLinking_; }
    static Category& UIViewCat() { return Instance().uiView_; }
    static Category& TutorialCat() { return Instance().tutorial_; }
    static Category& GameSuppliers() { return Instance().gameSuppliers_; }
    static Category& Campaigns() { return Instance().campaigns_; }
    static Category& Admin() { return Instance().admin_; }
    static Category& WebView() { return Instance().webView_; }
    static Category& AddressableContent() { return Instance().addressableContent_; }
    static Category& InAppRating() { return Instance().inAppRating_; }
    static Category& Ads() { return Instance().ads_; }
    static Category& Missions() { return Instance().missions_; }
    static Category& BattlePass() { return Instance().battlePass_; }
    static Category& Inventory() { return Instance().inventory_; }
    static Category& SharedPointers() { return Instance().sharedPointers_; }

private:
    // The categories are built in the order of declaration, and each gets *this while CoreLogger
    // is still under construction. The base part is complete by then, the members further down are
    // not, so a Category constructor mustn't reach for those through the reference.
    Category core_{"Core", *this};
    Category actor_{"Actor", *this};
    Category crypto_{"Crypto", *this};
    Category react_{"React", *this};
    Category gameplay_{"Gameplay", *this};
    Category lobby_{"Lobby", *this};
    Category sprites_{"Sprites", *this};
    Category gameServer_{"GameServer", *this};
    Category dda_{"DDA", *this};
    Category profiling_{"Profiling", *this};
    Category ui_{"UI", *this};
    Category io_{"IO", *this};
    Category facebook_{"Facebook", *this};
    Category bundles_{"Bundles", *this};
    Category http_{"HTTP", *this};
    Category scene_{"Scene", *this};
    Category traveler_{"Traveler", *this};
    Category backoff_{"Backoff", *this};
    Category deepLinking_{"DeepLinking", *this};
    Category uiView_{"UIView", *this};
    Category tutorial_{"Tutorial", *this};
    Category gameSuppliers_{"GameSuppliers", *this};
    Category campaigns_{"Campaigns", *this};
    Category admin_{"Admin", *this};
    Category webView_{"WebView", *this};
    Category addressableContent_{"AddressableContent", *this};
    Category inAppRating_{"InAppRating", *this};
    Category ads_{"Ads", *this};
    Category missions_{"Missions", *this};
    Category battlePass_{"BattlePass", *this};
    Category inventory_{"Inventory", *this};
    Category settings_{"Settings", *this};
    Category sharedPointers_{"SharedPointers", *this};
};

}  // namespace Kestrow::SDK::Diagnostics
