#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/servers/native/kw_plugin.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "engine/render/text_renderer.h"

namespace TandrelRudivirod::Presentation::GameData {

/// Shows which version this is, with the number of the build: "2.4.1(318)".
class VersionHandler : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<VersionHandler>& type);

protected:
    void OnAwake() override {
        Actor::OnAwake();
        label_->SetText(KestrowPlugin::KWPlugin::GetNativeVersion() + "(" +
                        std::to_string(KestrowLib::Settings::BuildSettings::Current().BuildNumber) + ")");
    }

private:
    engine::Ref<engine::TextRenderer> label_;
};

}  // namespace TandrelRudivirod::Presentation::GameData
