#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "client/shell/neighbours/i_notice_place.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// Gives the board as much of the screen as there is, and puts everything else around it: above and below on a screen
/// that stands, beside it on one that lies. The board keeps its place in the world; the camera comes nearer.
/// Sits on the canvas of the match.
class MatchLayout : public Actor, public KestrowLib::INoticePlace {
public:
    static void Describe(ClassBuilder<MatchLayout>& type);

    /// Beside the boxes, the dice, the pawns at home and the paths; below the menu while that is open there.
    std::optional<engine::Rect> Room() const override;

protected:
    void OnAwake() override;
    void Frame() override;
    /// After the canvas and its safe area.
    int PassOrder() const override { return -998; }

private:
    using Part = Ref<engine::RectTransform>;
    /// Canvas units from the middle of the screen, y up.
    struct Area {
        float left, right, bottom, top;
        float Width() const { return right - left; }
        float Height() const { return top - bottom; }
        engine::Vec2 Middle() const { return {(left + right) / 2, (bottom + top) / 2}; }
    };
    void Arrange();
    /// Menu, boxes, board, boxes, buttons: one below the other.
    void ArrangeRows(const Area& free);
    /// The same for screens so wide that the upper boxes fit beside the menu.
    void ArrangeWideRows(const Area& free);
    /// The boxes beside the board, each at its own home.
    void ArrangeColumns(const Area& free);
    /// The lowest row: the chat for one thumb, whatever the other one does now in the middle, other dice at the end.
    void PutButtons(float left, float right, float y);
    /// The panel grows out of its lower left corner, or out of the right one. The scale of the panel is that of its
    /// motion.
    void PutChatPanel(engine::Vec2 corner, engine::Vec2 size, bool isRight = false);
    void ShowBoard(engine::Vec2 middle, float size);
    void Put(const Part& part, engine::Vec2 place, float scale = 1);
    /// The lower ones, then the upper ones: pairs at the same distance from the middle.
    void PutBoxes(std::size_t first, engine::Vec2 middle, float distance, engine::Vec2 size);
    void PutHint(engine::Vec2 place, float width);
    void PutPrize(engine::Vec2 place, engine::Vec2 size);
    /// The buttons that the server may send: two places.
    void PutRemoteButtons(engine::Vec2 place, float distance);

    std::vector<Ref<engine::Canvas>> canvases_;  ///< that follow the camera
    Part safe_;
    std::vector<Part> boxes_;  ///< counter-clockwise from the lower left
    std::vector<Part> hints_;  ///< that take the same place in turns
    Part messages_, reRoll_, prize_, remoteButtons_;
    Part menu_;                      ///< what its button opens
    Part chat_, chatPanel_;          ///< the button, and what it opens
    Ref<engine::Transform> stakes_;  ///< whence the coins of the prize come: the middle of the board
    Area notices_{};                 ///< where short news may lie
    engine::Vec2 arrangedFor_, arrangedSafe_;
};

}  // namespace TandrelRudivirod::Presentation
