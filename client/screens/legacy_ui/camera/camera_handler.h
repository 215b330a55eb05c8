#pragma once

#include <array>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "engine/math/vec.h"

namespace engine {
class Camera;
}

namespace KestrowLib::UI {

struct OnCameraMutatorAppliedEvent;
struct OnCameraMutatorDestroyedEvent;

/// The screen shows another part of the world than before.
struct OnScreenSizeChangedEvent : KestrowLib::Events::IManagedEvent {
    explicit OnScreenSizeChangedEvent(engine::Vec2 oldScreenSize) : OldScreenSize(oldScreenSize) {}
    engine::Vec2 OldScreenSize;
};

/// Watches what the camera of an older scene shows, and covers what lies beside the screens with letter boxes where the
/// project or a CameraMutator wants them.
class CameraHandler : public PersistentSingleton<CameraHandler> {
public:
    static constexpr const char* LETTER_BOX_LAYER = "LetterBox";
    static constexpr float LETTER_BOX_OFFSET = 16;  ///< how much higher than the screen they are
    enum class LetterBox { Left, Right };

    /// In units of the world; without what letter boxes cover.
    engine::Vec2 ScreenSize() const { return screenSize_; }
    engine::Vec2 ScreenSizeWithoutBoxes() const { return screenSizeWithoutBoxes_; }

    /// Each is called once, with the first camera that draws: before the next picture, or after it.
    using CameraTask = engine::Delegate<void(engine::Camera&)>;
    void BeforeRender(CameraTask task) { preRenderTasks_.push_back(std::move(task)); }
    void AfterRender(CameraTask task) { postRenderTasks_.push_back(std::move(task)); }

    void SetLetterBoxVisibility(bool show);
    bool AreBoxesSpawned() const { return boxes_[0] && boxes_[1]; }
    engine::SceneObject* GetLetterBox(LetterBox box) const { return boxes_.at(std::size_t(box)).Get(); }

protected:
    void OnAwake() override;
    void OnLateUpdate() override;

private:
    using CameraTasks = std::vector<CameraTask>;
    static void RunTasks(CameraTasks& tasks);
    engine::Routine RunCameraTasks();

    void OnScreenSizeChanged();
    void SpawnBoxes();
    void UpdateLetterBox();
    void OnMutatorApplied(const OnCameraMutatorAppliedEvent& event);
    void OnMutatorDestroyed(const OnCameraMutatorDestroyedEvent& event);

    std::array<engine::Ref<engine::SceneObject>, 2> boxes_;
    engine::Vec2 screenSize_, screenSizeWithoutBoxes_;
    CameraTasks preRenderTasks_, postRenderTasks_;
};

}  // namespace KestrowLib::UI
