/*
 * Keeps named shader values for an object and writes them into the parameters of its renderer.
 * Values come from a preset, from the component's own list and from SetParam, and Refresh writes
 * them in an order in which the more specific ones win. Written names are remembered, so that a
 * change of preset can first remove what the old one left. A parameter knows the component that
 * holds it, so changing its value reaches the renderer at once; the hue loop relies on this in
 * each frame.
 */
#include "client/screens/fx/effects/custom_shader.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/base/util/engine/color_extensions.h"
#include "client/screens/content/resources/redirector.h"
#include "engine/app/application.h"
#include "engine/gfx/material.h"

namespace KestrowLib {

using Value = engine::MaterialParameters::Value;
using Param = CustomShader::Param;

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
    return Redirector::Exists(path) ? Redirector::LoadResource<ShaderPreset>(path) : nullptr;
}

void ShaderPreset::LoadOrNullAsync(const std::string& name,
                                   engine::Delegate<void(std::shared_ptr<ShaderPreset>)> onFinished) {
    const std::string path = "Presets/" + name;
    // The answer for a missing preset comes before this call returns, so the caller must be ready
    // for it by then.
    if (!Redirector::Exists(path)) return onFinished(nullptr);
    Redirector::LoadResourceAsync<ShaderPreset>(path, std::move(onFinished));
}

// Points into Params, so the result lasts only as long as that list is unchanged. The first of
// several equal names is found.
const ShaderValue* ShaderPreset::GetCustomParam(const std::string& name) const {
    const auto found = std::ranges::find(Params, name, &ShaderValue::name);
    return found == Params.end() ? nullptr : &*found;
}

// A parameter

using CustomParam = CustomShader::CustomParam;

std::shared_ptr<CustomParam> CustomParam::TextureOffset(std::string name, engine::Vec2 value) {
    const engine::Vec4 held{value.x, value.y, 0, 0};
    return std::shared_ptr<CustomParam>(new CustomParam(std::move(name), ParamType::TextureOffset, held));
}

// The scale is held in x and y too, like an offset; Write moves it to the z and w of the shared
// area.
std::shared_ptr<CustomParam> CustomParam::TextureScale(std::string name, engine::Vec2 value) {
    const engine::Vec4 held{value.x, value.y, 0, 0};
    return std::shared_ptr<CustomParam>(new CustomParam(std::move(name), ParamType::TextureScale, held));
}

// The form of the value decides the kind: text becomes a colour, a number a float, two numbers a
// texture offset, three a range and four or more a vector of the first four. What fits none of
// these becomes 0.
std::shared_ptr<CustomParam> CustomParam::Read(const ShaderValue& read) {
    if (const auto* text = read.value.If<std::string>())
        return std::make_shared<CustomParam>(
            read.name, Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML(*text, engine::Color::White()));
    const auto* const list = read.value.If<engine::ValueList>();
    const auto number = [&](std::size_t i) { return float((*list)[i].ToDouble()); };
    // number() dereferences the list, so it may only be called below this check.
    if (!list || list->size() < 2)
        return std::make_shared<CustomParam>(read.name, read.value.IsNumber() ? float(read.value.ToDouble()) : 0.f);
    if (list->size() == 2) return TextureOffset(read.name, {number(0), number(1)});
    if (list->size() == 3) return std::make_shared<CustomParam>(read.name, number(0), number(1), number(2));
    return std::make_shared<CustomParam>(read.name, engine::Vec4{number(0), number(1), number(2), number(3)});
}

// The kind counts even when only names are compared, so an offset and a scale of the same texture
// can stand side by side.
bool CustomParam::Equals(const CustomParam& other, bool justName) const {
    if (type_ != other.type_ || name_ != other.name_) return false;
    return justName || value_ == other.value_;
}

float CustomParam::FloatVal() const {
    if (const float* const value = std::get_if<float>(&value_)) return *value;
    const engine::Vec4 range = VectorVal();
    // A range holds its value in x and its limits in y and z: 5 within 0 to 1 gives 1, and -2
    // gives 0. Kinds that hold neither a float nor a range give 0.
    return type_ == ParamType::Range ? std::max(range.y, std::min(range.x, range.z)) : 0;
}

void CustomParam::SetFloatVal(float value) {
    // A range keeps its value here, and Set turns the float away if the parameter holds something
    // else.
    if (type_ != ParamType::Range) Set(value);
}

engine::Vec4 CustomParam::VectorVal() const {
    const auto* const value = std::get_if<engine::Vec4>(&value_);
    return value ? *value : engine::Vec4{};
}

// Reads the vector's x, y, z and w in this order; a parameter that holds no vector gives four
// zeros.
engine::Color CustomParam::ColorVal() const {
    const engine::Vec4 value = VectorVal();
    return {value.x, value.y, value.z, value.w};
}

void CustomShader::CustomParam::Set(Value value) {
    // An equal value ends here as well, which spares the renderer a write when the same value is
    // set in each frame.
    if (value == value_ || value.index() != value_.index()) return;  // nor does it become one of another kind
    value_ = std::move(value);
    // Before a component has taken the parameter there is no owner, and the value is just kept
    // until SetParam writes it.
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
    // The visit unpacks the variant, so the renderer gets the concrete type.
    std::visit([&](const auto& held) { renderer->Parameters().Set(name, held); }, value);
    // Each name is noted once, for Refresh to remove. Without a renderer nothing is written or
    // noted.
    if (std::ranges::find(written_, name) == written_.end()) written_.push_back(name);
}

void CustomShader::Write(const CustomParam& param) {
    // A preset with the default shader takes no parameters; their values stay in params_ for a
    // later preset.
    if (preset_ && preset_->UseDefaultShader) return;
    const bool isOffset = param.type_ == ParamType::TextureOffset;
    // The renderer gets a range as one number, already held within its limits.
    if (!isOffset && param.type_ != ParamType::TextureScale)
        return Write(param.name_, param.type_ == ParamType::Range ? Value(param.FloatVal()) : param.value_);
    auto* const renderer = Get<engine::Renderer>();
    const std::string name = param.name_ + TEXTURE_AREA;
    const auto* const known = renderer ? renderer->Parameters().Find<engine::Vec4>(name) : nullptr;
    // Offset and scale share one vector, so the present one is read and only one half replaced.
    // From 0, 0, 1, 1 an offset of 0.5, 0.25 gives 0.5, 0.25, 1, 1, and a scale of 2, 2 after it
    // gives 0.5, 0.25, 2, 2.
    engine::Vec4 area = known ? *known : engine::Vec4{0, 0, 1, 1};
    const engine::Vec4 part = param.VectorVal();
    (isOffset ? area.x : area.z) = part.x;
    (isOffset ? area.y : area.w) = part.y;
    Write(name, area);
}

/// What was set while the object was off counts more than what its file says.
void CustomShader::Created() {
    std::vector<Param> all;
    for (const ShaderValue& param : firstParams_) {
        const Param read = CustomParam::Read(param);
        // Without an owner, later changes of this parameter would not reach the renderer.
        read->owner_ = this;
        if (std::ranges::none_of(params_, [&](const Param& set) { return set->Equals(*read, true); }))
            all.push_back(read);
    }
    // Those set by code go last, so Refresh also writes them last, and they win where the same
    // name exists in another kind.
    all.insert(all.end(), params_.begin(), params_.end());
    params_ = std::move(all);
    Refresh();
}

/// Everything anew, after the look has changed.
void CustomShader::Refresh() {
    auto* const renderer = Get<engine::Renderer>();
    if (!renderer) return;
    // The list is emptied before the writes below fill it again. Names that the new preset lacks
    // would otherwise keep their old values.
    for (const std::string& name : std::exchange(written_, {})) renderer->Parameters().Remove(name);
    if (preset_ && preset_->UseDefaultShader) {
        renderer->SetMaterial(nullptr);
        renderer->SetColor(preset_->VertextColor);
        return;
    }
    if (preset_) {
        auto& assets = engine::Application::Current().Assets();
        const std::string& shader = preset_->PresetShader;
        renderer->SetMaterial(shader.empty() ? nullptr : assets.Load<const engine::Material>(shader));
        // These are temporary: they get no owner and GetParam does not find them. They are written
        // before params_, so the component's own values override the preset.
        for (const ShaderValue& param : preset_->Params) Write(*CustomParam::Read(param));
    }
    for (const Param& param : params_) Write(*param);
}

// Only the name counts, so of an offset and a scale with one name the earlier in the list is
// returned.
Param CustomShader::GetParam(const std::string& name) const {
    const auto found = std::ranges::find(params_, name, [](const Param& param) { return param->name_; });
    return found == params_.end() ? nullptr : *found;
}

CustomShader* CustomShader::FindIn(const engine::SceneObject& object) {
    return Extensions::MiscExt::GetFirstOrDefault(object.GetAllInTree<CustomShader>(true));
}

// If a parameter of this name and kind is already held, it takes over the value and the one passed
// in stays unattached. Callers must therefore keep the returned one for later changes.
Param CustomShader::SetParam(const Param& param) {
    const auto known = std::ranges::find_if(
        params_, [&](const Param& held) { return held->name_ == param->name_ && held->type_ == param->type_; });
    const Param used = known == params_.end() ? params_.emplace_back(param) : *known;
    used->value_ = param->value_;
    used->owner_ = this;
    Write(*used);
    return used;
}

void CustomShader::SetPreset(std::shared_ptr<const ShaderPreset> preset) {
    if (preset == preset_) return;
    // Another copy with the same name counts as the same look and is not applied, even if its
    // contents differ. Unnamed presets are told apart by pointer alone.
    if (preset && preset_ && !preset->Name().empty() && preset->Name() == preset_->Name()) return;
    preset_ = std::move(preset);
    Refresh();
}

void CustomShader::LateFrame() {
    const auto& clock = engine::Application::Current().Clock();
    // Written by name and not as parameters, so these go out even with a default-shader preset,
    // and GetParam does not know them. Refresh removes them until the next frame writes them
    // again.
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
    if (!shader) return;
    // Keeps what SetParam returns, which may be a parameter that the shader already held; its
    // value is then reset to this one.
    hueShiftShaderParam_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_HueShift", 0.f));
    satShaderParam_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_Sat", 1.f));
}

void ShaderHUELoop::Frame() {
    // Both parameters are set together in Created, so checking one covers the other.
    if (!activeLoop_ || !hueShiftShaderParam_) return;
    const float hue =
        hueShiftShaderParam_->FloatVal() + speedHueShiftParam_ * engine::Application::Current().Clock().Delta();
    // One full turn is taken off at 360: 350 plus a step of 15 becomes 5. A step is expected to be
    // less than a turn.
    hueShiftShaderParam_->SetFloatVal(hue >= 360 ? hue - 360 : hue);
    satShaderParam_->SetFloatVal(satParamCalled_);
}

}  // namespace KestrowLib
