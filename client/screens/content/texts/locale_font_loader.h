#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/extensions/i_localization_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/serialization/hashable.h"
#include "engine/gfx/material.h"
#include "engine/math/color.h"
#include "engine/render/text_renderer.h"

namespace Kestrow::SDK::Localization {

enum class HorizontalAlignment { Left, Center, Right };
inline auto EnumNames(HorizontalAlignment*) {
    return std::vector<engine::EnumValue>{{"Left", 0}, {"Center", 1}, {"Right", 2}};
}

/// How the texts of one language, or of one culture, look.
struct LocaleFont {
    static void Describe(engine::ClassBuilder<LocaleFont>& type);

    std::string LocaleCode;  ///< "ar", "es_MX"
    std::string NewFont;     ///< a role of the font library; empty: the text's own
    std::shared_ptr<const engine::Material> LocaleMaterial;
    HorizontalAlignment Alignment = HorizontalAlignment::Left;
    bool forceRtl = false;
};

/// Gives the text beside it the font, the alignment and the writing direction of the player's language:
///   {"class": "LocaleFontLoader", "fontsPerLocale": [{"LocaleCode": "ar", "Alignment": "Right", "forceRtl": true}]}
/// In other languages it looks as its scene says.
class LocaleFontLoader : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<LocaleFontLoader>& type);

    void SetFont();
    /// The most exact entry for the present culture; none where the text's own look holds. One without a code means
    /// that it holds everywhere.
    const LocaleFont* GetLocaleFont() const;
    std::vector<LocaleFont>& FontsPerLocale() { return fontsPerLocale_; }

    engine::Delegate<void()> OnFontUpdated;

protected:
    void OnStart() override;

private:
    /// What the text looks like without an entry.
    struct Look {
        engine::TextStyle style;
        std::shared_ptr<const engine::Material> material;
    };

    void FollowLocale();

    KestrowLib::IOC::ServiceBridge<Core::Localization::ILocalizationService> localizationService_;
    engine::Ref<engine::TextRenderer> textMesh_;
    std::vector<LocaleFont> fontsPerLocale_;
    Look default_;
    std::string lastLocale_;
};

/// The colours of the texts on a loading screen.
struct FontStyleConfig : Serialization::Record<FontStyleConfig> {
    static void Describe(ClassBuilder<FontStyleConfig>& type);
    engine::Color FontColor = engine::Color::White();
    engine::Color ShadowColor{0.5f, 0.5f, 0.5f, 1};
};

}  // namespace Kestrow::SDK::Localization
