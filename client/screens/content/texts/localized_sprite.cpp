#include "client/screens/content/texts/localized_sprite.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/texts/locale_codes.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"

using KestrowLib::ILocales;

void LocalizedSprite::Describe(engine::ClassBuilder<LocalizedSprite>& type) {
    type.Base<Component>().Field("OnAwake", &LocalizedSprite::appliesOnAwake_);
}

void LocalizedSprite::Created() {
    sprite_ = Get<engine::SpriteRenderer>();
    if (appliesOnAwake_ && sprite_) UpdateSpriteLocale();
}

void LocalizedSprite::EnabledChanged(bool enabled) {
    auto& event = ILocales::Current().OnLocalesUpdated;
    event.RemoveListener<&LocalizedSprite::OnLocalesUpdated>(this);
    if (!enabled) return;
    event.AddListener<&LocalizedSprite::OnLocalesUpdated>(this);
    if (shown_) OnLocalesUpdated(ILocales::Current().LocaleCode());  // it may have changed meanwhile
}

void LocalizedSprite::Frame() {
    if (!sprite_ || !sprite_->Sprite() || sprite_->Sprite() != shown_) UpdateSpriteLocale();
}

void LocalizedSprite::OnLocalesUpdated(const std::string& localeCode) {
    if (localeCode != localeCode_) UpdateSpriteLocale();
}

void LocalizedSprite::UpdateSpriteLocale() {
    if (sprite_ && sprite_->Sprite()) return SetSprite(sprite_->Sprite());
    if (std::exchange(hasWarned_, true)) return;
    KestrowLib::KWLog::W(KestrowLib::CommonLogCategories::UI)("LocalizedSprite {0} has a null sprite and wont work.",
                                                              Object().Path());
}

void LocalizedSprite::SetSprite(const SpritePtr& sprite) {
    localeCode_ = ILocales::Current().LocaleCode();
    SpritePtr variant = FindVariant(sprite->name, localeCode_);
    if (!variant) {
        localeCode_ = KestrowLib::LocaleCodes::GetFallbackLocaleCode();
        variant = FindVariant(sprite->name, localeCode_);
    }
    shown_ = variant ? variant : sprite;
    sprite_->SetSprite(shown_);
}

bool LocalizedSprite::IsLocalizedSprite(std::string_view name) {
    const std::size_t end = name.rfind('_');
    return end != name.npos && std::ranges::find(KestrowLib::LocaleCodes::Locales, name.substr(end + 1)) !=
                                   std::end(KestrowLib::LocaleCodes::Locales);
}

LocalizedSprite::SpritePtr LocalizedSprite::FindVariant(const std::string& name, const std::string& localeCode) {
    if (!IsLocalizedSprite(name)) return nullptr;
    const std::string variant = name.substr(0, name.rfind('_') + 1) + localeCode;
    return engine::Application::Current().Assets().Load<const engine::Sprite>(variant);
}
