#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <vector>

/// Work that answers later, as values that can be chained. A computation is run by calling it with the function that
/// takes its result; it answers at once or some time, and one that never answers ends the chain.
///   Cont::ForEach(parents, [](Layout* parent) { return parent->Relayout(); })([](Unit) { … });
namespace KestrowLib {

/// The result of a computation that has none.
struct Unit {};

namespace Cont {

template <class T>
using ContT = std::function<void(std::function<void(T)> onResult)>;

/// Work that calls back without a result.
ContT<Unit> From(std::function<void(std::function<void()> onFinished)> withCallback);

template <class T>
ContT<T> Pure(T t) {
    return [t = std::move(t)](const std::function<void(T)>& onResult) { onResult(t); };
}

template <class T, class Function>
auto MapCont(ContT<T> cont, Function f) -> ContT<std::invoke_result_t<Function&, T>> {
    using Result = std::invoke_result_t<Function&, T>;
    return [cont = std::move(cont), f = std::move(f)](std::function<void(Result)> onResult) {
        cont([f, onResult = std::move(onResult)](T t) mutable { onResult(f(std::move(t))); });
    };
}

/// Runs one computation after the other: the function makes the second of what the first has found.
template <class T, class Function>
auto BindCont(ContT<T> cont, Function f) -> std::invoke_result_t<Function&, T> {
    using Next = std::invoke_result_t<Function&, T>;
    return Next([cont = std::move(cont), f = std::move(f)](auto onResult) {
        cont([f, onResult = std::move(onResult)](T t) mutable { f(std::move(t))(std::move(onResult)); });
    });
}

/// Runs one step after the other until one answers false. The first step is made here, each later one when its turn
/// comes; any number of them may answer at once.
ContT<Unit> While(std::function<ContT<bool>()> iter);

/// A step for each element, until one answers false. The function takes the element, or its index and the element.
/// Run again, it goes on where it stopped.
template <class T, class Function>
ContT<Unit> ForEach(std::vector<T> xs, Function iter) {
    if (xs.empty()) return Pure(Unit());
    struct Walk {
        std::vector<T> xs;
        std::size_t at = 0;
    };
    return While([walk = std::make_shared<Walk>(std::move(xs)), iter = std::move(iter)]() mutable {
        const auto step = [&]() -> ContT<bool> {
            T& x = walk->xs[walk->at];
            if constexpr (std::invocable<Function&, int, T&>)
                return iter(int(walk->at), x);
            else
                return iter(x);
        };
        return MapCont(step(), [walk](bool goOn) { return goOn && ++walk->at < walk->xs.size(); });
    });
}

}  // namespace Cont
}  // namespace KestrowLib
