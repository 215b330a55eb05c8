#pragma once

#include <memory>
#include <string>

#include "engine/base/tracked.h"

namespace engine {

template <class T>
class ClassBuilder;

/// Values that were edited beforehand and come with the game. A new kind is a class with described fields that is added
/// to the TypeRegistry:
///   class PawnValues : public DataAsset { … type.Base<DataAsset>().Field("speed", &PawnValues::speed_); … };
/// One such asset is the file "pawns/fast.json" with {"class": "PawnValues", "speed": 3}, loaded with
///   Application::Current().Assets().Load<PawnValues>("pawns/fast");
/// and named by its path in the fields of scenes and other assets.
class DataAsset : public virtual Tracked {
public:
    static void Describe(ClassBuilder<DataAsset>&) {}

    /// The name of its file: "fast"; empty for one that the program made.
    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }

protected:
    /// All fields of its file are set.
    virtual void Loaded() {}
    /// Nobody holds it any more; it is still whole. Must not throw.
    virtual void Ending() {}

private:
    friend std::shared_ptr<DataAsset> LoadDataAsset(const std::string& path);
    std::string name_;
};

/// None when the file is missing or no data asset; what is wrong with it is logged.
std::shared_ptr<DataAsset> LoadDataAsset(const std::string& path);

}  // namespace engine
