#include "client/screens/legacy_ui/popups/popup_requests.h"

#include <algorithm>
#include <memory>

#include "client/base/core/behaviour/routine_extensions.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/screens/content/bundles/asset_bundle_manager.h"
#include "client/screens/content/resources/redirector.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"

namespace KestrowLib {

using engine::Application;

namespace {

/// One template on its way, from the start of its load until that ends in whatever manner.
struct Load {
    const engine::Type* type;
    std::string tag;
    bool isCancelled = false;
};

struct Loads {
    std::vector<std::shared_ptr<Load>> running;
    static std::vector<std::shared_ptr<Load>>& Running() { return Application::Current().Get<Loads>().running; }
};

class RunningLoad {
public:
    explicit RunningLoad(const PopupRequest& request)
        : load_(std::make_shared<Load>(Load{request.type, request.popupTag})) {
        Loads::Running().push_back(load_);
    }
    ~RunningLoad() {
        if (Application::Exists()) std::erase(Loads::Running(), load_);
    }
    RunningLoad(const RunningLoad&) = delete;

    bool IsCancelled() const { return load_->isCancelled; }

private:
    std::shared_ptr<Load> load_;
};

bool Matches(const Load& load, const engine::Type& type, PopupLoads::Tag tag) {
    return !load.isCancelled && load.type == &type && (!tag || load.tag == *tag);
}

bool Matches(const PopupRequest& request, const engine::Type& type, PopupLoads::Tag tag) {
    return request.type == &type && (!tag || request.popupTag == *tag);
}

Popup* Instantiate(const engine::SceneObject& original, const PopupRequest& request) {
    try {
        engine::SceneObject& copy = IOC::ActiveContainer::Instantiate(&original, nullptr, request.position, false);
        auto* popup = dynamic_cast<Popup*>(copy.Get<Popup>());
        if (popup && request.type->Cast(popup)) return popup;
        copy.Destroy();
        KWLog::E(CommonLogCategories::Core)("Failed to instantiate: popup:{0}, error:{1}", request.Name(),
                                            "its template is no " + request.type->Name());
    } catch (...) {
        KWLog::F(CommonLogCategories::Core, std::current_exception())("Failed to instantiate: popup:{0}, error:{1}",
                                                                      request.Name(), std::current_exception());
    }
    return nullptr;
}

void Create(const engine::SceneObject& original, const PopupRequest& request) {
    Popup* popup = Instantiate(original, request);
    if (!popup) return;
    popup->Tag = request.popupTag;
    popup->OnPreDestroy += request.onPreDestroy;
    popup->OnOpen += Popup::Callback::Free([](Popup& opened) {
        NodePopups::OnPopupVisibilityChanged().InvokeSafe(opened, true);
        opened.IntroTween();
    });
    popup->OnPostDie += Node::Callback::Free(
        [](Node& gone) { NodePopups::OnPopupVisibilityChanged().InvokeSafe(dynamic_cast<Popup&>(gone), false); });
    popup->OnClosed += Popup::Callback::Free([](Popup& closed) {
        if (!closed.HasDied()) closed.OutroTween();
    });
    try {
        if (!popup->DelayedPreInit()) popup->PreInit();
        request.onPopupLoaded(*popup);
    } catch (...) {
        popup->Object().Destroy();  // it would never open, and so never close
        throw;
    }
}

engine::Routine LoadPopup(PopupRequest request) {
    const RunningLoad load(request);
    const auto* bundles = AssetBundleManager::Instance();
    std::shared_ptr<engine::SceneObject> original;
    if (bundles && bundles->HasAssetBundle(request.Name())) {
        request.root = "bundles";  // for the log
        original = bundles->GetAssetFromBundle(request.Name());
    } else {
        original = co_await Redirector::LoadResourceAsyncCached(request.root + "/" + request.Name());
    }
    if (!original) {
        KWLog::E(CommonLogCategories::Core)("Failed to open Popup: {0}/{1}", request.root, request.Name());
        co_return;
    }
    if (!load.IsCancelled()) Create(*original, request);
}

}  // namespace

std::string PopupRequest::Name() const { return prefabName.empty() ? type->Name() : prefabName; }

// Loads

void PopupLoads::Start(engine::Component& host, PopupRequest request) {
    host.StartRoutine(LoadPopup(std::move(request)));
}

void PopupLoads::StartAndOpen(engine::Component& host, PopupRequest request) {
    const PopupRequest::Callback setUp = request.onPopupLoaded;
    request.onPopupLoaded = PopupRequest::Callback::Free([setUp](Popup& popup) {
        setUp(popup);
        popup.Open();
    });
    Start(host, std::move(request));
}

void PopupLoads::Cancel(const engine::Type& type, Tag tag) {
    for (const auto& load : Loads::Running())
        if (Matches(*load, type, tag)) load->isCancelled = true;
}

bool PopupLoads::IsLoading(const engine::Type& type, Tag tag) {
    const auto& running = Loads::Running();
    return std::any_of(running.begin(), running.end(), [&](const auto& load) { return Matches(*load, type, tag); });
}

int PopupLoads::Count() { return int(Loads::Running().size()); }

// Requests

bool PopupFactory::Show(PopupRequest request) {
    auto* scene = CurrentScene::Get();
    if (!scene) return false;
    const PopupLoads::Tag tag = request.popupTag.empty() ? PopupLoads::Tag() : request.popupTag;
    if (request.unique && NodePopups::IsPopupOpen(*request.type, tag)) return false;
    PopupLoads::StartAndOpen(scene->Host(), std::move(request));
    return true;
}

PopupRequestHandler& PopupRequestHandler::Current() { return Application::Current().Get<PopupRequestHandler>(); }

PopupRequestHandler::RequestResult PopupRequestHandler::HandleOpenRequest(PopupRequest request) {
    if (state_ == HandlerState::Discard) return RequestResult::Discarded;
    if (state_ == HandlerState::Queue) {
        requests_.push_back(std::move(request));
        return RequestResult::Queued;
    }
    return PopupFactory::Show(std::move(request)) ? RequestResult::Accepted : RequestResult::Discarded;
}

void PopupRequestHandler::StartAccepting() {
    state_ = HandlerState::Accept;
    if (auto* host = Kestrow::SDK::Behaviour::RoutineHost::Instance()) host->StartRoutine(Drain());
}

void PopupRequestHandler::StartDiscarding(bool discardQueued) {
    state_ = HandlerState::Discard;
    if (discardQueued) requests_.clear();
}

void PopupRequestHandler::Forget(const engine::Type& type, std::optional<std::string_view> tag) {
    std::erase_if(requests_, [&](const PopupRequest& request) { return Matches(request, type, tag); });
}

engine::Routine PopupRequestHandler::Drain() {
    while (state_ == HandlerState::Accept && !requests_.empty()) {
        co_await engine::Until([] { return CurrentScene::Get() != nullptr; });
        if (state_ != HandlerState::Accept || requests_.empty()) co_return;
        PopupRequest request = std::move(requests_.front());
        requests_.pop_front();
        PopupFactory::Show(std::move(request));
        co_await engine::EndOfFrame();
    }
}

}  // namespace KestrowLib
