#pragma once

#include <any>
#include <map>
#include <memory>
#include <string>

#include "engine/scene/scene.h"
#include "engine/tasks/task.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::Views {

/// What a view is opened with: values of any type by name. A reader gets one only under the type it was put in with.
class ViewParameters {
public:
    template <class T>
    void Set(const std::string& key, T value) {
        values_[key] = std::move(value);
    }
    /// None when it is missing, or of another type.
    template <class T>
    const T* Find(const std::string& key) const {
        const auto found = values_.find(key);
        return found == values_.end() ? nullptr : std::any_cast<T>(&found->second);
    }
    template <class T>
    T Get(const std::string& key, T defaultValue = {}) const {
        const T* value = Find<T>(key);
        return value ? *value : std::move(defaultValue);
    }

private:
    std::map<std::string, std::any> values_;
};

/// What the view service expects at the top of a view's scene. BaseUIView implements it for all views.
class IUIView : public virtual engine::Tracked {
public:
    virtual engine::Task<> Initialize(const ViewParameters& parameters) = 0;
    /// For a view that hosts an older popup of this class.
    virtual engine::Task<> InitializeLegacy(const engine::Type& popup, const ViewParameters& parameters) = 0;
    virtual engine::Task<> ExecuteIntroAnimation() = 0;
    virtual engine::Task<> ExecuteOutroAnimation() = 0;
    /// The player has tapped beside it.
    virtual void OnInputOutOfView() = 0;
};

class IUIViewService;

/// The wish to open one view. The service makes it, its maker fills and executes it:
///   const auto request = views_->CreateViewRequest<GenericPopup>();
///   request->AddViewParameter("Title", title).AddViewParameter("Coins", 500);
///   co_await request->Execute(views_.Service());
class IUIViewRequest : public virtual engine::Tracked, public std::enable_shared_from_this<IUIViewRequest> {
public:
    /// Hosts an older popup.
    bool IsLegacy() const { return subType_ != nullptr; }
    const std::string& ViewTypeName() const { return viewType_->Name(); }
    /// The class of the older popup that it shows; empty without one.
    std::string SubTypeName() const { return subType_ ? subType_->Name() : std::string(); }
    const engine::Type* SubType() const { return subType_; }

    template <class T>
    IUIViewRequest& AddViewParameter(const std::string& key, T value) {
        viewParameters_.Set(key, std::move(value));
        return *this;
    }
    const ViewParameters& GetViewParameters() const { return viewParameters_; }
    /// What isn't for the view but for whoever handles the request.
    template <class T>
    IUIViewRequest& AddParameter(const std::string& key, T value) {
        parameters_.Set(key, std::move(value));
        return *this;
    }
    /// Of the scene that shows it: that of the player's language, or empty for the one of all.
    const std::string& Locale() const { return locale_; }

    /// Ends when the view is open and has had its intro; fails when there is no such view.
    engine::Task<> Execute(IUIViewService& service);
    /// None before it is there, and after it is gone.
    IUIView* View() const { return view_.Get(); }

private:
    friend class UIViewService;
    friend class IUIViewService;

    const engine::Type* viewType_ = nullptr;
    const engine::Type* subType_ = nullptr;
    ViewParameters parameters_, viewParameters_;
    std::string locale_;
    engine::Ref<IUIView> view_;
    engine::Ref<engine::Scene> scene_;  ///< its own, from the load to the unload
    bool isCloseWanted_ = false;        ///< somebody closed it before it was open
};
using ViewRequestPtr = std::shared_ptr<IUIViewRequest>;

}  // namespace Kestrow::SDK::Views
