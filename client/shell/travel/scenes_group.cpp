/*
 * Describes scene assets and groups of scenes to the engine's reader, and picks the group that
 * suits the player's language. The strings given to Field are the keys under which the members are
 * read, so renaming one also means changing the data that uses it.
 */
#include "client/shell/travel/scenes_group.h"

#include "client/base/core/extensions/culture_code.h"

namespace Kestrow::SDK::Scenes {

void SceneAsset::Describe(engine::ClassBuilder<SceneAsset>& type) {
    type.Base<engine::DataAsset>()
        .Field("sceneReference", &SceneAsset::sceneReference_)
        .Field("resources", &SceneAsset::resources_);
}

void ScenesGroupData::Describe(engine::ClassBuilder<ScenesGroupData>& type) {
    type.Field("parentScene", &ScenesGroupData::parentScene)
        .Field("parentSceneBundles", &ScenesGroupData::parentSceneBundles)
        .Field("childScenes", &ScenesGroupData::childScenes);
}

void ScenesGroupDataPerLocale::Describe(engine::ClassBuilder<ScenesGroupDataPerLocale>& type) {
    type.Field("locale", &ScenesGroupDataPerLocale::locale).Field("group", &ScenesGroupDataPerLocale::group);
}

void ScenesGroupAsset::Describe(engine::ClassBuilder<ScenesGroupAsset>& type) {
    type.Base<engine::DataAsset>()
        .Field("defaultScenesGroupData", &ScenesGroupAsset::defaultScenesGroupData_)
        .Field("scenesGroupDataPerLocale", &ScenesGroupAsset::scenesGroupDataPerLocale_);
}

const ScenesGroupData& ScenesGroupAsset::ScenesGroupData() const {
    const std::string locale = KestrowLib::CultureCode();
    // With "es_MX" as the player's locale and entries for "es" and "es_MX", both match, and the
    // second wins because a longer string sorts after its own beginning. Of two equal entries the
    // first stays.
    const ScenesGroupDataPerLocale* best = nullptr;
    for (const ScenesGroupDataPerLocale& candidate : scenesGroupDataPerLocale_) {
        // An empty locale has to be passed over, since an empty string is found in every other
        // one.
        if (candidate.locale.empty() || locale.find(candidate.locale) == std::string::npos) continue;
        if (!best || candidate.locale > best->locale) best = &candidate;
    }
    return best ? best->group : defaultScenesGroupData_;
}

void SceneReference::Describe(engine::ClassBuilder<SceneReference>& type) {
    type.Field("path", &SceneReference::path).Field("name", &SceneReference::name);
}

}  // namespace Kestrow::SDK::Scenes
