#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/assets/data_asset.h"
#include "engine/render/renderer.h"

namespace KestrowLib {

/// A value of a shader as a file has it: {"name": "_Alpha", "value": 0.5}
struct ShaderValue {
    static void Describe(engine::ClassBuilder<ShaderValue>& type);

    std::string name;
    /// A number, "#RRGGBB", four numbers of a vector, three of a range (value, least, most), or two by which the
    /// texture of that name is moved.
    engine::Value value;
};

/// A look for many objects: normal, disabled, chosen … A data asset below "Presets".
class ShaderPreset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<ShaderPreset>& type);
    static std::shared_ptr<const ShaderPreset> LoadOrNull(const std::string& name);
    static void LoadOrNullAsync(const std::string& name,
                                engine::Delegate<void(std::shared_ptr<ShaderPreset>)> onFinished);
    /// The first of that name, or none.
    const ShaderValue* GetCustomParam(const std::string& name) const;

    std::string PresetShader;                             ///< the name of a shader
    bool UseDefaultShader = false;                        ///< what the object brings; only its colour changes
    engine::Color VertextColor = engine::Color::White();  ///< that colour
    std::vector<ShaderValue> Params;
};

/// Gives one object's picture or text values of its own for its shader. Keep the parameter and change its value later:
///   alpha_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_Alpha", 1.f));
///   alpha_->SetFloatVal(0.5f);
/// Others with the same material keep their looks.
class CustomShader : public engine::Component {
public:
    enum class ParamType { Float, Color, Int, Texture, TextureOffset, TextureScale, Vector, Matrix, Buffer, Range };
    /// Behind the name of a texture: the parameter that tells a shader which part of it is shown (offset, then scale).
    static constexpr const char* TEXTURE_AREA = "Area";
    static constexpr const char* TIME_PARAM_NAME = "_TimeValue";
    static constexpr const char* REAL_TIME_PARAM_NAME = "_RealTimeValue";

    class CustomParam : public virtual engine::Tracked {
    public:
        using Texture = std::shared_ptr<const engine::Texture>;

        CustomParam(std::string name, float value) : CustomParam(std::move(name), ParamType::Float, value) {}
        CustomParam(std::string name, int value) : CustomParam(std::move(name), ParamType::Int, float(value)) {}
        CustomParam(std::string name, const engine::Color& value)
            : CustomParam(std::move(name), ParamType::Color, engine::Vec4{value.r, value.g, value.b, value.a}) {}
        CustomParam(std::string name, const engine::Vec4& value)
            : CustomParam(std::move(name), ParamType::Vector, value) {}
        CustomParam(std::string name, const engine::Matrix& value)
            : CustomParam(std::move(name), ParamType::Matrix, value) {}
        CustomParam(std::string name, Texture value)
            : CustomParam(std::move(name), ParamType::Texture, std::move(value)) {}
        /// A number that is kept between two others.
        CustomParam(std::string name, float value, float least, float most)
            : CustomParam(std::move(name), ParamType::Range, engine::Vec4{value, least, most, 0}) {}
        /// Where in the texture of that name the picture begins, or how much of it is shown: 1 is all of it.
        static std::shared_ptr<CustomParam> TextureOffset(std::string name, engine::Vec2 value);
        static std::shared_ptr<CustomParam> TextureScale(std::string name, engine::Vec2 value);
        static std::shared_ptr<CustomParam> Read(const ShaderValue& value);

        const std::string& Name() const { return name_; }
        ParamType GetParamType() const { return type_; }
        /// By type and name; unless the name is enough, two of one name must hold the same value, too.
        bool Equals(const CustomParam& other, bool justName) const;

        // The shader sees each change at once.
        /// Of a range, the number within its bounds.
        float FloatVal() const;
        /// A range changes only with SetRangeVal.
        void SetFloatVal(float value);
        int IntVal() const { return int(FloatVal()); }
        void SetIntVal(int value) { SetFloatVal(float(value)); }
        /// The number, the least and the most.
        void SetRangeVal(engine::Vec3 value) { Set(engine::Vec4{value.x, value.y, value.z, 0}); }
        engine::Color ColorVal() const;
        void SetColorVal(const engine::Color& value) { Set(engine::Vec4{value.r, value.g, value.b, value.a}); }
        engine::Vec4 VectorVal() const;
        void SetVectorVal(const engine::Vec4& value) { Set(value); }
        void SetMatrixVal(const engine::Matrix& value) { Set(value); }
        void SetTextureVal(Texture value) { Set(std::move(value)); }
        void SetTextureOffsetVal(engine::Vec2 value) { Set(engine::Vec4{value.x, value.y, 0, 0}); }
        void SetTextureScaleVal(engine::Vec2 value) { SetTextureOffsetVal(value); }

    private:
        friend class CustomShader;
        using Value = engine::MaterialParameters::Value;
        CustomParam(std::string name, ParamType type, Value value)
            : name_(std::move(name)), type_(type), value_(std::move(value)) {}
        void Set(Value value);

        std::string name_;
        ParamType type_;
        Value value_;
        engine::Ref<CustomShader> owner_;
    };
    using Param = std::shared_ptr<CustomParam>;

    static void Describe(engine::ClassBuilder<CustomShader>& type);
    /// The first on an object or below it.
    static CustomShader* FindIn(const engine::SceneObject& object);

    /// The parameter to keep: that of the same name and type if there is one, with the new value.
    Param SetParam(const Param& param);
    bool HasParam(const std::string& name) const { return GetParam(name) != nullptr; }
    Param GetParam(const std::string& name) const;
    /// Its values count where no parameter of that name was set. Two presets of one name are the same; without any the
    /// object keeps the shader of the last one, but none of its values.
    void SetPreset(std::shared_ptr<const ShaderPreset> preset);
    const std::shared_ptr<const ShaderPreset>& Preset() const { return preset_; }

protected:
    void Created() override;
    void LateFrame() override;

private:
    void Refresh();
    void Write(const CustomParam& param);
    void Write(const std::string& name, const engine::MaterialParameters::Value& value);

    bool enableTime_ = false;      ///< tells the shader the game's time
    bool enableRealTime_ = false;  ///< tells it the time since the start
    std::vector<ShaderValue> firstParams_;
    std::shared_ptr<const ShaderPreset> preset_;
    std::vector<Param> params_;
    std::vector<std::string> written_;
};

/// Lets the hue of its object's CustomShader go round.
class ShaderHUELoop : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ShaderHUELoop>& type);
    void SetActiveLoop(bool active) { activeLoop_ = active; }

protected:
    void Created() override;
    void Frame() override;

private:
    bool activeLoop_ = false;
    float speedHueShiftParam_ = 90;  ///< degrees in a second
    float satParamCalled_ = 3;       ///< the saturation while it goes round
    CustomShader::Param hueShiftShaderParam_, satShaderParam_;
};

}  // namespace KestrowLib
