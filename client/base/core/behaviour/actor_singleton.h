#pragma once

#include "client/base/core/behaviour/actor.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Behaviour {

struct ActorSingletonFlag {
    struct ICanSpawn {};  ///< made when it is first asked for
};
struct DefaultActorSingleton : ActorSingletonFlag, ActorSingletonFlag::ICanSpawn {};

/// An actor of which there is one, which outlives scenes and is made when it is first asked for:
///   class RoutineHost : public ActorSingleton<RoutineHost> {};
/// A second one in a scene stays there without doing anything.
template <class TActorSingletonType, std::derived_from<ActorSingletonFlag> TActorSingletonFlag = DefaultActorSingleton>
class ActorSingleton : public ActorBase<PersistentActor> {
public:
    /// None while the game isn't playing.
    static TActorSingletonType* Instance() {
        if (!instance_ && engine::Application::IsPlaying()) {
            instance_ = Find();
            if (instance_) instance_->Object().MakePersistent();
        }
        return instance_.Get();
    }
    static TActorSingletonType* GetInstance() { return Instance(); }

protected:
    void SetupActor() override {
        auto* self = dynamic_cast<TActorSingletonType*>(this);
        if (!self || (instance_ && instance_ != self)) {
            SetAlive(false);
            return SetEnabled(false);
        }
        instance_ = self;
        ActorBase::SetupActor();
    }

private:
    static TActorSingletonType* Find() {
        if constexpr (std::is_base_of_v<ActorSingletonFlag::ICanSpawn, TActorSingletonFlag>)
            return &engine::SceneObject::Create(engine::TypeOf<TActorSingletonType>().FullName())
                        .template Add<TActorSingletonType>();
        else
            return engine::Application::Current().Scenes().FindFirst<TActorSingletonType>();
    }

    static inline engine::Ref<TActorSingletonType> instance_;
};

}  // namespace Kestrow::SDK::Behaviour
