#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/gfx/sprite.h"
#include "engine/scene/component.h"

namespace engine {
class SpriteRenderer;
}

/// Shows the player's variant of a picture with writing in it: "sign_en" becomes "sign_es" for Spanish. Without a
/// variant of the language that of the fallback language is shown, or else the picture stays as it is. Whoever gives
/// the renderer another picture need not care for the language.
class LocalizedSprite : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<LocalizedSprite>& type);

    /// The name ends with a language of the game.
    static bool IsLocalizedSprite(std::string_view name);

protected:
    void Created() override;
    void EnabledChanged(bool enabled) override;
    void Frame() override;

private:
    using SpritePtr = std::shared_ptr<const engine::Sprite>;

    void UpdateSpriteLocale();
    void SetSprite(const SpritePtr& sprite);
    void OnLocalesUpdated(const std::string& localeCode);
    /// None when there is no such variant.
    static SpritePtr FindVariant(const std::string& name, const std::string& localeCode);

    bool appliesOnAwake_ = true;
    engine::SpriteRenderer* sprite_ = nullptr;  // of the same object
    SpritePtr shown_;
    std::string localeCode_;
    bool hasWarned_ = false;
};
