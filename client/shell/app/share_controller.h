#pragma once

#include <string>

#include "engine/tasks/task.h"

/// Hands things to the player's other apps, which the system offers in a sheet with the title as its heading. Where
/// there is none, players read that the link was copied.
namespace KestrowPlugin::ShareController {

struct Content {
    std::string text = {}, url = {};
    std::string subject = {};
    std::string title = {};
    std::string imagePath = {};  ///< a PNG file
};
void Share(const Content& content);

/// A link that calls others into the game. It counts for missions.
void ShareUrl(const std::string& url, const std::string& title);
inline void ShareScreenShot(const std::string& path, const std::string& title, const std::string& text) {
    Share({.text = text, .title = title, .imagePath = path});
}
/// The screen as it is at the end of this frame. Nothing is shared when it can't be kept.
engine::Task<> CaptureScreenshotAndShare(std::string text, std::string title);
/// Where the game can be had.
void ShareGameLink(const std::string& gameHost, const std::string& gameName);

}  // namespace KestrowPlugin::ShareController
