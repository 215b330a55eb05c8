#include "engine/console/exception_text.h"

#include <typeinfo>

#include "engine/types/type_of.h"

namespace engine {
namespace {

std::exception_ptr CauseOf(const std::exception& error) {
    if (const auto* caused = dynamic_cast<const CausedException*>(&error)) return caused->Cause();
    if (const auto* nested = dynamic_cast<const std::nested_exception*>(&error)) return nested->nested_ptr();
    return nullptr;
}

}  // namespace

std::string ExceptionText(const std::exception_ptr& error) {
    std::string text;
    for (std::exception_ptr next = error; next;) {
        if (!text.empty()) text += " ---> ";
        try {
            std::rethrow_exception(std::exchange(next, nullptr));
        } catch (const std::exception& known) {
            text += ShortTypeName(typeid(known)) + ": " + known.what();
            next = CauseOf(known);
        } catch (...) {
            text += "Unknown exception";
        }
    }
    return text;
}

}  // namespace engine
