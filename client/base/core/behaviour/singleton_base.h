#pragma once

#include <memory>

#include "engine/base/tracked.h"

namespace Kestrow::SDK::Containers {

/// What a singleton can do besides existing is chosen by a flag class: only the markers that it derives from count.
class SingletonFlag {};
class SingletonNoFeatures : public SingletonFlag {};

/// The one object of a class that is no scene component: made at its first use, alive until the program ends. Its class
/// has a constructor without arguments that SingletonBase may call. Main thread only.
template <class T, class Flag = SingletonNoFeatures>
class SingletonBase : public virtual engine::Tracked {
public:
    static T& Instance() {
        if (!instance_) {
            // Kept before it is initialised: whoever asks for it meanwhile gets this one, not a second.
            instance_.reset(new T());
            static_cast<SingletonBase&>(*instance_).Initialize();
        }
        return *instance_;
    }
    static T& GetInstance() { return Instance(); }
    static bool HasInstance() { return instance_ != nullptr; }

protected:
    virtual void Initialize() {}
    /// The next use makes a new one. For those that end earlier than the program.
    static void Destroy() { instance_.reset(); }

private:
    static inline std::unique_ptr<T> instance_;
};

template <class T>
using Singleton = SingletonBase<T>;

}  // namespace Kestrow::SDK::Containers
