/*
 * Joins the older widgets, popups and scenes to the program through one constant with two
 * callbacks. AddTypes hands the component classes to the engine's type registry, and AddServices
 * binds the native dialogs in the service bucket. Both do more than register: the first also sets
 * nodeClass and starts the popup services, the second starts the toasts. A new component of this
 * family needs its header among the includes and its name in one of the lists.
 */
#include "client/base/core/ioc/bucket.h"
#include "client/subsystems.h"

#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/camera/camera_handler.h"
#include "client/screens/legacy_ui/camera/camera_mutator.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/screens/legacy_ui/controls/power_bar.h"
#include "client/screens/legacy_ui/controls/pressed_button.h"
#include "client/screens/legacy_ui/controls/progress_bar.h"
#include "client/screens/legacy_ui/controls/slider.h"
#include "client/screens/legacy_ui/controls/tab_widget.h"
#include "client/screens/legacy_ui/controls/timer_widget.h"
#include "client/screens/legacy_ui/input/bounds_markers.h"
#include "client/screens/legacy_ui/input/input_root.h"
#include "client/screens/legacy_ui/input/procedural_bounds.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/lists/page_snapper.h"
#include "client/screens/legacy_ui/lists/row_container.h"
#include "client/screens/legacy_ui/lists/scroll_list.h"
#include "client/screens/legacy_ui/lists/scroll_zone.h"
#include "client/screens/legacy_ui/lists/user_row.h"
#include "client/screens/legacy_ui/masking/masking_group.h"
#include "client/screens/legacy_ui/menus/avatar.h"
#include "client/screens/legacy_ui/menus/corner_menu.h"
#include "client/screens/legacy_ui/menus/lobby_button.h"
#include "client/screens/legacy_ui/menus/menu_metro_button.h"
#include "client/screens/legacy_ui/menus/menu_option_widget.h"
#include "client/screens/legacy_ui/menus/notifications_button.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/screens/legacy_ui/menus/user_level_info_widget.h"
#include "client/screens/legacy_ui/node/rigid_body.h"
#include "client/screens/legacy_ui/node/sorting_layer.h"
#include "client/screens/legacy_ui/node/template_loader.h"
#include "client/screens/legacy_ui/node/widget_group.h"
#include "client/screens/legacy_ui/pictures/avatar_remote_sprite.h"
#include "client/screens/legacy_ui/pictures/remote_atlas_sprite.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/popups/popup_loading_register_product.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/screens/legacy_ui/popups/popup_update_version.h"
#include "client/screens/legacy_ui/scenes/entry_scene.h"
#include "client/screens/legacy_ui/scenes/game_scene.h"
#include "client/screens/legacy_ui/scenes/loading_screen_manager.h"
#include "client/screens/legacy_ui/scenes/lobby_scene.h"
#include "client/screens/legacy_ui/scenes/login_scene.h"
#include "client/screens/legacy_ui/scenes/scene_bounds.h"
#include "client/screens/legacy_ui/scenes/test_scenes.h"
#include "client/screens/legacy_ui/texts/discrete_slider.h"
#include "client/screens/legacy_ui/texts/label.h"
#include "client/screens/legacy_ui/texts/loading_bar.h"
#include "client/screens/legacy_ui/texts/number_selector_widget.h"
#include "client/screens/legacy_ui/texts/range_spinner_widget.h"
#include "client/screens/legacy_ui/texts/text_field.h"
#include "client/screens/legacy_ui/widgets/button_group.h"
#include "client/screens/legacy_ui/widgets/check_box.h"
#include "client/screens/legacy_ui/widgets/generic_button_state.h"
#include "client/screens/legacy_ui/widgets/option_button.h"
#include "client/screens/legacy_ui/widgets/spinner.h"

namespace {

// The using directive ends with this function, which is why AddServices below writes its names in
// full.
void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    // Types are passed as template arguments, so a name that is misspelt or lacks its header stops
    // the build here and doesn't first show up when a scene is loaded.
    types.Add<Node, RigidBody, WidgetGroup, SortingLayer, CanvasCustomizer, GridLayout, TemplateLoader>();
    types.Add<ButtonScrollBar, NotificationsButton, RowContainer, ScrollZone>();
    types.Add<ProgramaticBounds, SimpleBounds, RichTextWidgetBounds, UI::PolygonBounds, WidgetMaskDinamic>();
    // Classes in nested namespaces keep the rest of their path, since the directive above brings
    // in the names of KestrowLib itself but not those of UI or UI::Masking.
    types.Add<StencilContent, StencilSurface, StencilSurfaceMasked, UI::Masking::MaskingGroup,
              UI::Masking::SceneObjectMaskContent, UI::Masking::SceneObjectMaskSurface,
              UI::Masking::SceneObjectMaskSurfaceMasked>();
    types.Add<GenericUserPooledElement, ChatUserPooledElement, GenericUserPooledList>();
    types.Add<Widget, WidgetBlockInput, WidgetContainer, SortableWidgetContainer, FloatingContainer, UI::IgnoreBounds,
              UI::InputRoot>();
    types.Add<Popup, PopupSystem, PopupGeneric, PopupError, PopupLoading, PopupLoadingRegisterProduct,
              PopupUpdateVersion, NativeDialog, NativeDialogLayout>();
    types.Add<Button, AnimatedButton, CheckBox, CheckBoxCustom, SelectableButton, ButtonGroup, OptionButton,
              GenericButtonState, Spinner>();
    // ProgressBar is written in full, so lookup stays within KestrowLib; the short name would also
    // consider a global one, and two matches would be ambiguous.
    types.Add<PowerBar, PressedButton, KestrowLib::ProgressBar, ProgressBarMask, Slider, SliderButton, TabButton,
              TabContent, TabWidget, TimerWidget>();
    types.Add<NotificationIcon, NotificationProgressManager, NotificationProgressWidget>();
    types.Add<SpriteCamera, CameraAnchor, KWAnchor, UI::AnchorTransform, UI::CameraHandler, UI::CameraMutator>();
    types.Add<RemoteSprite, URLRemoteSprite, GameRemoteSprite, PresetRemoteSprite, AvatarRemoteSprite,
              RemoteAtlasSprite>();
    // A derived class has an entry of its own: DiscreteSlider stands here although its base,
    // Slider, is already listed above. Its Describe names that base and adds the field for its
    // values.
    types.Add<Label, LabelAnimatedNumber, ScaleableLabel, OutlineFont, InteractableText, TextField, RangeSpinnerWidget,
              UI::Widgets::NumberSelectorWidget, UI::Widgets::LoadingBar, DiscreteSlider>();
    types.Add<RichTextWidgets::Text, RichTextWidgets::TextNumberAnimated, RichTextWidgets::TextField>();
    types.Add<UI::UIWidget, UI::ScrollRegion, UI::ScrollPanel, PageSnapper, PopupTabs>();
    types.Add<ToastManager, WidgetToast>();
    types.Add<Avatar, UserAvatarWidget, WidgetUserCircleAvatar, UserLevelInfoWidget>();
    types.Add<CornerMenu, BoostersButton, CornerMenuButton, CornerMenuCheckbox, LobbyButton, PopupMenuOptions,
              MenuOptionWidget, MenuMetroButton>();
    // Node was handed to the registry by the first call above, so its type is known by now. Code
    // that reads nodeClass before AddTypes has run doesn't see this value.
    nodeClass = &engine::TypeOf<Node>();
    // SpriteScene itself is in none of these lists; the classes built on it are registered
    // instead, such as GameRootScene below.
    types.Add<UI::SceneBounds, LoadingSreenManager, KestrowLib::GameScene, KestrowLib::LobbyScene>();
    types.Add<KestrowLib::EntryScene, KestrowLib::LoginScene, LoginSceneLoader>();
    // DummyGameScene adds nothing to GameRootScene, but it is a separate C++ type, so scene files
    // that use its name need this second entry. Both are registered in the same way as the game's
    // own scenes, without a condition.
    types.Add<Kestrow::SDK::Scripts::Scenes::GameRootScene, Kestrow::SDK::Scripts::Scenes::DummyGameScene>();
    // Last, so that the popup classes and all other types above are registered before the services
    // start.
    StartPopupServices();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    // Doesn't use the builder: the toasts are started as a side effect of adding services, so
    // leaving out this callback would lose them too.
    KestrowLib::ToastManager::StartWithTheGame();
    // The interface comes first and its implementation second, so callers ask for INativeDialogs
    // and needn't know the class behind it. This service is not the NativeDialog component that is
    // registered as a type above.
    services.Add<KestrowLib::INativeDialogs, KestrowLib::NativeDialogs>();
}

}  // namespace

// Both functions are local to this file, and this constant is how the rest of the program reaches
// them. It stores them and runs neither.
const Subsystem Subsystems::LegacyUi{.addTypes = AddTypes, .addServices = AddServices};
