#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/value.h"

namespace sandbox {

/// What players can own besides money, as sandbox/data/goods.json has it, in the words of one language. Made for a
/// call: the file may change while the sandbox runs.
class GoodsCatalogue {
public:
    /// A part has the number of its item, and this.
    static constexpr std::int32_t PartOffset = 1'000;

    explicit GoodsCatalogue(const std::string& file, std::string language = "en");

    const engine::ValueList& Groups() const { return groups_; }
    const engine::ValueList& Items() const { return items_; }
    /// As it stands in the file; empty when there is none.
    const engine::Table& Find(std::int64_t item) const;
    const engine::Table& GroupOf(const engine::Table& item) const;
    std::vector<std::int64_t> ItemsOf(const engine::Table& group) const;

    /// As the backend tells of it.
    engine::Value Describe(const engine::Table& item) const;
    /// Also a part.
    engine::Value Describe(std::int64_t item) const;
    std::string Translate(const engine::Value& texts) const;

private:
    engine::ValueList groups_, items_;
    engine::Table conditions_;
    std::string language_;
};

}  // namespace sandbox
