#include "engine/culture/collation.h"

#include <unicode/coll.h>

#include "engine/culture/culture.h"

namespace engine {
namespace {

/// Making one takes longer than sorting a list with it.
const icu::Collator* CollatorOf(const std::string& culture) {
    thread_local std::string name;
    thread_local std::unique_ptr<icu::Collator> collator;
    if (collator && name == culture) return collator.get();
    UErrorCode status = U_ZERO_ERROR;
    const icu::Locale locale = culture.empty() ? icu::Locale::getRoot() : icu::Locale::forLanguageTag(culture, status);
    collator.reset(icu::Collator::createInstance(locale, status));
    if (U_FAILURE(status)) collator.reset();
    name = culture;
    return collator.get();
}

}  // namespace

int CompareWords(std::string_view a, std::string_view b) {
    const icu::Collator* const collator = CollatorOf(Culture::Current().Name());
    if (!collator) return a.compare(b);
    UErrorCode status = U_ZERO_ERROR;
    return collator->compareUTF8({a.data(), std::int32_t(a.size())}, {b.data(), std::int32_t(b.size())}, status);
}

}  // namespace engine
