#include "client/screens/views/named_screens.h"

#include "client/base/core/ioc/active_container.h"
#include "client/screens/views/screen_queue.h"
#include "client/screens/views/ui_view_service.h"

namespace Kestrow::SDK::Views {
namespace {

using KestrowLib::NamedPopups;
using KestrowLib::PopupWish;
using KestrowLib::ScreenMoment;

const engine::Type* FindViewClass(const std::string& name) {
    const engine::Type* const type = engine::TypeRegistry::Instance().Find(name);
    return type && type->IsAssignableTo(engine::TypeOf<IUIView>()) ? type : nullptr;
}

IUIViewService& Service() { return KestrowLib::IOC::ActiveContainer::Resolve<IUIViewService>().Service(); }

engine::Task<> Show(ViewRequestPtr request, engine::Delegate<void()> onClosed) {
    std::exception_ptr problem;
    try {
        co_await ShowView(Service(), std::move(request));
    } catch (...) {
        problem = std::current_exception();
    }
    onClosed();
    if (problem) std::rethrow_exception(problem);
}

}  // namespace

void NamedScreens::Start() {
    static NamedScreens screens;
    KestrowLib::IPopups::SetCurrent(&screens);
}

bool NamedScreens::Exists(const std::string& screen) const {
    return FindViewClass(screen) || NamedPopups::Exists(screen);
}

bool NamedScreens::Open(const PopupWish& wish) {
    if (wish.moment != ScreenMoment::Now) return ScreenQueue::Current().Add(wish);
    const engine::Type* const view = FindViewClass(wish.popup);
    if (!view) return NamedPopups::Open(wish);
    if (wish.unique && IsOpen(wish.popup)) return false;
    const ViewRequestPtr request = Service().CreateViewRequest(*view);
    request->AddViewParameter(DATA_KEY, wish.data);
    views_[wish.popup] = request;
    Show(request, wish.onClosed);
    return true;
}

bool NamedScreens::IsOpen(const std::string& screen) const {
    const auto view = views_.find(screen);
    return (view != views_.end() && !view->second.expired()) || NamedPopups::IsOpen(screen);
}

void NamedScreens::Close(const std::string& screen) {
    if (const engine::Type* const view = FindViewClass(screen))
        Service().CloseView(*view, nullptr);
    else
        NamedPopups::Close(screen);
}

}  // namespace Kestrow::SDK::Views
