#include "client/features/tutorial/step_actions.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/chat/windows/chat_widget_manager.h"
#include "client/features/game_client/game_client.h"
#include "client/features/tutorial/tutorial_step.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Tutorial {
namespace {

void Dim(const TutorialAction& action, TutorialStep& step) { step.Darken(action); }
void Focus(const TutorialAction& action, TutorialStep& step) { step.Light(action); }
void Say(const TutorialAction& action, TutorialStep& step) {
    step.View().Say(action, step.TargetOf(action.ReferenceWidgetName));
}
void Tap(const TutorialAction& action, TutorialStep& step) {
    step.View().Tap(action, step.TargetOf(action.ReferenceWidgetName));
}
void Arrow(const TutorialAction& action, TutorialStep& step) {
    step.View().PointArrow(action, step.TargetOf(action.ReferenceWidgetName));
}
void Raise(const TutorialAction& action, TutorialStep& step) { step.Raise(action); }
void BlockTouches(const TutorialAction& action, TutorialStep& step) { step.BlockTouches(action.Duration); }
/// For its own time, however soon the step ends; without a time no longer than the step.
void BlockAllTouches(const TutorialAction& action, TutorialStep& step) {
    action.Duration > 0 ? step.View().BlockTouches(action.Duration) : step.BlockTouches(0);
}
void BlockPopups(const TutorialAction& action, TutorialStep& step) {
    step.BlockPopups(action.Filter.If<std::string>());
}
void Write(const TutorialAction& action) {
    if (auto* const client = KestrowLib::GameClient::Get())
        client->OnChatTutorialMessage(action.UserId, action.UserName,
                                      KestrowLib::ILocales::Current().Get(action.Message));
}
void CloseChat(const TutorialAction&) {
    if (auto* const chat = KestrowLib::ChatWidgetManager::Current()) chat->FullHideChat();
}

struct Kind {
    std::string_view type;
    void (*execute)(const TutorialAction& action, TutorialStep& step);
    bool asksForTouch = false;
};
constexpr Kind Actions[] = {{"DimTutorialUIAction", Dim},
                            {"DimFocusTutorialUIAction", Focus, true},
                            {"TextTutorialUIAction", Say},
                            {"TapTutorialUIAction", Tap, true},
                            {"ArrowTutorialUIAction", Arrow},
                            {"SortOrderTutorialUIAction", Raise, true},
                            {"BlockInputTutorialUIAction", BlockTouches},
                            {"BlockAllInputUIAction", BlockAllTouches},
                            {"BlockPopupsTutorialUIAction", BlockPopups}};

/// They leave nothing on the screen that a step would have to take away.
constexpr std::pair<std::string_view, void (*)(const TutorialAction& action)> ActionsOfTheirOwn[] = {
    {"ChatMessageTutorialUIAction", Write}, {"CloseChatTutorialUIAction", CloseChat}};

engine::Task<> ExecuteLater(void (*execute)(const TutorialAction& action), TutorialAction action, float seconds) {
    co_await engine::Delay(seconds);
    execute(action);
}

const Kind* Find(const std::string& type) {
    for (const Kind& kind : Actions)
        if (kind.type == type) return &kind;
    return nullptr;
}

}  // namespace

void Execute(const TutorialAction& action, TutorialStep& step) {
    if (const Kind* const kind = Find(action.Type)) return kind->execute(action, step);
    KestrowLib::KWLog::E(KestrowLib::CommonLogCategories::Tutorial)("The tutorial knows no action {0}", action.Type);
}

bool ExecuteAlone(const TutorialAction& action, float delay) {
    for (const auto& [type, execute] : ActionsOfTheirOwn) {
        if (type != action.Type) continue;
        ExecuteLater(execute, action, delay + action.Delay);
        return true;
    }
    return false;
}

bool AsksForTouch(const TutorialAction& action) {
    const Kind* const kind = Find(action.Type);
    return kind && kind->asksForTouch && !action.ReferenceWidgetName.empty();
}

bool NeedsTarget(const TutorialAction& action) {
    const Kind* const kind = Find(action.Type);
    const bool isPlaced = !action.Prefab.empty() || action.Offset != -1 || action.Place();
    return !kind || kind->execute != Say || !isPlaced;
}

}  // namespace Kestrow::SDK::Tutorial
