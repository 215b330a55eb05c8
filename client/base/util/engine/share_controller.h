#pragma once

#include <string>

/// Hands things to the player's other apps, which the system offers in a sheet with the title as its heading.
namespace KestrowPlugin::ShareController {

struct Content {
    std::string text = {}, url = {};
    std::string subject = {};
    std::string title = {};
    std::string imagePath = {};  ///< a PNG file
};
void Share(const Content& content);

inline void ShareUrl(const std::string& url, const std::string& title) { Share({.url = url, .title = title}); }
inline void ShareScreenShot(const std::string& path, const std::string& title, const std::string& text) {
    Share({.text = text, .title = title, .imagePath = path});
}
/// Where the game can be had.
void ShareGameLink(const std::string& gameHost, const std::string& gameName);

}  // namespace KestrowPlugin::ShareController
