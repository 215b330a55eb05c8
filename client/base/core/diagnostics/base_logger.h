#pragma once

#include "client/base/core/behaviour/singleton_base.h"
#include "client/base/core/diagnostics/logger.h"
#include "client/base/core/diagnostics/logger_registry.h"

namespace Kestrow::SDK::Diagnostics {

/// Makes a logger out of a list of categories:
///   class AnimationLogger : public BaseLogger<AnimationLogger> {
///   public:
///       static Category& Skeleton() { return Instance().skeleton_; }
///   private:
///       Category skeleton_{"Skeleton", *this};
///   };
template <class TLogger>
class BaseLogger : public Containers::Singleton<TLogger>, public ILogger {
protected:
    BaseLogger() : ILogger(typeid(TLogger)) {}
    void Initialize() override { LoggerRegistry::Register(*this); }
};

}  // namespace Kestrow::SDK::Diagnostics
