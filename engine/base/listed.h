#pragma once

#include <algorithm>
#include <vector>

namespace engine {

/// Lets reports find all living objects of a class, in the order in which they were made:
///   class Texture : public Listed<Texture> …;  Texture::ForEach([](const Texture& texture) { … });
/// Main thread only.
template <class T>
class Listed {
public:
    template <class Visitor>
    static void ForEach(Visitor visit) {
        for (const Listed* object : all_) visit(static_cast<const T&>(*object));
    }

protected:
    Listed() { all_.push_back(this); }
    Listed(const Listed&) : Listed() {}
    Listed& operator=(const Listed&) { return *this; }
    ~Listed() { all_.erase(std::find(all_.rbegin(), all_.rend(), this).base() - 1); }

private:
    static inline std::vector<const Listed*> all_;
};

}  // namespace engine
