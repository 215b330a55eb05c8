/*
 * Fits the look of a text to the player's language. OnStart records the look that the scene gave
 * it and listens for changes of the locales; FollowLocale remembers the new locale, and SetFont
 * applies the entry that GetLocaleFont picks for it. SetFont starts from the recorded look each
 * time, so nothing of the previous language stays behind.
 */
#include "client/screens/content/texts/locale_font_loader.h"

#include "client/base/core/neighbours/i_locales.h"

namespace Kestrow::SDK::Localization {

void LocaleFont::Describe(engine::ClassBuilder<LocaleFont>& type) {
    type.Field("LocaleCode", &LocaleFont::LocaleCode)
        .Field("NewFont", &LocaleFont::NewFont)
        .Field("LocaleMaterial", &LocaleFont::LocaleMaterial)
        .Field("Alignment", &LocaleFont::Alignment)
        .Field("forceRtl", &LocaleFont::forceRtl);
}

void LocaleFontLoader::Describe(engine::ClassBuilder<LocaleFontLoader>& type) {
    type.Base<Actor>()
        .Inject(&LocaleFontLoader::localizationService_)
        .Field("textMesh", &LocaleFontLoader::textMesh_)
        .Field("fontsPerLocale", &LocaleFontLoader::fontsPerLocale_);
}

void LocaleFontLoader::OnStart() {
    Actor::OnStart();
    if (!textMesh_) textMesh_ = Get<engine::TextRenderer>();
    if (!textMesh_) return;
    // Must be taken before the first FollowLocale, since SetFont overwrites the style and the
    // material.
    default_ = {textMesh_->Style(), textMesh_->Material()};
    KestrowLib::ILocales::Current().OnLocalesUpdated.AddListener(
        {*this, [this](const std::string&) { FollowLocale(); }});
    FollowLocale();
}

void LocaleFontLoader::FollowLocale() {
    // The event may come without a change of the language; then the text is left alone.
    // GetLocaleFont reads lastLocale_, so it is set before SetFont runs.
    if (std::string locale = localizationService_->Locale(); locale != lastLocale_) {
        lastLocale_ = std::move(locale);
        SetFont();
    }
}

/// The most exact one: that for "es_MX" goes before that for "es".
const LocaleFont* LocaleFontLoader::GetLocaleFont() const {
    const LocaleFont* best = nullptr;
    for (const LocaleFont& font : fontsPerLocale_) {
        // For "es_MX" both "es" and "es_MX" are found, and the longer code wins; of two equally
        // long ones the first stays. An empty code is found in every locale, but loses to any
        // other and ends as none.
        const bool isMeant = lastLocale_.find(font.LocaleCode) != std::string::npos;
        if (isMeant && (!best || font.LocaleCode.size() > best->LocaleCode.size())) best = &font;
    }
    return best && !best->LocaleCode.empty() ? best : nullptr;
}

void LocaleFontLoader::SetFont() {
    if (!textMesh_) return;
    const LocaleFont* const font = GetLocaleFont();
    engine::TextStyle& style = textMesh_->Style();
    style.font = font && !font->NewFont.empty() ? font->NewFont : default_.style.font;
    style.anchor = default_.style.anchor;
    style.direction = default_.style.direction;
    textMesh_->SetMaterial(font && font->LocaleMaterial ? font->LocaleMaterial : default_.material);
    if (font) {
        // Anchors count in rows of three. The division keeps the row and the alignment sets the
        // column: anchor 4 with Right gives 4 / 3 * 3 + 2 = 5.
        style.anchor = engine::TextAnchor(int(style.anchor) / 3 * 3 + int(font->Alignment));
        if (font->forceRtl) style.direction = engine::TextDirection::RightToLeft;
    }
    // Comes last, so that listeners find the finished look.
    OnFontUpdated();
}

void FontStyleConfig::Describe(ClassBuilder<FontStyleConfig>& type) {
    type.Field("FontColor", &FontStyleConfig::FontColor).Field("ShadowColor", &FontStyleConfig::ShadowColor);
}

}  // namespace Kestrow::SDK::Localization
