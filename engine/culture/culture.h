#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/errors.h"
#include "engine/culture/date_time.h"
#include "engine/data/value.h"

namespace engine {

/// A format that can't be read, or an argument that it asks for and nobody gave.
class FormatException : public EngineException {
public:
    using EngineException::EngineException;
};

/// How a language and a region write numbers, dates and letters: for texts that a player reads. Data that a program
/// reads goes through number_text.h. A small value: copy it freely. Digits are always 0 to 9.
class Culture {
public:
    /// No language and no region: the same on every device.
    static Culture Invariant();
    /// By language and region, such as "es-ES" or "es_ES". None when the system doesn't know the two together.
    static std::optional<Culture> Find(std::string_view name);
    /// The culture of the process: the device's until it is set.
    static Culture Current();
    static void SetCurrent(const Culture& culture);

    /// "es-ES"; empty for the invariant culture.
    const std::string& Name() const;
    bool IsRightToLeft() const;

    /// A number by one of these formats, rounded half away from zero; texts and true or false as they are.
    ///   ""       the shortest text that means exactly this number
    ///   "N2"     groups and two decimals; "F2" without groups; "P0" as percentage (0.5 is fifty)
    ///   "D2"     an integer with at least two digits; "X2" the same in hexadecimal
    ///   "G3"     at most three digits that count
    ///   "#,##.##", "0.##k", "00", "+#;-#;0"    drawn by hand: 0 always shows its digit, # only one that counts;
    ///            sections for positive, negative and zero; other characters, and 'quoted' ones, as they are
    std::string Format(const Value& value, std::string_view format = {}) const;

    /// A date by "d" or "D" (short, long date), "t" or "T" (short, long time), "g" or "G" (short date with either), or
    /// by hand: "yyyy/MM/dd H:mm:ss (zzz)", "ddd d MMM", "hh:mm tt", "fff" for milliseconds.
    std::string Format(const DateTime& date, std::string_view format = "G") const;

    /// Reads "2024-01-02T03:04:05Z" and its shorter forms, else numbers in the order of this culture: "2/1/2024 15:04"
    /// or "1/2/24, 3:04 PM". A time with an offset becomes local time, one with Z stays UTC, any other has no kind.
    std::optional<DateTime> ParseDate(std::string_view text) const;

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;

    friend bool operator==(const Culture& a, const Culture& b) { return a.data_ == b.data_; }

private:
    struct Data;
    explicit Culture(std::shared_ptr<const Data> data);

    std::shared_ptr<const Data> data_;
};

}  // namespace engine
