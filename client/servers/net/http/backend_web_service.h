#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace KestrowLib {

/// The services that make up the backend. Each has an address of its own.
enum class BackendWebService : std::int32_t { WebApi, McMiniGames, McPets, McTandrelRudivirod, VeZavera };

struct BackendWebServiceData {
    BackendWebService Type;
    std::string Name;  ///< the key of its address in the global properties

    /// None for a number or name that is no service's.
    static const BackendWebServiceData* Get(BackendWebService type);
    static const BackendWebServiceData* Get(std::string_view name);
};

}  // namespace KestrowLib
