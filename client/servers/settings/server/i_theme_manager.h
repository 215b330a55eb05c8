#pragma once

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace KestrowLib::Settings {

struct PreloadAssetDefinition;

/// Fetches what the theme of the game is made of.
class IThemeManager : public Neighbour<IThemeManager> {
public:
    /// Into the cache of downloads. Tells whether it is there.
    virtual void PreloadAsset(const PreloadAssetDefinition& /*asset*/, engine::Delegate<void(bool)> onFinished) {
        onFinished(false);
    }
};

}  // namespace KestrowLib::Settings
