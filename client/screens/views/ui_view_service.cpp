#include "client/screens/views/ui_view_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/culture_code.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/servers/settings/project/scene_settings.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Views {
namespace {

using Diagnostics::CoreLogger;
using engine::Task;

constexpr const char* RootName = "Root";

/// On the first child of "Root", or on the first child of that.
IUIView* FindView(const engine::Scene& scene, const std::string& viewTypeName) {
    engine::SceneObject* root = scene.Find(RootName);
    if (!root) {
        CoreLogger::UIViewCat().Warning()("No root gameObject named 'Root'.");
        root = scene.Roots().empty() ? nullptr : scene.Roots().front().get();
    }
    for (int depth = 0; root && depth < 2; ++depth) {
        root = root->Children().empty() ? nullptr : root->Children().front().get();
        if (IUIView* const view = root ? root->Get<IUIView>() : nullptr) return view;
    }
    CoreLogger::UIViewCat().Error()(
        "For {0} there is no component in scene hierarchy that inherits from IUIView. Will not initialize",
        viewTypeName);
    return nullptr;
}

}  // namespace

Task<> IUIViewRequest::Execute(IUIViewService& service) { return service.OpenView(shared_from_this()); }

ViewRequestPtr IUIViewService::Make(const engine::Type& viewType, const engine::Type* subType) {
    auto request = std::make_shared<IUIViewRequest>();
    request->viewType_ = &viewType;
    request->subType_ = subType;
    return request;
}

// The turn

struct UIViewService::Turn {
    Turn(UIViewService& service, std::string viewTypeName) : service(&service) {
        service.holder_ = std::move(viewTypeName);
        ++service.holders_;
    }
    Turn(const Turn&) = delete;
    ~Turn() {
        if (service) --service->holders_;
    }
    engine::Ref<UIViewService> service;
};

UIViewService::UIViewService() { KestrowLib::SceneTravel::OnTravelStart.AddListener<&UIViewService::OnTravel>(this); }

// Opening

/// Its class has to be free before it takes the turn: with the turn in its hands no other view could be closed, not
/// even one that lies over that of its class.
Task<> UIViewService::OpenView(ViewRequestPtr request) {
    request->isCloseWanted_ = false;
    waiting_.push_back(request);
    const std::function<bool()> isNext = [this, request] { return request->isCloseWanted_ || IsNext(request); };
    while (!isNext()) co_await engine::Until(isNext);
    CoreLogger::UIViewCat().Debug()("Opening view {0} - {1}", request->ViewTypeName(), request->SubTypeName());
    const bool isDiscarded = IsDiscarded(*request);
    const std::function<bool()> isFree = [this, request, isDiscarded] {
        return request->isCloseWanted_ || isDiscarded ||
               (holders_ == 0 && (request->IsLegacy() || CountActive(*request->viewType_) == 0));
    };
    while (!isFree()) co_await engine::Until(isFree);
    waiting_.erase(std::find(waiting_.begin(), waiting_.end(), request));  // it may wait twice
    if (request->isCloseWanted_) co_return OnViewClosedEvent.InvokeSafe(request.get());
    if (isDiscarded) co_return;
    {
        const Turn turn(*this, request->ViewTypeName());
        opening_.push_back(request);
        std::exception_ptr problem;
        try {
            co_await Show(*request);
        } catch (...) {
            problem = std::current_exception();
        }
        std::erase(opening_, request);
        if (problem) {
            co_await Discard(*request);
            std::rethrow_exception(problem);
        }
        if (request->View()) active_.push_back(request);
    }
    if (!request->isCloseWanted_) co_return;
    if (!request->View()) co_return OnViewClosedEvent.InvokeSafe(request.get());
    const Choice choice{request->ViewTypeName(), request->SubTypeName(), request};
    co_await Close(choice);
}

Task<> UIViewService::Show(IUIViewRequest& request) {
    const std::string name = request.ViewTypeName();
    request.locale_ = LocaleFor(name);
    const std::string sceneName = request.locale_.empty() ? name : name + "_" + request.locale_;
    const auto loading = engine::Application::Current().Scenes().LoadAdditive(sceneName);
    if (!loading) throw engine::EngineException("Error loading view " + name + ". Not loaded.");
    co_await loading->Done();
    request.scene_ = loading->Scene();
    if (!request.scene_) co_return;  // a travel took it away
    if (request.isCloseWanted_) co_return co_await Discard(request);
    request.view_ = FindView(*request.scene_, name);
    if (!request.view_) co_return co_await Discard(request);
    KestrowLib::PopupStack::Current().PutInFront(*request.scene_);
    if (request.IsLegacy())
        co_await request.view_->InitializeLegacy(*request.subType_, request.viewParameters_);
    else
        co_await request.view_->Initialize(request.viewParameters_);
    if (request.isCloseWanted_) co_return co_await Discard(request);
    if (request.view_) co_await request.view_->ExecuteIntroAnimation();
}

/// A view that failed leaves nothing behind that would take touches.
Task<> UIViewService::Discard(IUIViewRequest& request) {
    engine::Scene* const scene = request.scene_.Get();
    if (!scene) co_return;
    const auto unloading = engine::Application::Current().Scenes().Unload(*scene);
    co_await unloading->Done();
}

/// That of the player's language, where there is one: "Shop_es" before "Shop".
std::string UIViewService::LocaleFor(const std::string& viewTypeName) const {
    const std::string locale = KestrowLib::CultureCode();
    std::string best;
    bool isKnown = false;
    for (const auto& scene : KestrowLib::Settings::SceneSettings::Current().Scenes) {
        const std::string& name = scene.SceneName;
        const bool isOfView = name == viewTypeName || name.starts_with(viewTypeName + "_");
        if (!isOfView) continue;
        const std::string suffix = name.size() > viewTypeName.size() ? name.substr(viewTypeName.size() + 1) : "";
        if (locale.find(suffix) == std::string::npos) continue;
        isKnown = true;
        if (suffix.size() > best.size()) best = suffix;
    }
    if (!isKnown) throw engine::EngineException("The scene settings have no scene for the view " + viewTypeName);
    return best;
}

// Closing

bool UIViewService::Choice::Includes(const ViewRequestPtr& other) const {
    if (request) return other == request;
    return other->ViewTypeName() == viewTypeName &&
           (innerViewTypeName.empty() || other->SubTypeName() == innerViewTypeName);
}

ViewRequestPtr UIViewService::Choice::FindIn(const Requests& requests) const {
    const auto found =
        std::find_if(requests.rbegin(), requests.rend(), [&](const auto& each) { return Includes(each); });
    return found == requests.rend() ? nullptr : *found;
}

Task<> UIViewService::CloseView(const engine::Type& viewType, const engine::Type* innerViewType) {
    return Close({viewType.Name(), innerViewType ? innerViewType->Name() : std::string(), nullptr});
}

Task<> UIViewService::CloseView(const IUIView& view) {
    for (const auto& requests : {active_, opening_})
        for (const ViewRequestPtr& request : requests)
            if (request->View() == &view) return Close({request->ViewTypeName(), request->SubTypeName(), request});
    return Task<>::Done();  // it is on its way out
}

/// False when no such view is on its way. Its own open ends it.
bool UIViewService::CancelComing(const Choice& choice) {
    for (const Requests* requests : {&opening_, &waiting_})
        if (const ViewRequestPtr coming = choice.FindIn(*requests)) return coming->isCloseWanted_ = true;
    return false;
}

Task<> UIViewService::Close(Choice choice) {
    const auto findOpen = [&] {
        std::erase_if(active_, [](const ViewRequestPtr& each) { return !each->View(); });  // a travel took them away
        return choice.FindIn(active_);
    };
    if (!findOpen() && CancelComing(choice)) co_return;
    const std::function<bool()> isMyTurn = [this, name = choice.viewTypeName] { return CanClose(name); };
    while (!isMyTurn()) co_await engine::Until(isMyTurn);
    const Turn turn(*this, choice.viewTypeName);
    CoreLogger::UIViewCat().Debug()("Closing view {0} - {1}", choice.viewTypeName, choice.innerViewTypeName);
    const ViewRequestPtr request = findOpen();
    std::exception_ptr problem;
    if (request) {
        std::erase(active_, request);
        try {
            co_await request->View()->ExecuteOutroAnimation();
        } catch (...) {
            problem = std::current_exception();  // it goes all the same: nobody could close it again
        }
        co_await Discard(*request);
    } else if (!Choice{choice.viewTypeName, {}, nullptr}.FindIn(active_)) {
        CoreLogger::UIViewCat().Warning()("Cannot close view {0} - {1}. Not loaded.", choice.viewTypeName,
                                          choice.innerViewTypeName);
    }
    OnViewClosedEvent.InvokeSafe(request.get());
    if (problem) std::rethrow_exception(problem);
}

// Questions

int UIViewService::CountActive(const engine::Type& viewType) const {
    return int(std::count_if(active_.begin(), active_.end(), [&](const ViewRequestPtr& request) {
        return request->View() && request->viewType_ == &viewType;
    }));
}

bool UIViewService::IsViewOpen(const engine::Type& viewType, const engine::Type& innerViewType) const {
    const auto isMeant = [&](const ViewRequestPtr& request) {
        return request->viewType_ == &viewType && request->subType_ == &innerViewType;
    };
    return std::any_of(opening_.begin(), opening_.end(), isMeant) ||
           std::any_of(active_.begin(), active_.end(),
                       [&](const ViewRequestPtr& request) { return request->View() && isMeant(request); });
}

bool UIViewService::IsDiscarded(const IUIViewRequest& request) const {
    const std::string name = request.IsLegacy() ? request.SubTypeName() : request.ViewTypeName();
    return filter_ && std::find(filter_->begin(), filter_->end(), name) == filter_->end();
}

}  // namespace Kestrow::SDK::Views
