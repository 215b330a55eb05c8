#pragma once

#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/views/kit/button.h"
#include "engine/ui/scroll_snap.h"

namespace TandrelRudivirod::Presentation {

/// A row of panels that the backend fills. What comes for an earlier load is dropped.
class ItemSelectionScroll : public Actor {
public:
    static void Describe(ClassBuilder<ItemSelectionScroll>& type);

protected:
    /// The former panels are gone at once.
    void Reload();
    /// Asks the backend and shows what came, while `IsNewest(load)`.
    virtual engine::Task<> LoadData(int load) = 0;
    virtual void ClearData() = 0;
    bool IsNewest(int load) const { return load == loads_; }
    bool IsLoading() const { return isLoading_; }

    /// A copy of the template at the end of the row.
    SceneObject& AddPanel(const std::shared_ptr<const SceneObject>& original);
    /// After all panels of a load.
    void ShowPanels();
    void ClearPanels();

    Ref<SceneObject> container_;
    Ref<engine::ScrollSnap> scrollView_;

private:
    engine::Task<> Load();

    int loads_ = 0;
    bool isLoading_ = false;
};

}  // namespace TandrelRudivirod::Presentation
