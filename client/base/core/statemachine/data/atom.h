#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/tracked.h"

namespace KestrowLib::States {

/// A named thing that happened: what data states read as their input.
class Atom : public virtual engine::Tracked {
public:
    explicit Atom(std::string name) : name_(std::move(name)) {}

    const std::string& AtomName() const { return name_; }
    /// Asked of an input with each atom that a transition lists. An atom with a count equals only its like, while a
    /// plain one equals both kinds.
    virtual bool Equals(const Atom& other) const { return name_ == other.name_; }

private:
    std::string name_;
};

class AtomCounter : public Atom {
public:
    AtomCounter(std::string name, int count) : Atom(std::move(name)), count_(count) {}

    int Count() const { return count_; }
    bool Equals(const Atom& other) const override;

private:
    int count_;
};

using Atoms = std::vector<std::shared_ptr<const Atom>>;

/// Whether the atom equals one of the list.
bool CheckForAtom(const Atom& atom, const Atoms& list);

}  // namespace KestrowLib::States
