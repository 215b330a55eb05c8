#include "client/features/tutorial/step_records.h"

#include "client/base/util/collections/enum_extensions.h"

namespace Kestrow::SDK::Tutorial {

std::vector<engine::EnumValue> EnumNames(Anchor*) {
    return {{"LowerLeft", 0},   {"LowerCenter", 1}, {"LowerRight", 2},  {"MiddleLeft", 3}, {"MiddleCenter", 4},
            {"MiddleRight", 5}, {"UpperLeft", 6},   {"UpperCenter", 7}, {"UpperRight", 8}};
}

std::optional<Anchor> TutorialAction::Place() const {
    if (AnchorName.empty()) return {};
    const auto number = Extensions::EnumExtensions::TryParse(AnchorName, engine::TypeOf<Anchor>(), true);
    return number ? std::optional(Anchor(*number)) : std::nullopt;
}

void TutorialAction::Describe(ClassBuilder<TutorialAction>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("type", &TutorialAction::Type)
        .Field("ref_widget", &TutorialAction::ReferenceWidgetName)
        .Field("extra_ref_widgets", &TutorialAction::ExtraReferences)
        .Field("scroll_view_ref_widget", &TutorialAction::ScrollViewReferenceWidgetName)
        .Field("sort_dim_widget", &TutorialAction::SortDimWidget)
        .Field("delay", &TutorialAction::Delay)
        .Field("enabled", &TutorialAction::Enabled)
        .Field("close_on_finish", &TutorialAction::CloseOnFinish)
        .Field("mask", &TutorialAction::Mask)
        .Field("text", &TutorialAction::Text)
        .Field("parameters", &TutorialAction::Parameters)
        .Field("prefab", &TutorialAction::Prefab)
        .Field("anchor", &TutorialAction::AnchorName)
        .Field("offset", &TutorialAction::Offset)
        .Field("useExtents", &TutorialAction::UseExtents)
        .Field("handOrientation", &TutorialAction::HandOrientation)
        .Field("duration", &TutorialAction::Duration)
        .Field("filter", &TutorialAction::Filter)
        .Field("user_id", &TutorialAction::UserId)
        .Field("user_name", &TutorialAction::UserName)
        .Field("message", &TutorialAction::Message);
}

void TutorialCondition::Describe(ClassBuilder<TutorialCondition>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("type", &TutorialCondition::Type)
        .Field("widget", &TutorialCondition::Widget)
        .Field("popup", &TutorialCondition::Popup)
        .Field("duration", &TutorialCondition::Duration);
}

}  // namespace Kestrow::SDK::Tutorial
