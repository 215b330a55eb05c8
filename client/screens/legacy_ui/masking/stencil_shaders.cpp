#include "client/screens/legacy_ui/masking/stencil_shaders.h"

#include <algorithm>

namespace KestrowLib {
namespace {

// As materials count them.
constexpr float CompareEqual = 3, CompareAlways = 8;
constexpr float Replace = 2, Increase = 3;

}  // namespace

void StencilShader::Describe(engine::ClassBuilder<StencilShader>& type) { type.Base<Component>(); }

void StencilShader::UpdateCustomParams(int stencilValue) {
    const auto known = Object().GetOrAdd<CustomShader>().GetParam("_Stencil");
    if (!known || stencilValue != -1) SetParam("_Stencil", float(std::max(stencilValue, 0)));
}

void StencilShader::EnabledChanged(bool enabled) {
    if (enabled) UpdateCustomParams();
}

void StencilShader::SetParam(const char* name, float value) {
    auto& shader = Object().GetOrAdd<CustomShader>();
    if (const auto known = shader.GetParam(name))
        known->SetFloatVal(value);
    else
        shader.SetParam(std::make_shared<CustomShader::CustomParam>(name, value));
}

void StencilShader::SetSurfaceParams(float& alphaCutOff, float comparison, float operation) {
    alphaCutOff = std::clamp(alphaCutOff, 0.f, 1.f);
    SetParam("_AlphaCutoff", alphaCutOff);
    SetParam("_StencilComp", comparison);
    SetParam("_StencilOp", operation);
}

void StencilContent::Describe(engine::ClassBuilder<StencilContent>& type) {
    type.Base<StencilShader>().Field("stencilComp", &StencilContent::StencilComp);
}

void StencilContent::UpdateCustomParams(int stencilValue) {
    StencilShader::UpdateCustomParams(stencilValue);
    SetParam("_StencilComp", float(StencilComp));
}

void StencilSurface::Describe(engine::ClassBuilder<StencilSurface>& type) {
    type.Base<StencilShader>().Field("alphaCutOff", &StencilSurface::AlphaCutOff);
}

void StencilSurface::UpdateCustomParams(int stencilValue) {
    StencilShader::UpdateCustomParams(stencilValue);
    SetSurfaceParams(AlphaCutOff, CompareAlways, Replace);
}

void StencilSurfaceMasked::Describe(engine::ClassBuilder<StencilSurfaceMasked>& type) {
    type.Base<StencilShader>().Field("alphaCutOff", &StencilSurfaceMasked::AlphaCutOff);
}

/// Counts up where the outer surface has left its value.
void StencilSurfaceMasked::UpdateCustomParams(int stencilValue) {
    StencilShader::UpdateCustomParams(stencilValue);
    SetSurfaceParams(AlphaCutOff, CompareEqual, Increase);
}

}  // namespace KestrowLib
