#pragma once

#include <exception>
#include <set>
#include <string>
#include <string_view>

#include "client/base/core/diagnostics/common_log_categories.h"
#include "client/base/core/diagnostics/log_writer.h"

namespace KestrowLib {

/// A category of KWLog: a value of CommonLogCategories, or an id as the admin screens keep it
/// ("kestrowlib.commonlogcategories.http"). Valid for the statement that made it.
class LogCategory {
public:
    LogCategory(CommonLogCategories value) : value_(int(value)) {}
    LogCategory(std::string_view id) : id_(id) {}
    LogCategory(const std::string& id) : id_(id) {}
    LogCategory(const char* id) : id_(id ? id : "") {}

private:
    friend class KWLog;
    int value_ = -1;
    std::string_view id_;
};

/// The older logger, with the categories of CommonLogCategories:
///   KWLog::E(CommonLogCategories::Store)("{0} was not bought: {1}", sku, reason);
/// Errors are always written, ordinary lines and warnings only while their category is enabled, debug lines never. An
/// unwritten line costs one look at a flag. Any thread may log.
class KWLog {
public:
    enum class ELogType : int { Debug, Log, Warn, Error, Fatal };

    /// Writes one line, see LogWriter.
    class DebugLogger final : public Kestrow::SDK::Diagnostics::LogWriter {
    private:
        friend class KWLog;
        DebugLogger(bool writes, ELogType level, const LogCategory& category, std::exception_ptr error = nullptr)
            : LogWriter(writes), level_(level), category_(category), error_(std::move(error)) {}
        void Write(const std::string& message) const override;

        ELogType level_;
        LogCategory category_;
        std::exception_ptr error_;
    };

    /// Each writes only while `condition` holds.
    [[nodiscard]] static DebugLogger D(const LogCategory& category, bool = true) {
        return {false, ELogType::Debug, category};
    }
    [[nodiscard]] static DebugLogger L(const LogCategory& category, bool condition = true) {
        return {condition && IsEnabled(category), ELogType::Log, category};
    }
    [[nodiscard]] static DebugLogger W(const LogCategory& category, bool condition = true) {
        return {condition && IsEnabled(category), ELogType::Warn, category};
    }
    [[nodiscard]] static DebugLogger E(const LogCategory& category, bool condition = true) {
        return {condition, ELogType::Error, category};
    }
    /// An error that only administrators get to see; on the main thread.
    [[nodiscard]] static DebugLogger EA(const LogCategory& category, bool condition = true) {
        return {condition && IsAdmin(), ELogType::Error, category};
    }
    /// Also writes the exception: `catch (...) { KWLog::F(CommonLogCategories::Core, std::current_exception())("…");
    /// }`.
    [[nodiscard]] static DebugLogger F(const LogCategory& category, std::exception_ptr error = nullptr,
                                       bool condition = true) {
        return {condition, ELogType::Fatal, category, std::move(error)};
    }

    /// Some categories can't be switched off, nor can lines without a category.
    static bool IsEnabled(const LogCategory& category);
    /// The ids that were switched on.
    static std::set<std::string> EnabledCategories();
    // On the main thread. A change is announced with an OnLogCategoriesChangeEvent unless the caller does that later.
    static void EnableLogCat(const std::string& id, bool notifyChanged = true);
    static void SuppressLogCat(const std::string& id, bool notifyChanged = true);
    static void DisableAll();
    /// The categories that the project's log settings list.
    static void EnableAll();

    /// Once, when the game starts: opens the log file and answers the system's low-memory warnings.
    static void Init();

    static const std::string& ToLogHash(CommonLogCategories category);

    /// Whether the player is one, as far as the game client knows.
    static bool IsAdmin();

private:
    static std::string_view ReadableName(const LogCategory& category);
};

}  // namespace KestrowLib
