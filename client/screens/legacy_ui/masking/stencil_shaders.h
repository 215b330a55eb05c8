#pragma once

#include "client/screens/fx/effects/custom_shader.h"

namespace KestrowLib {

/// Has its object take part in a mask, by values of its CustomShader. Which value of the stencil counts is told by the
/// masking group that it belongs to, see MaskingGroup.
class StencilShader : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<StencilShader>& type);

    /// -1: as before.
    virtual void UpdateCustomParams(int stencilValue = -1);

protected:
    void Created() override { UpdateCustomParams(); }
    void EnabledChanged(bool enabled) override;
    void SetParam(const char* name, float value);
    /// Of those that leave their shape in the stencil.
    void SetSurfaceParams(float& alphaCutOff, float comparison, float operation);
};

/// Is drawn only where a surface lies.
class StencilContent : public StencilShader {
public:
    static void Describe(engine::ClassBuilder<StencilContent>& type);
    void UpdateCustomParams(int stencilValue = -1) override;

    int StencilComp = 3;  ///< how the stencil has to compare, as materials count it: 3 equal
};

/// The shape within which the content is seen, as far as its picture is opaque.
class StencilSurface : public StencilShader {
public:
    static void Describe(engine::ClassBuilder<StencilSurface>& type);
    void UpdateCustomParams(int stencilValue = -1) override;

    /// From 0 to 1: what is more transparent than that doesn't count.
    float AlphaCutOff = 0.01f;
};

/// A shape that lies within another one itself.
class StencilSurfaceMasked : public StencilShader {
public:
    static void Describe(engine::ClassBuilder<StencilSurfaceMasked>& type);
    void UpdateCustomParams(int stencilValue = -1) override;

    float AlphaCutOff = 0.01f;
};

}  // namespace KestrowLib
