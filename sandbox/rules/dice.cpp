#include "sandbox/rules/dice.h"

namespace sandbox::rules {

int Dice::Roll() {
    // Not std::uniform_int_distribution: its results differ between standard libraries.
    if (arranged_.empty()) return static_cast<int>(random_() % 6) + 1;
    const int value = arranged_.front();
    arranged_.pop_front();
    return value;
}

}  // namespace sandbox::rules
