/*
 * Builds Culture values from ICU's locale data and passes the formatting of numbers and dates on
 * to number_format and date_format. Find brings a name to ICU's canonical form, makes the data of
 * a locale once and keeps it in a map for the whole process, so all copies of a culture share one
 * Data and compare equal by pointer. Number symbols are read at that moment; dates and letter case
 * go back to ICU with the stored locale at each call. The current culture has a mutex of its own,
 * apart from that of the map.
 */
#include "engine/culture/culture.h"

#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/decimfmt.h>
#include <unicode/uloc.h>

#include <map>
#include <mutex>

#include "engine/culture/date_format.h"
#include "engine/culture/number_format.h"

namespace engine {
namespace {

std::string ToText(const icu::UnicodeString& text) {
    std::string out;
    return text.toUTF8String(out);
}

// A percent format is asked for because its prefix and suffix show on which side the percent sign
// stands and with what space. When ICU fails, the defaults of NumberSymbols are the answer.
NumberSymbols ReadSymbols(const icu::Locale& locale) {
    using Symbols = icu::DecimalFormatSymbols;
    NumberSymbols made;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createPercentInstance(locale, status));
    const auto* decimal = dynamic_cast<const icu::DecimalFormat*>(format.get());
    if (U_FAILURE(status) || !decimal) return made;

    const Symbols& symbols = *decimal->getDecimalFormatSymbols();
    made.decimalPoint = ToText(symbols.getSymbol(Symbols::kDecimalSeparatorSymbol));
    made.group = ToText(symbols.getSymbol(Symbols::kGroupingSeparatorSymbol));
    made.minus = ToText(symbols.getSymbol(Symbols::kMinusSignSymbol));
    made.percent = ToText(symbols.getSymbol(Symbols::kPercentSymbol));
    icu::UnicodeString text;
    made.percentBefore = ToText(decimal->getPositivePrefix(text));
    made.percentAfter = ToText(decimal->getPositiveSuffix(text));
    made.firstGroup = std::max(1, decimal->getGroupingSize());
    // Without a second size all groups are like the first. Sizes 3 and 2 give 12,34,567. Neither
    // may be 0, since ClosesGroup takes a remainder by otherGroups.
    made.otherGroups = decimal->getSecondaryGroupingSize() > 0 ? decimal->getSecondaryGroupingSize() : made.firstGroup;
    return made;
}

// ICU makes a Locale even of names it has no data for and falls back to others, so the name itself
// is looked up here. The set is filled once, on the first call.
bool IsKnown(const std::string& name) {
    static const std::set<std::string, std::less<>> names = [] {
        std::set<std::string, std::less<>> all;
        UErrorCode status = U_ZERO_ERROR;
        UEnumeration* list = uloc_openAvailableByType(ULOC_AVAILABLE_WITH_LEGACY_ALIASES, &status);
        while (const char* next = uenum_next(list, nullptr, &status)) all.insert(next);
        uenum_close(list);
        return all;
    }();
    return names.contains(name);
}

using CaseChange = void (*)(const char*, uint32_t, icu::StringPiece, icu::ByteSink&, icu::Edits*, UErrorCode&);

// The result can differ in length from the text, and the locale matters: Turkish turns "i" into
// "İ".
std::string ChangeCase(CaseChange change, const icu::Locale& locale, std::string_view text) {
    std::string out;
    icu::StringByteSink<std::string> sink(&out, int32_t(text.size()));
    UErrorCode status = U_ZERO_ERROR;
    change(locale.getName(), 0, {text.data(), int32_t(text.size())}, sink, nullptr, status);
    return out;
}

std::mutex currentMutex;

// Empty until someone sets or first asks for the culture. Hold currentMutex while using the
// reference.
std::optional<Culture>& CurrentCulture() {
    static std::optional<Culture> current;
    return current;
}

Culture DeviceCulture() {
    const icu::Locale& device = icu::Locale::getDefault();
    const std::string language = device.getLanguage(), country = device.getCountry();
    // Language with country first, then the language alone, then the invariant culture.
    if (const auto full = Culture::Find(language + "_" + country)) return *full;
    return Culture::Find(language).value_or(Culture::Invariant());
}

}  // namespace

struct Culture::Data {
    std::string name;
    icu::Locale locale;
    NumberSymbols symbols;
};

Culture::Culture(std::shared_ptr<const Data> data) : data_(std::move(data)) {}

Culture Culture::Invariant() {
    static const Culture invariant(std::make_shared<Data>(Data{"", icu::Locale::getRoot(), {}}));
    return invariant;
}

std::optional<Culture> Culture::Find(std::string_view name) {
    if (name.empty()) return Invariant();
    static std::mutex mutex;
    static std::map<std::string, Culture> cultures;
    const icu::Locale locale = icu::Locale::createCanonical(std::string(name).c_str());
    // Held until the new culture is in the map: two threads that each made a Data for one name
    // would get cultures that compare unequal.
    const std::lock_guard lock(mutex);
    const auto found = cultures.find(locale.getName());
    if (found != cultures.end()) return found->second;
    if (!IsKnown(locale.getName())) return {};

    auto data = std::make_shared<Data>(Data{locale.getName(), locale, {}});
    std::ranges::replace(data->name, '_', '-');
    UErrorCode status = U_ZERO_ERROR;
    // Must come before ReadSymbols, which would else read the symbols that belong to other digits.
    // Name and map key were taken earlier and stay free of this keyword; date formats receive it
    // through getName().
    data->locale.setKeywordValue("numbers", "latn", status);
    data->symbols = ReadSymbols(data->locale);
    return cultures.emplace(locale.getName(), Culture(std::move(data))).first->second;
}

Culture Culture::Current() {
    const std::lock_guard lock(currentMutex);
    auto& current = CurrentCulture();
    // The device is asked once and the answer kept. Find locks its own mutex in here and never
    // takes currentMutex, so the two can't block each other.
    if (!current) current = DeviceCulture();
    return *current;
}

void Culture::SetCurrent(const Culture& culture) {
    const std::lock_guard lock(currentMutex);
    CurrentCulture() = culture;
}

const std::string& Culture::Name() const { return data_->name; }

bool Culture::IsRightToLeft() const { return data_->locale.isRightToLeft(); }

// Only numbers heed the format; for other values it is ignored.
std::string Culture::Format(const Value& value, std::string_view format) const {
    if (value.IsNumber()) return FormatNumber(value, format, data_->symbols);
    if (const auto* text = value.If<std::string>()) return *text;
    if (const auto* flag = value.If<bool>()) return *flag ? "True" : "False";
    if (const auto* list = value.If<ValueList>()) return "List of " + std::to_string(list->size());
    if (const auto* table = value.If<Table>()) return "Table of " + std::to_string(table->Size());
    return value.IsNothing() ? "" : "Object";
}

std::string Culture::Format(const DateTime& date, std::string_view format) const {
    return FormatDate(date, format, data_->locale.getName());
}

std::optional<DateTime> Culture::ParseDate(std::string_view text) const {
    return ParseDateText(text, data_->locale.getName());
}

std::string Culture::ToUpper(std::string_view text) const {
    return ChangeCase(icu::CaseMap::utf8ToUpper, data_->locale, text);
}
std::string Culture::ToLower(std::string_view text) const {
    return ChangeCase(icu::CaseMap::utf8ToLower, data_->locale, text);
}

}  // namespace engine
