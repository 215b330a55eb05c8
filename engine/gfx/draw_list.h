#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/math/color.h"
#include "engine/math/matrix.h"
#include "engine/math/rect.h"

namespace engine {

class GraphicsDevice;
class Material;
class MaterialParameters;
struct Mesh;
class RenderTexture;
class Texture;

/// Which part of the world is drawn, and where to.
struct CameraView {
    Rect world;                       ///< the visible rectangle, in units
    Rect viewport{0, 0, 1, 1};        ///< the part of the target that it fills, from the lower left
    RenderTexture* target = nullptr;  ///< none is the screen
    std::optional<Color> background;  ///< none draws over what is there
};

/// One thing to draw. The draw list copies the mesh; the rest must live until End.
struct DrawItem {
    const Mesh* mesh = nullptr;
    Matrix transform;  ///< from the mesh's space into the world
    Color tint = Color::White();
    const Material* material = nullptr;
    const Texture* texture = nullptr;                ///< in place of the material's
    const MaterialParameters* parameters = nullptr;  ///< before the material's of the same names
    std::int32_t layer = 0;                          ///< a higher sorting layer is in front
    std::int32_t order = 0;                          ///< within the layer
    std::int64_t suborder = 0;                       ///< within the order; equal ones in the order of drawing
    std::optional<Rect> clip;                        ///< in units of the world: nothing is drawn outside
};

/// Collects what a camera sees and draws it from back to front in few calls: what looks alike is taken together
/// wherever nothing of another kind lies between. Allocates nothing once it has seen a few frames.
class DrawList {
public:
    struct Statistics {
        int items = 0;
        int drawCalls = 0;
        int triangles = 0;
    };

    explicit DrawList(GraphicsDevice& device);
    ~DrawList();

    /// Clears the stencil, and the background if there is one.
    void Begin(const CameraView& camera);
    /// False when the camera doesn't see it.
    bool Draw(const DrawItem& item);
    void End();

    /// Summed up over all cameras since the last reset.
    const Statistics& Counted() const;
    void ResetStatistics();

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
