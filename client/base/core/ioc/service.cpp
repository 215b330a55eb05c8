#include "client/base/core/ioc/service.h"

#include <functional>

#include "engine/culture/unicode.h"

template const engine::Type& engine::TypeOf<KestrowLib::IOC::IService>();

namespace KestrowLib::IOC {

IService::~IService() = default;

std::int32_t ServiceQualifierAttribute::Qualify(const std::vector<Text>& qualifiers) {
    std::int32_t hashCode = 0;
    for (const Text& qualifier : qualifiers)
        if (qualifier.Get()) hashCode ^= std::int32_t(std::hash<std::string>()(engine::FoldCase(*qualifier.Get())));
    return hashCode;
}

}  // namespace KestrowLib::IOC
