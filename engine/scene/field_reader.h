#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/value.h"

namespace engine {

class Tracked;
class Type;

/// Fills described fields from the values of a scene file. References name objects that may not exist yet: they are
/// kept until Connect.
class FieldReader {
public:
    /// Says what is wrong with a field: "components[0].color: expected …".
    using Report = std::function<void(const std::string& field, const std::string& problem)>;
    /// The object or component of that type that a path in a field of `owner` means, or none.
    using Find = std::function<Tracked*(Tracked& owner, const std::string& path, const Type& type)>;

    explicit FieldReader(Report report) : report_(std::move(report)) {}

    /// Sets each entry of the table into the member of its name. Unknown names are reported, except those to skip.
    void ReadMembers(const Type& type, Tracked& object, const Table& values, const std::string& where,
                     std::initializer_list<std::string_view> skip = {});
    /// Call it once all objects are there.
    void Connect(const Find& find);

private:
    struct Reference {
        Tracked* owner;
        const Type* type;
        void* field;
        std::string path;
        std::string where;
    };

    bool Read(const Type& type, void* field, const Value& value, const std::string& where);
    bool ReadClass(const Type& type, void* object, const Table& values, const std::string& where);
    bool ReadMember(const struct Member& member, void* object, const Value& value, const std::string& where);
    bool Fail(const std::string& where, const std::string& problem);

    Report report_;
    Tracked* owner_ = nullptr;
    std::vector<Reference> references_;
};

}  // namespace engine
