#include "sandbox/rules/dice.h"

namespace sandbox::rules {

int Dice::Roll() {
    if (arranged_.empty()) return random_.Between(1, 6);
    const int value = arranged_.front();
    arranged_.pop_front();
    return value;
}

}  // namespace sandbox::rules
