/*
 * Compares the lines that two logging front ends send to the console: which levels and categories
 * are written, how arguments are formatted and what surrounds the text. A capture collects the
 * lines, Take hands them over and empties it, and Beginnings strips the changing parts. Levels and
 * enabled categories are shared state, so tests that change them put them back.
 */
#include <gtest/gtest.h>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "tests/support/console_capture.h"
#include "tests/support/log_lines.h"

namespace {

using engine::LogKind;
using Kestrow::SDK::Diagnostics::CoreLogger;
using Kestrow::SDK::Diagnostics::LogLevels;
using KestrowLib::CommonLogCategories;
using KestrowLib::KWLog;
using test_support::ConsoleCapture;
using test_support::WithoutCalls;

// Turns console lines into their kind and their text without the trail of calls. A leading bracket
// with a digit in it is a varying prefix and is cut together with the blank after it; [Error]
// begins with a letter and stays.
std::vector<std::string> Beginnings(const std::vector<ConsoleCapture::Line>& lines) {
    std::vector<std::string> texts;
    for (const auto& [kind, text] : lines) {
        const std::size_t body = text.starts_with('[') && std::isdigit(text[1]) ? text.find(']') + 2 : 0;
        texts.push_back(std::string(NameOf(kind)) + " " + std::string(WithoutCalls(text).substr(body)));
    }
    return texts;
}

using Texts = std::vector<std::string>;

TEST(CoreLogger, WritesFromItsLevelUpwards) {
    ConsoleCapture console;
    const auto writeAll = [&] {
        for (const LogLevels level : {LogLevels::Debug, LogLevels::Info, LogLevels::Warning, LogLevels::Error,
                                      LogLevels::Assert, LogLevels::Fatal})
            CoreLogger::Ads().Log(level, nullptr, nullptr)("{0}", level);
        return Beginnings(console.Take());
    };
    // Debug, Info and Warning lie below the initial level Error. Assert leaves no line at either
    // level tried here, and Fatal leaves two, an error and an exception.
    const Texts errors = {"Error [Error] :CoreLogger.Ads: Error", "Error [Fatal] :CoreLogger.Ads: Fatal",
                          "Exception LoggedException: [Fatal] :CoreLogger.Ads: Fatal"};
    EXPECT_EQ(writeAll(), errors);

    CoreLogger::Instance().SetLevel(LogLevels::Info);
    Texts all = {"Log [Info] :CoreLogger.Ads: Info", "Warning [Warning] :CoreLogger.Ads: Warning"};
    all.insert(all.end(), errors.begin(), errors.end());
    EXPECT_EQ(writeAll(), all);
    CoreLogger::Instance().SetLevel(LogLevels::Error);

    // A disabled category is silent even for Fatal.
    CoreLogger::Ads().ChangeEnableStatus(false);
    EXPECT_EQ(writeAll(), Texts());
    CoreLogger::Ads().ChangeEnableStatus(true);
}

TEST(Loggers, NameFewCallsWhereNothingIsWrong) {
    ConsoleCapture console;
    // At the initial level the Info line below wouldn't be written.
    CoreLogger::Instance().SetLevel(LogLevels::Info);
    KWLog::L(CommonLogCategories::HTTP)("all is well");
    CoreLogger::Http().Info()("all is well");
    KWLog::E(CommonLogCategories::HTTP)("something is wrong");
    CoreLogger::Http().Error()("something is wrong");
    CoreLogger::Instance().SetLevel(LogLevels::Error);
    for (const auto& [kind, text] : console.Take()) {
        int calls = 1;
        // The trail has one call more than separators, hence the start at 1. Three separators make
        // four calls, the most a harmless line may name; an error must name more.
        for (std::size_t at = text.find(" < "); at != text.npos; at = text.find(" < ", at + 1)) ++calls;
        EXPECT_EQ(calls > 4, kind == LogKind::Error) << text;
    }
}

TEST(CoreLogger, ListsItsCategoriesInOrder) {
    const auto& categories = CoreLogger::Instance().GetCategories();
    ASSERT_EQ(categories.size(), 33u);
    EXPECT_EQ(categories.front()->Name(), "Core");
    EXPECT_EQ(categories.back()->Name(), "SharedPointers");
    const auto& loggers = Kestrow::SDK::Diagnostics::LoggerRegistry::GetLoggers();
    EXPECT_EQ(std::count(loggers.begin(), loggers.end(), &CoreLogger::Instance()), 1);
}

TEST(Loggers, FormatWhateverTheyAreGivenButOnlyForWrittenLines) {
    ConsoleCapture console;
    int described = 0;
    const auto describe = [&] { return ++described; };
    // Core isn't enabled and Info lies below the level, so the callable must not run. The count
    // stays 0, and the first written line shows 1.
    KWLog::L(CommonLogCategories::Core)("{0}", describe);
    CoreLogger::Core().Info()("{0}", describe);
    EXPECT_EQ(described, 0);

    const auto error = KWLog::E(CommonLogCategories::Core);
    error("{0} {1} {2} {3}", describe, 1.5, true, std::string("text"));
    error("{0} {1}", engine::Table{{"a", 1}}, CommonLogCategories::HTTP);
    error("{0}", std::make_exception_ptr(std::out_of_range("far")));
    // With an argument missing the text stays as it is, placeholders included.
    error("{0} and {1}", 1);
    error("token={0}", "abc");
    EXPECT_EQ(Beginnings(console.Take()),
              (Texts{"Error :Core: 1 1.5 True text", "Error :Core: {\"a\":1} HTTP", "Error :Core: out_of_range: far",
                     "Error :Core: {0} and {1}", "Error :Core: token=<hidden>"}));

    // An argument that throws must not cost the line: the failure is reported first, then the
    // unformatted text follows.
    error("lost {0}", []() -> int { throw std::out_of_range("far"); });
    EXPECT_EQ(
        Beginnings(console.Take()),
        (Texts{"Exception LoggedException: Failed to format log ---> out_of_range: far", "Error :Core: lost {0}"}));
}

TEST(KWLog, WritesEnabledCategoriesAndAlwaysErrors) {
    ConsoleCapture console;
    const auto writeAll = [&](KestrowLib::LogCategory category) {
        KWLog::D(category)("D");
        KWLog::L(category)("L");
        KWLog::W(category)("W");
        KWLog::E(category)("E");
        KWLog::EA(category)("EA");
        KWLog::F(category)("F");
        KWLog::F(category, nullptr, false)("no");
        std::string kinds;
        // The second letter tells the kinds apart: o for Log, a for Warning, r for Error, x for
        // Exception.
        for (const auto& line : console.Take()) kinds += NameOf(line.kind)[1];
        return kinds;
    };
    const std::string errors = "rxr", all = "oa" + errors;  // Error, Exception, Error; before them Log and Warning
    EXPECT_EQ(writeAll(CommonLogCategories::Core), errors);
    EXPECT_EQ(writeAll(CommonLogCategories::HTTP), all);
    // The written-out id means the same category as the constant.
    EXPECT_EQ(writeAll("kestrowlib.commonlogcategories.http"), all);
    EXPECT_EQ(writeAll("other"), errors);
    // An empty category is written in full, while an unknown one such as other gets its errors
    // through and nothing else.
    EXPECT_EQ(writeAll(""), all);

    const std::string core = KWLog::ToLogHash(CommonLogCategories::Core);
    KWLog::EnableLogCat(core);
    EXPECT_EQ(writeAll(CommonLogCategories::Core), all);
    EXPECT_EQ(KWLog::EnabledCategories(), std::set<std::string>{core});
    KWLog::DisableAll();
    EXPECT_EQ(writeAll(CommonLogCategories::Core), errors);

    struct AdminClient : KestrowLib::IGameClient {
        bool IsPlayerAdmin() const override { return true; }
    } client;
    KestrowLib::IGameClient::SetCurrent(&client);
    // An administrator gets one more error line, although Core is switched off.
    EXPECT_EQ(writeAll(CommonLogCategories::Core), "r" + errors);
}

TEST(KWLog, PrecedesAFatalLineWithItsException) {
    ConsoleCapture console;
    // The exception is logged together with the formatted text, and the fatal line itself follows.
    KWLog::F(CommonLogCategories::Store, std::make_exception_ptr(std::out_of_range("sku")))("Lost {0}", 3);
    KWLog::W("")("Nameless");
    KWLog::E("own.category")("Named");
    EXPECT_EQ(Beginnings(console.Take()),
              (Texts{"Exception LoggedException: :FATAL:Store: Lost 3 ---> out_of_range: sku",
                     "Error :FATAL:Store: Lost 3", "Warning :: Nameless", "Error :own.category: Named"}));
}

}  // namespace
