#pragma once

#include <optional>
#include <string>

#include "client/base/core/neighbours/i_ui_analytics.h"
#include "engine/data/value.h"

// What the analytics services are told.

namespace Kestrow::SDK::Analytics {

using KestrowLib::UIAction;
using KestrowLib::UIAnalyticsEventBuilder;
using KestrowLib::UITime;
using KestrowLib::UIType;

/// The parameters are texts, numbers and truths.
struct AnalyticsEvent {
    std::string EventName;
    engine::Table Parameters;
};

struct UIAnalyticsEvent {
    UIAction Action;
    UITime Time;
    UIType Type;
    std::string Location, WidgetName, ObjectId, ObjectDesc;
};
/// None when the server doesn't want to hear of that place. Of the place remains the name of its anchor, or its
/// beginning.
std::optional<UIAnalyticsEvent> Build(const UIAnalyticsEventBuilder& builder);

enum class SpecialOfferInteraction { SHOW, HIDE, PRESS, BUY };
std::vector<engine::EnumValue> EnumNames(SpecialOfferInteraction*);
struct SpecialOfferEvent {
    SpecialOfferInteraction InteractionType;
};

struct DebugEvent {
    std::string Message;
};

class AdAnalyticsEvent;

/// An outside service that hears of everything. It overrides what it cares for.
class IAnalyticProvider {
public:
    virtual ~IAnalyticProvider() = default;
    virtual void RegisterEvent(const AnalyticsEvent&) {}
    virtual void RegisterUIEvent(const UIAnalyticsEvent&) {}
    virtual void RegisterAdEvent(const AdAnalyticsEvent&) {}
    virtual void RegisterSpecialOfferEvent(const SpecialOfferEvent&) {}
    virtual void RegisterDebugEvent(const DebugEvent&) {}
};

}  // namespace Kestrow::SDK::Analytics
