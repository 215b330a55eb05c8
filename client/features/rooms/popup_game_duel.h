#pragma once

#include <string_view>
#include <vector>

#include "client/base/core/neighbours/i_popups.h"
#include "client/screens/legacy_ui/actions/composite_actions.h"
#include "client/screens/legacy_ui/popups/popup.h"

namespace KestrowLib {

class Avatar;

/// One of those who play: "LabelNickname", "LabelLevel", and the face on its own picture.
class GameDuelPlayerWidget : public Node {
public:
    static void Describe(engine::ClassBuilder<GameDuelPlayerWidget>& type);
    void Init(std::int64_t kestrowId, const std::string& nickname, std::int64_t level);
};

/// Who plays against whom: slides in when a match at an older table begins, and leaves by itself. There is one class
/// for each number of players. Children: "WidgetPlayer1", "WidgetPlayer2" … and what the classes name. The table's
/// first turn waits for it, see GameScene::OnDuelPopupFinished.
class PopupGameDuel : public Popup, public IShowsData {
public:
    static void Describe(engine::ClassBuilder<PopupGameDuel>& type);

    /// The boxes of the table; those that are off have nobody.
    virtual void Init(const std::vector<engine::Ref<Node>>& playerBoxes);
    /// With the boxes of the table that is on.
    void ShowData(const engine::Table&) override;

protected:
    static constexpr float DELAY_INIT = 0.3f, ANIM_TIME = 2, HIDE_ANIM_TIME = 0.125f;  ///< seconds

    void OnAwake() override;
    void OnDie() override;
    NodeActionPtr GetOutroTween() override;

    /// The background slides to the middle of its parent, and back at the end.
    void RunBgAnimation(std::string_view background);
    /// Pops up between them. One of the signs closes the popup.
    void RunVsAnimation(std::string_view sign, float startScale, float endScale, bool closes);

private:
    void TellScene();

    std::shared_ptr<NodeActionParallel> reverseCloseAnimation_;
    bool isSceneTold_ = false;
};

class PopupGameDuelVs2 : public PopupGameDuel {
public:
    static void Describe(engine::ClassBuilder<PopupGameDuelVs2>& type);

protected:
    void OnStart() override;
};
class PopupGameDuelVs3 : public PopupGameDuel {
public:
    static void Describe(engine::ClassBuilder<PopupGameDuelVs3>& type);

protected:
    void OnStart() override;
};
class PopupGameDuelVs4 : public PopupGameDuel {
public:
    static void Describe(engine::ClassBuilder<PopupGameDuelVs4>& type);

protected:
    void OnStart() override;
};
class PopupGameDuelVsPairs : public PopupGameDuelVs2 {
public:
    static void Describe(engine::ClassBuilder<PopupGameDuelVsPairs>& type);
};

}  // namespace KestrowLib
