#pragma once

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/ioc/service.h"

namespace Kestrow::SDK::Services::Time {

/// Lets services and other code without a component take part in the frame:
///   update_->AddListener<&Transport::OnFrame>(this);              // void OnFrame(float delta)
/// Listeners get the scaled seconds since the last frame, also those of the fixed step. One that throws stops no other.
class IUpdateService : public KestrowLib::IOC::IService {
public:
    using Listener = engine::Delegate<void(float delta)>;
    static void Describe(engine::ClassBuilder<IUpdateService>& type);

    virtual void AddListener(Listener listener) = 0;
    virtual void AddLateListener(Listener listener) = 0;
    virtual void AddFixedListener(Listener listener) = 0;
    /// From all three passes.
    virtual void RemoveListener(const Listener& listener) = 0;

    template <auto Method, class Target>
    void AddListener(Target* target) {
        AddListener(Listener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void AddLateListener(Target* target) {
        AddLateListener(Listener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void AddFixedListener(Target* target) {
        AddFixedListener(Listener::Of<Method>(target));
    }
    template <auto Method, class Target>
    void RemoveListener(Target* target) {
        RemoveListener(Listener::Of<Method>(target));
    }
};

/// Raises an event in each pass of the frame.
class UpdateActor : public Behaviour::ActorSingleton<UpdateActor> {
public:
    React::Event<float> OnUpdate, OnLateUpdate, OnFixedUpdate;
    /// The time of the last frame pass, in seconds.
    float DeltaTime() const { return deltaTime_; }

protected:
    int PassOrder() const override { return -100; }  // before the older managers
    void Frame() override;
    void LateFrame() override { OnLateUpdate.InvokeSafe(deltaTime_); }
    void FixedStep() override { OnFixedUpdate.InvokeSafe(deltaTime_); }

private:
    float deltaTime_ = 0;
};

class UpdateService : public IUpdateService {
public:
    UpdateService() : updateActor_(UpdateActor::Instance()) {}

    using IUpdateService::AddFixedListener;
    using IUpdateService::AddLateListener;
    using IUpdateService::AddListener;
    using IUpdateService::RemoveListener;
    void AddListener(Listener listener) override;
    void AddLateListener(Listener listener) override;
    void AddFixedListener(Listener listener) override;
    void RemoveListener(const Listener& listener) override;

private:
    engine::Ref<UpdateActor> updateActor_;
};

}  // namespace Kestrow::SDK::Services::Time
