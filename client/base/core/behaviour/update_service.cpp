#include "client/base/core/behaviour/update_service.h"

namespace Kestrow::SDK::Services::Time {
namespace {

class UpdateServiceNull : public IUpdateService {
public:
    void AddListener(Listener) override {}
    void AddLateListener(Listener) override {}
    void AddFixedListener(Listener) override {}
    void RemoveListener(const Listener&) override {}
};

}  // namespace

void IUpdateService::Describe(engine::ClassBuilder<IUpdateService>& type) {
    type.With(KestrowLib::IOC::ServiceAttribute().Null<UpdateServiceNull>());
}

void UpdateActor::Frame() {
    deltaTime_ = engine::Application::Current().Clock().Delta();
    OnUpdate.InvokeSafe(deltaTime_);
}

void UpdateService::AddListener(Listener listener) {
    if (updateActor_) updateActor_->OnUpdate.AddListener(std::move(listener));
}

void UpdateService::AddLateListener(Listener listener) {
    if (updateActor_) updateActor_->OnLateUpdate.AddListener(std::move(listener));
}

void UpdateService::AddFixedListener(Listener listener) {
    if (updateActor_) updateActor_->OnFixedUpdate.AddListener(std::move(listener));
}

void UpdateService::RemoveListener(const Listener& listener) {
    if (!updateActor_) return;
    for (auto* event : {&updateActor_->OnUpdate, &updateActor_->OnLateUpdate, &updateActor_->OnFixedUpdate})
        event->RemoveListener(listener);
}

}  // namespace Kestrow::SDK::Services::Time
