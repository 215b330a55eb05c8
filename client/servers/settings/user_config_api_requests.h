#pragma once

#include <string>

#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace KestrowLib {

/// The two calls by which the backend keeps a player's settings, one document for each bucket.
namespace UserConfigApiRequests {

using OnError = engine::Delegate<void(const std::string& error)>;

/// The answer as it comes; an empty table when the backend has none.
void GetUserPrefs(const std::string& bucket, engine::Delegate<void(const engine::Table&)> onSuccess, OnError onError);
void PostUserPrefs(const std::string& bucket, engine::Delegate<void()> onSuccess, OnError onError,
                   const engine::Table& settings);

}  // namespace UserConfigApiRequests
}  // namespace KestrowLib
