#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/tracked.h"
#include "engine/types/type_of.h"

namespace engine {

/// Packaged assets by path, loaded when first asked for and shared while anybody holds them. Each kind of asset brings
/// its loader; what a path means is the loader's matter.
class AssetLibrary {
public:
    template <class T>
    void SetLoader(std::function<std::shared_ptr<T>(const std::string& path)> load) {
        kinds_[&TypeOf<std::remove_const_t<T>>()].load = [load = std::move(load)](const std::string& path) {
            return std::const_pointer_cast<std::remove_const_t<T>>(load(path));
        };
    }

    /// None when there is no such asset; the loader says why.
    template <class T>
    std::shared_ptr<T> Load(const std::string& path) {
        return std::dynamic_pointer_cast<std::remove_const_t<T>>(Load(TypeOf<std::remove_const_t<T>>(), path));
    }
    std::shared_ptr<Tracked> Load(const Type& type, const std::string& path);

private:
    struct Kind {
        std::function<std::shared_ptr<Tracked>(const std::string&)> load;
        std::unordered_map<std::string, std::weak_ptr<Tracked>> loaded;
        std::unordered_set<std::string> loading;
    };
    /// The loader of a class also loads those derived from it.
    Kind* KindOf(const Type& type);

    std::unordered_map<const Type*, Kind> kinds_;
};

}  // namespace engine
