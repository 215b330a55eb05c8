#pragma once

#include <exception>
#include <string>
#include <typeinfo>
#include <vector>

#include "client/base/core/diagnostics/log_writer.h"
#include "engine/base/ref.h"

namespace Kestrow::SDK::Diagnostics {

class Category;
class LogFunc;

enum class LogLevels { Debug, Info, Warning, Error, Assert, Fatal };
std::vector<engine::EnumValue> EnumNames(LogLevels*);

/// A logger owns named categories and lets the lines of one level and above through. See BaseLogger for making one.
class ILogger {
public:
    explicit ILogger(const std::type_info& type);
    virtual ~ILogger() = default;

    /// The name of its class: "CoreLogger".
    const std::string& Name() const { return name_; }
    /// In the order in which they were made.
    const std::vector<Category*>& GetCategories() const { return categories_; }

    /// Errors and worse at first.
    LogLevels GetLevel() const { return levelThreshold_; }
    void SetLevel(LogLevels level) { levelThreshold_ = level; }

private:
    friend class Category;
    std::string name_;
    std::vector<Category*> categories_;
    LogLevels levelThreshold_ = LogLevels::Error;
};

/// Writes one line for a category, see LogWriter.
class LogFunc final : public LogWriter {
public:
    /// Writes nothing.
    LogFunc() : LogWriter(false) {}
    LogFunc(const Category& category, LogLevels level, std::exception_ptr error, const engine::Tracked* context)
        : LogWriter(true), category_(&category), level_(level), error_(std::move(error)), context_(context) {}

private:
    void Write(const std::string& message) const override;

    const Category* category_ = nullptr;
    LogLevels level_ = LogLevels::Debug;
    std::exception_ptr error_;
    engine::Ref<const engine::Tracked> context_;
};

/// A subject that a logger's lines belong to. The level calls answer a function that writes the line:
///   CoreLogger::Ads().Warning()("No advert for {0}", place);
/// `context` is the object that the line is about. Main thread only.
class Category {
public:
    Category(std::string name, ILogger& logger);
    Category(const Category&) = delete;

    [[nodiscard]] LogFunc Debug(const engine::Tracked* context = nullptr) const {
        return Log(LogLevels::Debug, nullptr, context);
    }
    [[nodiscard]] LogFunc Info(const engine::Tracked* context = nullptr) const {
        return Log(LogLevels::Info, nullptr, context);
    }
    [[nodiscard]] LogFunc Warning(const engine::Tracked* context = nullptr) const {
        return Log(LogLevels::Warning, nullptr, context);
    }
    [[nodiscard]] LogFunc Error(const engine::Tracked* context = nullptr) const {
        return Log(LogLevels::Error, nullptr, context);
    }
    /// Also writes the exception: `catch (...) { CoreLogger::Core().Fatal(std::current_exception())("…"); }`.
    [[nodiscard]] LogFunc Fatal(std::exception_ptr error = nullptr, const engine::Tracked* context = nullptr) const {
        return Log(LogLevels::Fatal, std::move(error), context);
    }
    [[nodiscard]] LogFunc Log(LogLevels level, std::exception_ptr error, const engine::Tracked* context) const {
        if (level < logger_.GetLevel() || !isEnabled_) return {};
        return {*this, level, std::move(error), context};
    }

    const std::string& Name() const { return name_; }
    ILogger& Logger() const { return logger_; }
    bool IsEnabled() const { return isEnabled_; }
    void ChangeEnableStatus(bool newStatus) { isEnabled_ = newStatus; }

    /// The whole line for a message, with the calls that led to `caller` where the level shows them.
    std::string Format(LogLevels level, const std::string& message, const void* caller = nullptr) const;

private:
    std::string name_;
    ILogger& logger_;
    std::string tag_;
    bool isEnabled_ = true;
};

}  // namespace Kestrow::SDK::Diagnostics
