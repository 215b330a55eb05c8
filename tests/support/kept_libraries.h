#pragma once

namespace test_support {

/// Graphics drivers and the web's engine keep a few things until the program ends. While they stay loaded, the leak
/// check sees that somebody still holds those:
///   static const bool areLibrariesKept = KeepLibraries();
bool KeepLibraries();

}  // namespace test_support
