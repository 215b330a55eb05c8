#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "engine/scene/field_reader.h"

namespace engine {

class Component;
class SceneObject;

/// Builds the objects of a scene or template file; they sleep until somebody puts them into a scene.
///
///     {"objects": [{"name": "Board", "position": [0, 1], "scale": 2, "angle": 90, "active": true, "tag": "Board",
///                   "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [-40, -40]},
///                   "components": [{"class": "SpriteRenderer", "sprite": "match/board", "color": "#FFF8EC"}],
///                   "template": "templates/card", "children": […]}]}
///
/// An object with a "template" starts as a copy of it; its own entries change the copy, a component those of the
/// component of that class. A field that refers to another object holds its path: "Child/Part" below the own object,
/// "." and "../Sibling" from there, "/Root/Part" from the root objects. Assets are named by their path. What an event
/// of a component calls is a list of EventCall. What is wrong is logged in one line with file, object and field, and
/// left out.
class SceneReader {
public:
    explicit SceneReader(std::string file);

    std::vector<std::shared_ptr<SceneObject>> Read();

private:
    std::shared_ptr<SceneObject> ReadObject(const Table& data, SceneObject* parent);
    void ReadPlace(const Table& data, SceneObject& object);
    /// The first `inherited` components came with the object's template.
    void ReadComponent(const Value& data, SceneObject& object, std::size_t index, std::size_t inherited);
    Tracked* Find(Tracked& owner, const std::string& path, const Type& type) const;
    void Complain(const std::string& where, const std::string& problem) const;

    std::string file_;
    std::string object_;  ///< path of the one that is being read
    FieldReader fields_;
    std::vector<std::shared_ptr<SceneObject>> roots_;
};

/// A packaged template: a sleeping tree to be copied. `path` is that below the assets folder, without ".json".
std::shared_ptr<SceneObject> LoadTemplate(const std::string& path);

}  // namespace engine
