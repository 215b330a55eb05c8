#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// Gives the board as much of the screen as there is, and puts everything else around it: above and below on a phone
/// that stands, beside it on one that lies. The board keeps its place in the world; the camera comes nearer.
/// Sits on the canvas of the match.
class MatchLayout : public Actor {
public:
    static void Describe(ClassBuilder<MatchLayout>& type);

protected:
    void Frame() override;
    /// After the canvas and its safe area.
    int PassOrder() const override { return -998; }

private:
    /// Canvas units from the middle of the screen, y up.
    struct Area {
        float left, right, bottom, top;
        float Width() const { return right - left; }
        float Height() const { return top - bottom; }
    };
    void Arrange();
    /// The server may send some.
    std::size_t CountRemoteButtons() const;
    void ArrangeRows(const Area& free);
    /// For screens so wide that the boxes fit beside the buttons.
    void ArrangeFullWidth(const Area& free);
    void ArrangeColumns(const Area& free);
    void ShowBoard(engine::Vec2 middle, float size);
    void Put(const Ref<engine::RectTransform>& part, engine::Vec2 place, float scale = 1);
    void PutBoxes(float left, float right, float top, float bottom, float scale);
    void PutHint(engine::Vec2 place, float width);
    void PutChat(engine::Vec2 button, engine::Vec2 panel);

    std::vector<Ref<engine::Canvas>> canvases_;  ///< that turn with the screen
    Ref<engine::RectTransform> safe_;
    std::vector<Ref<engine::RectTransform>> boxes_;  ///< counter-clockwise from the lower left
    std::vector<Ref<engine::RectTransform>> hints_;  ///< that take the same place in turns
    Ref<engine::RectTransform> messages_, reRoll_, prize_, remoteButtons_;
    Ref<engine::RectTransform> chat_, chatPanel_;  ///< the button, and what it opens, by its lower left
    Ref<engine::Transform> stakes_;                ///< whence the coins of the prize come: the middle of the board
    std::size_t arrangedButtons_ = 0;
    engine::Vec2 arrangedFor_, arrangedSafe_;
};

}  // namespace TandrelRudivirod::Presentation
