/*
 * Gives the container tests a fixture that pushes containers and removes them all afterwards, and
 * a helper that turns an expected exception into its text.
 */
#pragma once

#include <gtest/gtest.h>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/exceptions.h"

namespace KestrowLib::IOC {

/// Leaves no container behind.
class ContainerTest : public testing::Test {
protected:
    ~ContainerTest() override { ActiveContainer::RemoveAll(); }

    static std::shared_ptr<DependencyContainer> Push(const BucketBuilder& builder) {
        const auto container = std::make_shared<DependencyContainer>(builder.Create());
        ActiveContainer::Push(container);
        return container;
    }
};

// Catches the named exception type or one derived from it; any other passes through and fails the
// test.
template <class Exception, class Action>
std::string MessageOf(Action action) {
    try {
        action();
    } catch (const Exception& error) {
        return error.what();
    }
    return "nothing was thrown";
}

}  // namespace KestrowLib::IOC
