/*
 * Runs the staff window as a single instance: static calls open, close and query it through
 * instance_, while the object itself builds the category buttons and shows one panel at a time.
 * Open stores the wanted size in openFullVersion_ before it instantiates the template; OnAwake
 * then finds its parts by name, reads that size and calls Show. Show switches between the full
 * window and the small button, and holds the MiniGame mutex while the window is full. OpenCategory
 * closes the old panel before it loads the next one.
 */
#include "client/features/admin/admin_menu.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/admin/server_choice.h"
#include "client/screens/content/resources/redirector.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr const char* WindowTemplate = "AdminMenu/AdminMenu";
constexpr int BuildServerSeconds = 2;

using Settings::AdminMenuSettings;

}  // namespace

void AdminMenuWidget::Describe(engine::ClassBuilder<AdminMenuWidget>& type) { type.Base<Actor>(); }

void AdminMenuWidget::HideWindow() const {
    if (auto* const window = Object().GetInAncestors<AdminMenu>()) window->Show(false);
}

engine::SceneObject* AdminMenu::Category::LoadTemplate() const {
    if (const auto original = Redirector::LoadResource<engine::SceneObject>(TemplateResource))
        return &IOC::ActiveContainer::Instantiate(original.get());
    KWLog::W(CommonLogCategories::Core)("Failed to load admin category {0} from resource '{1}'", Title,
                                        TemplateResource);
    return nullptr;
}

void AdminMenu::Describe(engine::ClassBuilder<AdminMenu>& type) {
    type.Base<AdminMenuWidget>().Field("categoryButton", &AdminMenu::categoryButtonTemplate_);
}

// OpenOnStartup wins: the full window opens, the build server is not asked and isInCi is not
// called. Otherwise a build server must be set, and both the small button and isInCi wait for an
// answer with a non-empty list. An error or an empty list changes nothing.
void AdminMenu::Init(engine::Delegate<void()> isInCi) {
    const AdminMenuSettings& settings = AdminMenuSettings::Current();
    if (settings.OpenOnStartup) return Open(true);
    if (settings.BuildServer.empty()) return;
    const auto answered = [isInCi](const WebResponse& response) {
        if (response.HasError() || ServerChoice::Read(response.Data()).empty()) return;
        Open(false);
        isInCi();
    };
    HTTPClient::GetStatic(settings.BuildServer, HTTPClient::Completion::Free(answered), BuildServerSeconds);
}

void AdminMenu::Open(bool full, bool force) {
    if (instance_ && !force) return;
    openFullVersion_ = full;
    // Loaded before the old window is touched, so a forced Open whose template is missing leaves
    // that window in place.
    const auto original = Redirector::LoadResource<engine::SceneObject>(WindowTemplate);
    if (!original) return;
    if (instance_) instance_->Object().DestroyNow();  // a second one would only lie over it
    engine::SceneObject& window = IOC::ActiveContainer::Instantiate(original.get());
    window.MakePersistent();
}

void AdminMenu::Close() {
    if (!instance_) return;
    instance_->ClosePanel();
    instance_->Object().Destroy();
    // Cleared by hand, so that an Open right afterwards, as in OnLogin, does not take the closing
    // window for a live one.
    instance_ = nullptr;
    IGameClient::Current().SaveUserSettings();
}

bool AdminMenu::CanShowMenuButton() { return IGameClient::Current().IsPlayerAdmin(); }

bool AdminMenu::IsForTester() {
    const AdminMenuSettings& settings = AdminMenuSettings::Current();
    return CanShowMenuButton() || settings.OpenOnStartup || !settings.BuildServer.empty();
}

// Closing and opening again rebuilds the category buttons, so that AddButtons can leave out the
// AdminOnly ones for the new player. Testers get the small button back, others get no window.
void AdminMenu::OnLogin() {
    if (!instance_ || CanShowMenuButton()) return;
    Close();
    if (IsForTester()) Open(false);
}

bool AdminMenu::IsInputBlocked(engine::Vec2 pixel) {
    const auto* camera = engine::Camera::Main();
    if (!IsHidden() || !camera) return false;
    const auto& button = dynamic_cast<const engine::RectTransform&>(instance_->showButton_->Transform());
    const engine::Vec3 point = button.InverseTransformPoint(camera->ScreenToWorld(pixel));
    const engine::Vec2 place(point.x, point.y);
    return button.LocalRect().Contains(place);
}

void AdminMenu::OnAwake() {
    AdminMenuWidget::OnAwake();
    instance_ = this;
    using Kestrow::SDK::UI::Button;
    mainPanel_ = Object().FindDescendant("MainPanel");
    showButton_ = Object().FindDescendant("ShowButton");
    categoryPanel_ = Object().FindDescendant("CategoryPanel")->FindDescendant("Content");
    contentPanel_ = Object().FindDescendant("ContentPanel")->FindDescendant("Content");
    title_ = GetChild<engine::TextRenderer>("CategoryTitleText");
    GetChild<Button>("CloseButton")->OnClick.AddListener<&AdminMenu::CloseAdminMenu>(this);
    GetChild<Button>("HideButton")->OnClick.AddListener<&AdminMenu::HideAdminMenu>(this);
    showButton_->Get<Button>()->OnClick.AddListener<&AdminMenu::ShowAgain>(this);
    AddButtons();
    Show(openFullVersion_.value_or(true));
}

void AdminMenu::AddButtons() {
    for (Category& category : Categories()) {
        // The list of categories is shared by successive windows, so a button of an earlier one
        // may still be noted here. It is reset even for entries that are skipped next.
        category.CategoryButton = nullptr;
        if (category.AdminOnly && !CanShowMenuButton()) continue;
        engine::SceneObject& button =
            IOC::ActiveContainer::Instantiate(categoryButtonTemplate_.get(), categoryPanel_.Get());
        button.FindDescendant("Label")->Get<engine::TextRenderer>()->SetText(category.GetDisplayTitle());
        category.CategoryButton = button.Get<Kestrow::SDK::UI::Button>();
        // The lambda keeps a reference into the vector of Categories(), as currentCategory_ keeps
        // a pointer. Adding or removing entries while a window lives could leave them dangling.
        category.CategoryButton->OnClick.AddListener({*this, [this, &category] { OpenCategory(category); }});
    }
    categoryPanel_->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()->Rebuild();
}

/// No minigame comes in front of it meanwhile.
void AdminMenu::Show(bool show) {
    isHidden_ = !show;
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&AdminMenu::TakeBackKey>(this);
    input.RemoveOnBack(taker);
    if (show) input.OnBack(taker);  // in front of what came meanwhile
    mainPanel_->SetActive(show);
    showButton_->SetActive(!show);
    // The mutex is touched only when the state changes: Show(true) twice acquires it once, and a
    // first Show(false) releases nothing, since holdsMiniGame_ starts as false.
    if (std::exchange(holdsMiniGame_, show) == show) return;
    auto& miniGame = SceneMutexes::Current().MiniGame;
    show ? miniGame.Acquire() : miniGame.Release();
}

bool AdminMenu::TakeBackKey() {
    Show(false);
    return true;
}

void AdminMenu::OpenCategoryLater(const std::string& templateResource) {
    const auto found = std::ranges::find(Categories(), templateResource, &Category::TemplateResource);
    if (found == Categories().end()) return;
    // Opening at once would destroy the asking panel in the middle of its own method. The Ref
    // tells whether the window still exists when the call comes.
    engine::TaskScheduler::Current().Call(0, [self = engine::Ref<AdminMenu>(this), category = &*found] {
        if (self) self->OpenCategory(*category);
    });
}

void AdminMenu::OpenCategory(Category& category) {
    if (currentCategory_ == &category) return;
    // Must come before loading: there is one panel_ and one currentSpawnedCategory_, and
    // overwriting them would cost the old panel its OnClose.
    ClosePanel();
    title_->SetText(category.Title);
    if (engine::SceneObject* const panel = category.LoadTemplate()) {
        panel_ = panel;
        panel->SetParent(contentPanel_.Get(), false);
        currentSpawnedCategory_ = panel->Get<IAdminMenuCategory>();
        if (currentSpawnedCategory_) currentSpawnedCategory_->OnOpen();
        contentPanel_->Get<Kestrow::SDK::UI::Layouts::LayoutGroup>()->Rebuild();
    }
    // The chosen category's button is disabled and the previous one enabled again. An AdminOnly
    // category may have no button and still be opened through OpenCategoryLater, hence the checks.
    if (currentCategory_ && currentCategory_->CategoryButton)
        currentCategory_->CategoryButton->ToggleInteractable(true);
    if (category.CategoryButton) category.CategoryButton->ToggleInteractable(false);
    currentCategory_ = &category;
}

void AdminMenu::ClosePanel() {
    if (!panel_) return;
    if (currentSpawnedCategory_) currentSpawnedCategory_->OnClose();
    currentSpawnedCategory_ = nullptr;
    panel_->DestroyNow();
    panel_ = nullptr;
}

void AdminMenu::OnDie() {
    // A window destroyed while it shows would otherwise keep the MiniGame mutex. The exchange
    // makes sure that it is given back once.
    if (std::exchange(holdsMiniGame_, false)) SceneMutexes::Current().MiniGame.Release();
    AdminMenuWidget::OnDie();
}

}  // namespace KestrowLib
