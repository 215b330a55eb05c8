#include "client/screens/legacy_ui/controls/progress_bar.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/fx/actions/tweener.h"
#include "engine/app/application.h"
#include "engine/culture/composite_format.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {
namespace {

constexpr double Never = std::numeric_limits<double>::infinity();

double GameTime() { return engine::Application::Current().Clock().Time(); }

/// How far a motion of such a length is; one without a length is over.
float PartOf(double startTime, double seconds) {
    return seconds > 0 ? float(std::clamp((GameTime() - startTime) / seconds, 0., 1.)) : 1;
}

}  // namespace

void ProgressBar::Describe(engine::ClassBuilder<ProgressBar>& type) {
    type.Base<Widget>()
        .Field("startDelay", &ProgressBar::startDelay_)
        .Field("defaultProgress", &ProgressBar::defaultProgress_)
        .Field("duration", &ProgressBar::duration_)
        .Field("playOnStart", &ProgressBar::playOnStart_)
        .Field("usePreset", &ProgressBar::usePreset_)
        .Field("fillColor", &ProgressBar::fillColor_)
        .Field("backColor", &ProgressBar::backColor_)
        .Field("easingFunction", &ProgressBar::easing_);
}

void ProgressBar::OnAwake() {
    using Param = CustomShader::CustomParam;
    Widget::OnAwake();
    UpdateHandlers::RegisterUpdateCallback(*this);
    auto* shader = CustomShader::FindIn(Object());
    if (!shader) return KWLog::W(CommonLogCategories::UI)("Controller requires a GameObject with a CustomShader");
    alphaParam_ = shader->SetParam(std::make_shared<Param>("_Alpha", shown_));
    if (usePreset_) return;
    fillParam_ = shader->SetParam(std::make_shared<Param>("_FirstColor", fillColor_));
    backParam_ = shader->SetParam(std::make_shared<Param>("_SecondColor", backColor_));
}

void ProgressBar::OnStart() {
    Widget::OnStart();
    if (!playing_ && progress_ == 0) SetProgress(defaultProgress_, playOnStart_, float(startDelay_));
}

void ProgressBar::SetFillColor(const engine::Color& color) {
    fillColor_ = color;
    if (fillParam_) fillParam_->SetColorVal(color);
}

void ProgressBar::SetBackColor(const engine::Color& color) {
    backColor_ = color;
    if (backParam_) backParam_->SetColorVal(color);
}

void ProgressBar::Show(float alpha) {
    shown_ = alpha;
    if (alphaParam_) alphaParam_->SetFloatVal(alpha);
}

void ProgressBar::SetProgress(float progress, bool start, float startDelay) {
    initialProgress_ = shown_;
    progress_ = progress;
    playing_ = start && duration_ > 0 && alphaParam_;
    startTime_ = GameTime() + startDelay;
    stopTime_ = Never;
    if (!playing_) Show(progress);
}

void ProgressBar::StopAnimation(float delay) { stopTime_ = GameTime() + delay; }

float ProgressBar::UpdateAlpha() {
    const float part = PartOf(startTime_, double(duration_) * std::abs(progress_ - initialProgress_));
    return part < 1 ? initialProgress_ + (progress_ - initialProgress_) * Tweener::EaseOut(easing_, part) : progress_;
}

void ProgressBar::OnUpdate() {
    Widget::OnUpdate();
    if (!playing_ || GameTime() < startTime_) return;
    if (GameTime() >= stopTime_) {
        playing_ = false;
        return;
    }
    Show(UpdateAlpha());
    if (shown_ != progress_ || PartOf(startTime_, double(duration_) * std::abs(progress_ - initialProgress_)) < 1)
        return;
    playing_ = false;
    if (progress_ >= 1) OnFillBarCompleted();
}

// The bar that counts

std::vector<engine::EnumValue> EnumNames(ProgressBarMask::ProgressFormat*) {
    return {{"None", 0}, {"Percent", 1}, {"Value_Div_Total", 2}, {"Value", 3}};
}

void ProgressBarMask::Describe(engine::ClassBuilder<ProgressBarMask>& type) {
    type.Base<WidgetContainer>()
        .Field("horizontal", &ProgressBarMask::horizontal_)
        .Field("minPercentSize", &ProgressBarMask::minPercentSize_)
        .Field("maxPercentSize", &ProgressBarMask::maxPercentSize_)
        .Field("format", &ProgressBarMask::format_)
        .Field("animationDuration", &ProgressBarMask::animationDuration_)
        .Field("easingFunction", &ProgressBarMask::easing_)
        .Field("showOnZero", &ProgressBarMask::showOnZero_);
}

ProgressBarMask::Part ProgressBarMask::FindPart(std::string_view name) const {
    engine::SpriteRenderer* sprite = GetChildSprite(name);
    return sprite ? Part{sprite, sprite->LocalBounds(), sprite->Transform().LocalPosition()} : Part();
}

void ProgressBarMask::OnAwake() {
    WidgetContainer::OnAwake();
    fill_ = FindPart("SpriteBarFill");
    mask_ = FindPart("SpriteBarMask");
    label_ = GetChildLabel("LabelBarProgress");
    if (progressOld_ >= 0) return Show(double(progressOld_));  // it counted before it was switched on
    for (const Part* part : {&fill_, &mask_}) Resize(*part, 0);
}

bool ProgressBarMask::UpdateProgress(std::int64_t progress, std::int64_t total, bool animate) {
    const bool isFull = progress >= total;
    if (!animating_ && progress == progressOld_ && total == total_) return isFull;
    if (total != total_) progressOld_ = 0;
    progressOld_ = std::max<std::int64_t>(progressOld_, 0);
    total_ = total;
    animating_ = animate;
    if (animate) {
        startAnimTime_ = GameTime();
        progressNew_ = progress;
    } else {
        progressOld_ = progress;
        UpdateProgress();
    }
    return isFull;
}

void ProgressBarMask::OnUpdate() {
    WidgetContainer::OnUpdate();
    if (animating_) UpdateProgress();
}

double ProgressBarMask::Preview() {
    const float part = PartOf(startAnimTime_, animationDuration_);
    if (part < 1)
        return double(progressOld_) + double(Tweener::EaseOut(easing_, part)) * double(progressNew_ - progressOld_);
    animating_ = false;
    progressOld_ = progressNew_;
    return double(progressOld_);
}

void ProgressBarMask::UpdateProgress() {
    Show(animating_ ? Preview() : double(progressOld_));
    OnProgressUpdated();
    if (animating_) return;
    OnEndAnimating();
    if (progressOld_ >= total_) OnProgressFull(true);
}

void ProgressBarMask::Show(double shown) {
    const float percent = total_ < 1 ? 100 : float(std::min(100., shown * 100 / double(total_)));
    if (label_ && format_ != ProgressFormat::None) {
        const engine::Value value = std::int64_t(std::nearbyint(shown));
        const char* const text = format_ == ProgressFormat::Value ? "{0}" : "{0}/{1}";
        label_->SetText(format_ == ProgressFormat::Percent
                            ? Extensions::MiscExt::Percentage(percent / 100)
                            : engine::FormatText(ILocales::Current().CI(), text, {value, total_}));
    }
    Resize(fill_, percent);
    Resize(mask_, percent);
}

void ProgressBarMask::Resize(const Part& part, float percent) const {
    if (!part.sprite) return;
    if (!showOnZero_) part.sprite->Object().SetActive(percent > 0);
    const float share =
        percent >= 100 ? 1 : (minPercentSize_ + percent * (maxPercentSize_ - minPercentSize_) / 100) / 100;
    const engine::Vec2 full = part.full.Size();
    part.sprite->SetSize(horizontal_ ? engine::Vec2{full.x * share, full.y} : engine::Vec2{full.x, full.y * share});
    // Its left and lower edges stay where they are.
    const engine::Vec2 shift = part.full.Min() - part.sprite->LocalBounds().Min();
    part.sprite->Transform().SetLocalPosition(part.place + engine::Vec3{shift, 0});
}

}  // namespace KestrowLib
