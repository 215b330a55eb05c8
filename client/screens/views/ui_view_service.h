#pragma once

#include <optional>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"
#include "client/screens/views/ui_view.h"

namespace Kestrow::SDK::Views {

/// Opens the newer screens. Each is a scene of its own, named like the class of its view, on top of the scene that is
/// on. Views come and go one at a time, and come in the order in which they were asked for: one whose class is open
/// waits until that is closed, and those after it wait too. Only hosts of older popups are stacked.
class IUIViewService : public KestrowLib::IOC::IService {
public:
    template <class T>
    ViewRequestPtr CreateViewRequest() const {
        return Make(engine::TypeOf<T>(), nullptr);
    }
    /// T hosts the older popup U.
    template <class T, class U>
    ViewRequestPtr CreateViewRequest() const {
        return Make(engine::TypeOf<T>(), &engine::TypeOf<U>());
    }
    /// For a view that is known by its name only.
    ViewRequestPtr CreateViewRequest(const engine::Type& viewType) const { return Make(viewType, nullptr); }
    virtual engine::Task<> OpenView(ViewRequestPtr request) = 0;

    /// The one that was opened last. Ends when it is gone. One that is still on its way, or waits, doesn't come any
    /// more.
    template <class T>
    engine::Task<> CloseView() {
        return CloseView(engine::TypeOf<T>(), nullptr);
    }
    template <class T, class U>
    engine::Task<> CloseView() {
        return CloseView(engine::TypeOf<T>(), &engine::TypeOf<U>());
    }
    virtual engine::Task<> CloseView(const engine::Type& viewType, const engine::Type* innerViewType) = 0;
    virtual engine::Task<> CloseView(const IUIView& view) = 0;

    template <class T>
    bool IsViewOpen() const {
        return GetActiveViewsCountOfType<T>() > 0;
    }
    /// Also while it is on its way.
    template <class T, class U>
    bool IsViewOpen() const {
        return IsViewOpen(engine::TypeOf<T>(), engine::TypeOf<U>());
    }
    template <class T>
    int GetActiveViewsCountOfType() const {
        return CountActive(engine::TypeOf<T>());
    }
    virtual bool IsViewOpen(const engine::Type& viewType, const engine::Type& innerViewType) const = 0;
    virtual int CountActive(const engine::Type& viewType) const = 0;

    /// From now on only these open, by the names of their classes (for hosts that of the older popup). The others are
    /// dropped. Without a filter all of them open.
    virtual void BlockViews(std::optional<std::vector<std::string>> filter) = 0;
    virtual void UnblockViews() = 0;
    /// Whatever is asked for now is dropped.
    virtual bool BlocksAllViews() const { return false; }
    /// Forgets all that are open: they go with their scene.
    virtual void OnTravelStart() = 0;

    /// With the request of a view that is gone; none when there was nothing to close.
    React::Event<const IUIViewRequest*> OnViewClosedEvent;

private:
    static ViewRequestPtr Make(const engine::Type& viewType, const engine::Type* subType);
};

class UIViewService : public IUIViewService {
public:
    UIViewService();
    ~UIViewService() override { EndWatch(); }  // views that are on their way give back their turns

    engine::Task<> OpenView(ViewRequestPtr request) override;
    using IUIViewService::CloseView;
    engine::Task<> CloseView(const engine::Type& viewType, const engine::Type* innerViewType) override;
    engine::Task<> CloseView(const IUIView& view) override;
    using IUIViewService::IsViewOpen;
    bool IsViewOpen(const engine::Type& viewType, const engine::Type& innerViewType) const override;
    int CountActive(const engine::Type& viewType) const override;
    void BlockViews(std::optional<std::vector<std::string>> filter) override { filter_ = std::move(filter); }
    void UnblockViews() override { filter_.reset(); }
    bool BlocksAllViews() const override { return filter_ && filter_->empty(); }
    void OnTravelStart() override { active_.clear(); }

private:
    using Requests = std::vector<ViewRequestPtr>;
    /// Which view to close.
    struct Choice {
        std::string viewTypeName, innerViewTypeName;  ///< the latter may be empty
        ViewRequestPtr request;                       ///< none: the last of these classes
        bool Includes(const ViewRequestPtr& other) const;
        /// None when there is none.
        ViewRequestPtr FindIn(const Requests& requests) const;
    };

    /// Held by the one that opens or closes, and by closes of the same class beside it.
    struct Turn;
    bool IsNext(const ViewRequestPtr& request) const { return holders_ == 0 && waiting_.front() == request; }
    bool CanClose(const std::string& viewTypeName) const { return holders_ == 0 || holder_ == viewTypeName; }
    bool IsDiscarded(const IUIViewRequest& request) const;
    std::string LocaleFor(const std::string& viewTypeName) const;
    engine::Task<> Show(IUIViewRequest& request);
    engine::Task<> Discard(IUIViewRequest& request);
    engine::Task<> Close(Choice choice);
    bool CancelComing(const Choice& choice);
    void OnTravel(const std::string&, const std::string&) { OnTravelStart(); }

    std::string holder_;
    int holders_ = 0;
    std::optional<std::vector<std::string>> filter_;
    Requests waiting_;  ///< for their turn, the first one perhaps until its class is free
    Requests opening_;
    Requests active_;  ///< in the order in which they finished opening
};

}  // namespace Kestrow::SDK::Views
