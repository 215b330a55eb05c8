#pragma once

#include <map>
#include <string>
#include <vector>

#include "sandbox/backend/backend_call.h"

namespace sandbox {

/// Things that go wrong for certain paths, switched on and off while the server runs, and a count of what was asked
/// for:
///   faults.Set("/content/*.png", {.kind = CallMishap::Kind::Cut, .bytes = 100});
///   faults.Set("/content/shop/*", {.kind = CallMishap::Kind::Refused, .status = 503}, 2);       // for two calls
/// In a pattern "*" stands for any text.
class PathFaults {
public:
    /// In place of an earlier fault for the same pattern. `times` 0: until it is cleared.
    void Set(const std::string& pattern, CallMishap mishap, int times = 0);
    void Clear(const std::string& pattern);
    void Clear() { faults_.clear(); }

    /// For each call: counts it and answers what happens to it. The latest pattern that fits decides.
    CallMishap Take(const std::string& path);

    /// Calls so far for all paths that fit.
    int Requests(const std::string& pattern) const;
    const std::map<std::string, int>& Requests() const { return requests_; }
    void ForgetRequests() { requests_.clear(); }

private:
    struct Fault {
        std::string pattern;
        CallMishap mishap;
        int times;
    };
    std::vector<Fault> faults_;
    std::map<std::string, int> requests_;
};

}  // namespace sandbox
