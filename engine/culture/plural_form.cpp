/*
 * Picks the plural form of a number with ICU's rules for the culture's language. The rules are
 * built on the first request for a culture name and then kept, under a lock.
 */
#include "engine/culture/plural_form.h"

#include <unicode/plurrule.h>

#include <map>
#include <memory>
#include <mutex>

namespace engine {
namespace {

const icu::PluralRules* RulesOf(const std::string& culture) {
    static std::mutex mutex;
    static std::map<std::string, std::unique_ptr<const icu::PluralRules>> known;
    const std::lock_guard lock(mutex);
    const auto [rules, isNew] = known.try_emplace(culture);
    UErrorCode status = U_ZERO_ERROR;
    // A failure leaves null in the map, so it isn't tried again and PluralForm answers "other".
    // Entries are never removed, which keeps the returned pointer valid after the lock is
    // released.
    if (isNew) rules->second.reset(icu::PluralRules::forLocale(icu::Locale::createCanonical(culture.c_str()), status));
    return rules->second.get();
}

}  // namespace

std::string PluralForm(const Culture& culture, const Value& number) {
    const icu::PluralRules* const rules = RulesOf(culture.Name());
    std::string form;
    return rules ? rules->select(number.ToDouble()).toUTF8String(form) : "other";
}

}  // namespace engine
