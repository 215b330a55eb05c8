#pragma once

#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

// One list for the values and their names. Stored log profiles keep the names.
#define KW_LOG_CATEGORIES                                                                                              \
    Core, CoreTrackMutex, Subsystems, Crash, Editor, EditorExternalCommand, Builder, ArtifactBuilder,                  \
        ArtifactBuilderError, CIS, CISError, CoreGameplay, CoreTournaments, GlobalProperties, TrackDestroys, Scene,    \
        Campaigns, CampaignsVerbose, AssetBundles, AssetBundlesVerbose, GameController, GameClient, SceneObjectPool,   \
        Store, StoreVerbose, StoreSKUs, StoreReceipt, DownloadController, Connection, Auth, AuthSecret,                \
        AccountKitAuth, Achievements, GooglePlayAuth, KestrowAuth, Credentials, Facebook, FacebookAuth,                \
        FacebookDeepLink, PersistentSingleton, Locales, LocalesStartup, LocaleEditor, Minigames, UI, UITrackInput,     \
        UIObjectWrapper, UINotifications, Toasts, IO, HTTP, HTTPVerbose, RESTClient, RemoteLog, Shouter, GameServer,   \
        GameServerEventLog, Tracking, TrackingVerbose, TrackingPredictiveSegments, TrackingAttribution, Advertising,   \
        AdvertisingVerbose, IntegrationTesting, Integrations, Inventory, Popups, PopupsStackable, Chat, ChatMessages,  \
        Chest, EventManager, GlobalEventManager, Friends, AudioManager, AnimationManager, Traveler, Admin, AdminLogin, \
        WebView, WebViewVerbose, Settings, UserSettings, UserSettingsVerbose, Gifts, NodeActions, SkeletalAnimation,   \
        StateMachine, Quests, ScriptProfiler, Inbox, Missions, Equipment, Zendesk, DailyBonus, ChatCacheController,    \
        Tutorial, AnimationWidget, AssetUtilsVerbose, PrizesAchieved, AnimationSystem, InAppRating, Deeplinking

/// The subjects of KWLog.
enum class CommonLogCategories : int { KW_LOG_CATEGORIES };

std::vector<engine::EnumValue> EnumNames(CommonLogCategories*);

}  // namespace KestrowLib
