#pragma once

#include <string>

namespace KestrowLib {

/// For values that are texts to the outside: a class derives from it and declares each value as a static instance.
class StringEnumBase {
public:
    const std::string& ToString() const { return name_; }
    friend bool operator==(const StringEnumBase&, const StringEnumBase&) = default;

protected:
    explicit StringEnumBase(std::string name) : name_(std::move(name)) {}

private:
    std::string name_;
};

}  // namespace KestrowLib
