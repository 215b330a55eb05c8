#pragma once

#include <cstdint>
#include <string>

#include "client/features/older_table/ranking.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/facade/room_info.h"

namespace KestrowLib {

/// What kind of table this is, and what is played for. Children: "LabelTitle", "LabelTypeValue", "LabelBagValue",
/// "RoundInfo" with "LabelRoundValue", "ButtonClose", "ButtonAway", "ButtonRanking", "TogglePawnsMode".
class PopupGameInfo : public Popup {
public:
    static void Describe(engine::ClassBuilder<PopupGameInfo>& type);

    void Init(const RoomInfo& room);

private:
    void ShowRounds(const RoomInfo& room);
    void InitAway(const GameScene* table);
    void InitRanking(const GameScene* table, bool arePairs);
};

/// Opens it. Hidden from those who learn to play.
class WidgetButtonInfo : public Button {
public:
    static void Describe(engine::ClassBuilder<WidgetButtonInfo>& type);

    /// The present one, as long as the room knows of none that has ended.
    static inline std::int32_t NumRound = 1;

protected:
    void OnAwake() override;
    void OnStart() override;
};

/// The same in a top bar. Children: "LabelTypeValue", "LabelBagValue", "SpriteType", "Mode", "LabelModeValue",
/// "ButtonQuit". The button "ButtonMiniGameInfo" takes it to "MiniGameInfoPosition".
class MiniGameInfo : public SlidingPanel {
public:
    static void Describe(engine::ClassBuilder<MiniGameInfo>& type);

    void UpdateLabels(bool fast, bool pairs, std::int64_t bag);
    void ChangeTypeLabel(const std::string& type);
    void ChangeModeLabel(const std::string& mode);

protected:
    void OnStart() override;
    const char* TargetName() const override { return "MiniGameInfoPosition"; }
    const char* ButtonName() const override { return "ButtonMiniGameInfo"; }
};

}  // namespace KestrowLib
