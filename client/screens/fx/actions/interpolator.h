#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace KestrowLib {

/// The shape of a motion of the older screens: how far it is at a part of its time. The shared ones serve nearly
/// everybody; to make another one: std::make_shared<Interpolator::ElasticOut>(0.3f).
class Interpolator {
public:
    using Ptr = std::shared_ptr<const Interpolator>;

    virtual ~Interpolator() = default;
    /// At the part `t` of the time, from 0 to 1. May go beyond the ends on its way.
    virtual float Eval(float t) const = 0;
    /// Between two values; the end when there is no such number.
    float Eval(float start, float end, float t) const;

    class Linear;
    class Fade;
    class Exp;
    class ExpIn;
    class ExpOut;
    class Sin;
    class SinIn;
    class SinOut;
    class Back;
    class BackIn;
    class BackOut;
    class Elastic;  ///< linear, as Bounce is: the curves are those of In and Out
    class ElasticIn;
    class ElasticOut;
    class Bounce;
    class BounceIn;
    class BounceOut;

    static const Ptr Exp10, Exp10In, Exp10Out, Exp5, Exp5In, Exp5Out;
    static const Ptr FadeInst, LinearInst, BounceInst, BounceInInst, BounceOutInst, SinInst, SinInInst, SinOutInst;
    static const Ptr ElasticInst, ElasticInInst, ElasticOutInst, Elastic05Inst, Elastic05InInst, Elastic05OutInst;
    static const Ptr Elastic06Inst, Elastic06InInst, Elastic06OutInst, Elastic07Inst, Elastic07InInst, Elastic07OutInst;
    static const Ptr Elastic08Inst, Elastic08InInst, Elastic08OutInst, Elastic2Inst, Elastic2InInst, Elastic2OutInst;
    static const Ptr BackInst, BackInInst, BackOutInst;

    /// The names of the shared ones, in an order that data relies on.
    static std::vector<std::string> GetInterpolatorTypeNames();
    /// "Elastic06OutInst"; none for an unknown name.
    static Ptr GetFromTypeName(std::string_view name);
};

class Interpolator::Linear : public Interpolator {
public:
    using Interpolator::Eval;
    float Eval(float t) const override { return t; }
};

class Interpolator::Fade : public Interpolator {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};

class Interpolator::Exp : public Interpolator {
public:
    Exp(float value, float power);
    using Interpolator::Eval;
    float Eval(float t) const override;

protected:
    /// From 0 at -1 to 1 at 0.
    float Rise(float t) const;

private:
    float value_, power_, min_, scale_;
};
class Interpolator::ExpIn : public Exp {
public:
    using Exp::Exp, Interpolator::Eval;
    float Eval(float t) const override { return Rise(t - 1); }
};
class Interpolator::ExpOut : public Exp {
public:
    using Exp::Exp, Interpolator::Eval;
    float Eval(float t) const override { return 1 - Rise(-t); }
};

class Interpolator::Sin : public Interpolator {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};
class Interpolator::SinIn : public Sin {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};
class Interpolator::SinOut : public Sin {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};

class Interpolator::Back : public Interpolator {
public:
    explicit Back(float overshoot = 1.70158f) : overshoot_(overshoot) {}
    using Interpolator::Eval;
    float Eval(float t) const override;

protected:
    float overshoot_;
};
class Interpolator::BackIn : public Back {
public:
    using Back::Back, Interpolator::Eval;
    float Eval(float t) const override { return t * t * ((overshoot_ + 1) * t - overshoot_); }
};
class Interpolator::BackOut : public Back {
public:
    using Back::Back, Interpolator::Eval;
    float Eval(float t) const override { return (t - 1) * (t - 1) * ((overshoot_ + 1) * (t - 1) + overshoot_) + 1; }
};

class Interpolator::Elastic : public Interpolator {
public:
    explicit Elastic(float period) : Period(period) {}
    using Interpolator::Eval;
    float Eval(float t) const override { return t; }

    const float Period;
};
class Interpolator::ElasticIn : public Elastic {
public:
    using Elastic::Elastic, Interpolator::Eval;
    float Eval(float t) const override;
};
class Interpolator::ElasticOut : public Elastic {
public:
    using Elastic::Elastic, Interpolator::Eval;
    float Eval(float t) const override;
};

class Interpolator::Bounce : public Interpolator {
public:
    using Interpolator::Eval;
    float Eval(float t) const override { return t; }
};
class Interpolator::BounceIn : public Bounce {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};
class Interpolator::BounceOut : public Bounce {
public:
    using Interpolator::Eval;
    float Eval(float t) const override;
};

}  // namespace KestrowLib
