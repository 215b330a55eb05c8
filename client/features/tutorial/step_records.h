#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/serialization/hashable.h"
#include "engine/types/type_of.h"

namespace Kestrow::SDK::Tutorial {

/// A place on the screen, or on an object.
enum class Anchor {
    LowerLeft,
    LowerCenter,
    LowerRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    UpperLeft,
    UpperCenter,
    UpperRight
};
std::vector<engine::EnumValue> EnumNames(Anchor*);
/// Which way it lies from the middle: -1, 0 or 1 for each axis.
struct AnchorSide {
    explicit AnchorSide(Anchor anchor) : x(float(int(anchor) % 3 - 1)), y(float(int(anchor) / 3 - 1)) {}
    float x, y;
};

/// Something that a step does to the screen, as the server's settings tell it. The type says which members count.
struct TutorialAction : Serialization::Record<TutorialAction> {
    std::string Type;
    // Objects by their names or the ends of their paths; "/.." behind it means what it lies in.
    std::string ReferenceWidgetName;            ///< what it is about
    std::vector<std::string> ExtraReferences;   ///< also in the light
    std::string ScrollViewReferenceWidgetName;  ///< stands still meanwhile
    std::string SortDimWidget;                  ///< whose first child is seen meanwhile
    float Delay = 0;                            ///< seconds after the step has begun

    bool Enabled = false;        ///< of the dark
    bool CloseOnFinish = false;  ///< it ends with the step, and not with a later one
    bool Mask = false;           ///< a hole in the dark, in place of the object in front of it
    std::string Text;            ///< its key
    engine::Table Parameters;    ///< fill the places in the text, in their order
    std::string Prefab;          ///< how guide and words stand: "left_right", "right_left", "bottom_top"
    std::string AnchorName;      ///< in any case; see Place
    std::int32_t Offset = -1;    ///< above the middle of the screen, in place of an anchor
    bool UseExtents = true;
    std::string HandOrientation;  ///< "north", "south", "east", "west"
    float Duration = 0;
    engine::Value Filter;  ///< nothing, or the names of the views that may open, with commas between them
    std::int64_t UserId = 0;
    std::string UserName, Message;

    /// None when it isn't told, or when there is no such anchor.
    std::optional<Anchor> Place() const;

    static void Describe(ClassBuilder<TutorialAction>& type);
};

/// What the player has to do, or to wait for, before the step is over.
struct TutorialCondition : Serialization::Record<TutorialCondition> {
    std::string Type;
    std::string Widget, Popup;
    float Duration = 0;

    static void Describe(ClassBuilder<TutorialCondition>& type);
};

}  // namespace Kestrow::SDK::Tutorial
