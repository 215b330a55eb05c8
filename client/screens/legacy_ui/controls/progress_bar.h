#pragma once

#include <cstdint>

#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/servers/settings/project/easing_function.h"

namespace engine {
class SpriteRenderer;
class TextRenderer;
}  // namespace engine

namespace KestrowLib {

/// A bar that fills from the left. The CustomShader below it draws it by "_Alpha", "_FirstColor" and "_SecondColor", as
/// that of a ShapeRenderer does.
///   bar->SetProgress(0.8f, true, 0.5f);  // goes there, half a second from now
class ProgressBar : public Widget {
public:
    static void Describe(engine::ClassBuilder<ProgressBar>& type);

    /// From the old progress to the new one; at once without `start`.
    virtual void SetProgress(float progress, bool start = false, float startDelay = 0);
    float Progress() const { return progress_; }
    bool Playing() const { return playing_; }
    /// Where it is, after so many seconds.
    void StopAnimation(float delay = 0);
    void SetFillColor(const engine::Color& color);
    void SetBackColor(const engine::Color& color);

    /// A motion has come to a full bar.
    Kestrow::SDK::React::CallbackChain<> OnFillBarCompleted;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    /// What is shown now.
    virtual float UpdateAlpha();

private:
    void Show(float alpha);

    int startDelay_ = 1;
    float defaultProgress_ = 0;
    float duration_ = 1;  ///< seconds from an empty to a full bar
    bool playOnStart_ = true;
    bool usePreset_ = false;  ///< the colours are those of the shader's preset
    engine::Color fillColor_{0, 1, 0, 1}, backColor_{1, 0, 0, 1};
    Tweener::EasingFunction easing_ = Tweener::EasingFunction::Cubic;

    CustomShader::Param alphaParam_, fillParam_, backParam_;
    float progress_ = 0, initialProgress_ = 0, shown_ = 0;
    double startTime_ = 0, stopTime_ = 0;  ///< of the game
    bool playing_ = false;
};

/// A bar that counts: two pictures grow, and a label says how much. Children that it knows: "SpriteBarFill",
/// "SpriteBarMask" and "LabelBarProgress".
///   bar->Init(10, 5);
///   bar->UpdateProgress(10, true);
class ProgressBarMask : public WidgetContainer {
public:
    enum class ProgressFormat { None, Percent, Value_Div_Total, Value };

    static void Describe(engine::ClassBuilder<ProgressBarMask>& type);

    void Init(std::int64_t total, std::int64_t progress) { UpdateProgress(progress, total, false); }
    /// True for a full count.
    bool UpdateProgress(std::int64_t progress, bool animate) { return UpdateProgress(progress, total_, animate); }
    bool UpdateProgress(std::int64_t progress, std::int64_t total, bool animate);

    Kestrow::SDK::React::CallbackChain<bool> OnProgressFull;  ///< what is shown has reached the total
    Kestrow::SDK::React::CallbackChain<> OnEndAnimating;      ///< it shows the count
    Kestrow::SDK::React::CallbackChain<> OnProgressUpdated;   ///< it shows something else

protected:
    void OnAwake() override;
    void OnUpdate() override;
    /// Shows the count, or what is due on the way there.
    virtual void UpdateProgress();

private:
    struct Part {
        engine::Ref<engine::SpriteRenderer> sprite;
        engine::Rect full;  ///< its template's
        engine::Vec3 place;
    };
    Part FindPart(std::string_view name) const;
    void Show(double shown);
    void Resize(const Part& part, float percent) const;
    double Preview();

    bool horizontal_ = true;
    float minPercentSize_ = 20, maxPercentSize_ = 100;  ///< of an empty bar, and of one that is nearly full
    ProgressFormat format_ = ProgressFormat::None;
    float animationDuration_ = 1;
    Tweener::EasingFunction easing_ = Tweener::EasingFunction::Cubic;
    bool showOnZero_ = false;

    Part fill_, mask_;
    engine::Ref<engine::TextRenderer> label_;
    bool animating_ = false;
    double startAnimTime_ = 0;
    std::int64_t progressNew_ = -1, progressOld_ = -1, total_ = 100;
};
std::vector<engine::EnumValue> EnumNames(ProgressBarMask::ProgressFormat*);

}  // namespace KestrowLib
