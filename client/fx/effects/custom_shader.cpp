/*
 * Keeps the values that a shader gets and writes them to the parameters of the renderer on the
 * same object. They come from a preset, from the component's own list and from parameters
 * registered with SetParam. Refresh writes them in that order, so the later source wins where
 * names are equal. Each name written is remembered, so that a change of preset can take the old
 * values away first. A registered parameter writes itself again through its owner when its value
 * changes, and the hue loop at the end relies on that.
 */
#include "client/fx/effects/custom_shader.h"

#include <algorithm>

#include "client/content/resources/redirector.h"
#include "client/util/engine/color_extensions.h"
#include "engine/app/application.h"
#include "engine/gfx/material.h"

namespace KestrowLib {

using Value = engine::MaterialParameters::Value;
using Param = CustomShader::Param;

namespace {

/// What a file says as a shader takes it.
Value ToShaderValue(const engine::Value& value) {
    if (const auto* text = value.If<std::string>()) {
        const engine::Color c =
            Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML(*text, engine::Color::White());
        return engine::Vec4{c.r, c.g, c.b, c.a};
    }
    const auto* list = value.If<engine::ValueList>();
    // A list needs four numbers to become a vector, and any after the fourth are ignored. A
    // shorter one, such as [1, 0, 0], is no number either and ends as 0.
    if (!list || list->size() < 4) return value.IsNumber() ? float(value.ToDouble()) : 0.f;
    const auto number = [&](std::size_t i) { return float((*list)[i].ToDouble()); };
    return engine::Vec4{number(0), number(1), number(2), number(3)};
}

}  // namespace

void ShaderValue::Describe(engine::ClassBuilder<ShaderValue>& type) {
    type.Field("name", &ShaderValue::name).Field("value", &ShaderValue::value);
}

void ShaderPreset::Describe(engine::ClassBuilder<ShaderPreset>& type) {
    type.Base<DataAsset>()
        .Field("presetShader", &ShaderPreset::PresetShader)
        .Field("useDefaultShader", &ShaderPreset::UseDefaultShader)
        .Field("vertextColor", &ShaderPreset::VertextColor)
        .Field("params", &ShaderPreset::Params);
}

std::shared_ptr<const ShaderPreset> ShaderPreset::LoadOrNull(const std::string& name) {
    const std::string path = "Presets/" + name;
    // A preset that does not exist gives null instead of a failed load.
    return Redirector::Exists(path) ? Redirector::LoadResource<ShaderPreset>(path) : nullptr;
}

// A parameter

CustomShader::CustomParam::CustomParam(std::string name, float value, float least, float most)
    : CustomParam(std::move(name), ParamType::Range, value) {
    least_ = least;
    most_ = most;
}

float CustomShader::CustomParam::FloatVal() const {
    const float* const value = std::get_if<float>(&value_);
    if (!value) return 0;
    // The limits apply on reading, while value_ keeps what was set: with limits 0 and 1, a stored
    // 1.5 reads as 1.
    return type_ == ParamType::Range ? std::max(least_, std::min(*value, most_)) : *value;
}

engine::Color CustomShader::CustomParam::ColorVal() const {
    const auto* const value = std::get_if<engine::Vec4>(&value_);
    return value ? engine::Color{value->x, value->y, value->z, value->w} : engine::Color{};
}

void CustomShader::CustomParam::Set(Value value) {
    // An equal value is not written again. Before SetParam has set an owner, a new value is only
    // stored.
    if (value == value_) return;
    value_ = std::move(value);
    if (owner_) owner_->Write(*this);
}

// The component

void CustomShader::Describe(engine::ClassBuilder<CustomShader>& type) {
    type.Base<Component>()
        .Field("enableTime", &CustomShader::enableTime_)
        .Field("enableRealTime", &CustomShader::enableRealTime_)
        .Field("preset", &CustomShader::preset_)
        .Field("params", &CustomShader::firstParams_);
}

void CustomShader::Write(const std::string& name, const Value& value) {
    auto* const renderer = Get<engine::Renderer>();
    if (!renderer) return;
    // The visit hands Set the held type itself, a float or a vector, and not the variant.
    std::visit([&](const auto& held) { renderer->Parameters().Set(name, held); }, value);
    if (std::ranges::find(written_, name) == written_.end()) written_.push_back(name);
}

void CustomShader::Write(const CustomParam& param) {
    // With a preset that uses the default shader the parameter keeps its value unwritten, and
    // Refresh writes it once another preset is set.
    if (preset_ && preset_->UseDefaultShader) return;
    Write(param.name_, param.type_ == ParamType::Range ? Value(param.FloatVal()) : param.value_);
}

/// Everything anew, after the look has changed.
void CustomShader::Refresh() {
    auto* const renderer = Get<engine::Renderer>();
    if (!renderer) return;
    // The list is emptied before the loop, because the writes below fill it again with the names
    // of the new look.
    for (const std::string& name : std::exchange(written_, {})) renderer->Parameters().Remove(name);
    if (preset_ && preset_->UseDefaultShader) {
        renderer->SetMaterial(nullptr);
        renderer->SetColor(preset_->VertextColor);
        return;
    }
    auto& assets = engine::Application::Current().Assets();
    const bool hasShader = preset_ && !preset_->PresetShader.empty();
    renderer->SetMaterial(hasShader ? assets.Load<const engine::Material>(preset_->PresetShader) : nullptr);
    // The order decides: if the preset gives a name 1, firstParams_ gives it 2 and a registered
    // parameter holds 3, the renderer ends with 3.
    if (preset_)
        for (const ShaderValue& param : preset_->Params) Write(param.name, ToShaderValue(param.value));
    for (const ShaderValue& param : firstParams_) Write(param.name, ToShaderValue(param.value));
    for (const Param& param : params_) Write(*param);
}

Param CustomShader::GetParam(const std::string& name) const {
    const auto found = std::ranges::find(params_, name, [](const Param& param) { return param->name_; });
    return found == params_.end() ? nullptr : *found;
}

CustomShader* CustomShader::FindIn(const engine::SceneObject& object) {
    const auto all = object.GetAllInTree<CustomShader>(true);
    return all.empty() ? nullptr : all.front();
}

Param CustomShader::SetParam(const Param& param) {
    // Name and type must both match. A known parameter is updated in place, so those who already
    // hold it see the new value; callers should keep the returned pointer, since the one passed in
    // may not be the one in use.
    const auto known = std::ranges::find_if(
        params_, [&](const Param& held) { return held->name_ == param->name_ && held->type_ == param->type_; });
    const Param used = known == params_.end() ? params_.emplace_back(param) : *known;
    // The fields are set directly and written once at the end, when value, limits and owner all
    // fit together. Set would skip an equal value even if the limits had changed.
    used->value_ = param->value_;
    used->least_ = param->least_;
    used->most_ = param->most_;
    used->owner_ = this;
    Write(*used);
    return used;
}

void CustomShader::SetPreset(std::shared_ptr<const ShaderPreset> preset) {
    // Presets are compared by pointer, so setting the same one again does not refresh anything.
    if (preset == preset_) return;
    preset_ = std::move(preset);
    Refresh();
}

void CustomShader::LateFrame() {
    const auto& clock = engine::Application::Current().Clock();
    if (enableTime_) Write(TIME_PARAM_NAME, clock.Time());
    if (enableRealTime_) Write(REAL_TIME_PARAM_NAME, float(clock.RealTime()));
    if (!enableTime_ && !enableRealTime_) Component::LateFrame();
}

// The loop

void ShaderHUELoop::Describe(engine::ClassBuilder<ShaderHUELoop>& type) {
    type.Base<Component>()
        .Field("activateOnAwake", &ShaderHUELoop::activeLoop_)
        .Field("speedHueShiftParam", &ShaderHUELoop::speedHueShiftParam_)
        .Field("satParamCalled", &ShaderHUELoop::satParamCalled_);
}

void ShaderHUELoop::Created() {
    auto* const shader = Get<CustomShader>();
    // Without a CustomShader on the object both parameters stay null, and Frame stops at its check
    // of the first.
    if (!shader) return;
    hueShiftShaderParam_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_HueShift", 0.f));
    satShaderParam_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_Sat", 1.f));
}

void ShaderHUELoop::Frame() {
    if (!activeLoop_ || !hueShiftShaderParam_) return;
    const float hue =
        hueShiftShaderParam_->FloatVal() + speedHueShiftParam_ * engine::Application::Current().Clock().Delta();
    // A full turn is taken off at 360, so the hue goes round: 355 plus a step of 10 becomes 5.
    hueShiftShaderParam_->SetFloatVal(hue >= 360 ? hue - 360 : hue);
    satShaderParam_->SetFloatVal(satParamCalled_);
}

}  // namespace KestrowLib
