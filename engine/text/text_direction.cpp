/*
 * Maps ICU's base direction to a TextDirection; its neutral answer, which empty text gets too,
 * becomes Auto.
 */
#include "engine/text/text_direction.h"

#include <unicode/ubidi.h>

namespace engine {

TextDirection DirectionOf(std::u16string_view text) {
    const UBiDiDirection direction = ubidi_getBaseDirection(text.data(), int32_t(text.size()));
    return direction == UBIDI_RTL   ? TextDirection::RightToLeft
           : direction == UBIDI_LTR ? TextDirection::LeftToRight
                                    : TextDirection::Auto;
}

}  // namespace engine
