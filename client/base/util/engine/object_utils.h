#pragma once

#include <memory>
#include <string>
#include <typeinfo>

namespace engine {
class Component;
class SceneObject;
}  // namespace engine

/// The end of objects and assets, with a line in the log for whoever looks for one that vanished.
namespace KestrowLib::Utils {

/// The place of the object in its scene, or the name of a component's object; "null" for one that is gone. A sound also
/// tells its clip: "Lobby/Music:waltz".
std::string GetDisplayName(const engine::SceneObject* obj);
std::string GetDisplayName(const engine::Component* obj);

/// At the end of the frame, or after so many seconds. False for an object that is gone already.
bool Destroy(engine::SceneObject* obj, float time = 0);
bool Destroy(engine::Component* obj, float time = 0);

void LogUnload(const std::string& name, const std::type_info& type);
/// Lets go of a texture or another asset: it leaves the memory with its last holder.
template <class Asset>
void Unload(std::shared_ptr<Asset>& asset) {
    if (!asset) return;
    LogUnload(asset->Name(), typeid(*asset));
    asset.reset();
}

}  // namespace KestrowLib::Utils
