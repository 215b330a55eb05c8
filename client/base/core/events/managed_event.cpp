#include "client/base/core/events/managed_event.h"

#include "engine/types/type_of.h"

namespace KestrowLib::Events {

std::string IManagedEvent::ToString() const { return engine::ReadableTypeName(typeid(*this)); }

std::string ManagedListener::EventName() const { return engine::ReadableTypeName(*eventType_); }

std::string ManagedListener::ToString() const {
    // The compiler's own wording of the call that made it: "… [with auto Method = &Shop::OnGift; Target = …".
    static constexpr std::string_view before = "Method = &";
    const std::size_t start = method_.find(before);
    if (start == std::string_view::npos) return "function";
    const std::size_t name = start + before.size();
    return std::string(method_.substr(name, method_.find_first_of(";,]", name) - name));
}

}  // namespace KestrowLib::Events
