#pragma once
// What most files need anyway: standard headers, and those of the engine that a change of would rebuild nearly
// everything in any case.

#include <algorithm>
#include <any>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <cstring>
#include <deque>
#include <exception>
#include <functional>
#include <initializer_list>
#include <limits>
#include <map>
#include <memory>
#include <mutex>
#include <numeric>
#include <optional>
#include <random>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <thread>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/ref.h"
#include "engine/data/value.h"
#include "engine/scene/scene_object.h"
#include "engine/types/type_of.h"
