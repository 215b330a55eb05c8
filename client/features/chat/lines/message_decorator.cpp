#include "client/features/chat/lines/message_decorator.h"

#include <algorithm>
#include <cmath>

#include "client/base/util/engine/color_extensions.h"
#include "client/base/util/text/string_extensions.h"
#include "client/features/chat/settings/chat_settings.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"

namespace KestrowLib::UI {
namespace {

using engine::Color;
using engine::RectTransform;
using engine::Vec2;
using Kestrow::SDK::Extensions::ColorExtensions::HexToColorHTML;

/// Sizes of texts are told for a screen that is 1,030 wide.
constexpr float SizeUnit = 0.7f;
constexpr float NameSize = 20, SmallNameSize = 18, LargeNameSize = 22;
constexpr float MarginFromView = 10;
constexpr float FaceWidth = 70, FaceGap = 12;
constexpr Vec2 InsideBubble{48, 30};  ///< on both sides together
constexpr float LongestLine = 452;
constexpr float NameGap = 4, FlagWidth = 34;
constexpr float IconSize = 40, IconGap = 10;
constexpr float LeastHeight = 56;
constexpr float Outline = 0.08f;  ///< of the winners' words, in parts of their size
constexpr float StickerSize = 142;
constexpr float WebPictureWidth = 300, PictureGap = 12;

constexpr Color UsualInk{0.17f, 0.13f, 0.25f, 1};
/// One for each player, always the same.
constexpr std::uint32_t ColorsOfNames[] = {0xB4232B, 0x2451B8, 0x1B7A4C, 0x8F5A00};

RectTransform& RectOf(engine::Component& part) { return static_cast<RectTransform&>(part.Transform()); }
/// After a way through the wire.
bool IsSame(const Color& a, const Color& b) {
    constexpr float step = 1.5f / 255;
    return std::abs(a.r - b.r) < step && std::abs(a.g - b.g) < step && std::abs(a.b - b.b) < step;
}
/// Names grow less than words.
float SizeOfNames() {
    const std::string& size = ChatSettings::CurrentTextSizePreset().shortName;
    return size == "S" ? SmallNameSize : size == "XL" ? LargeNameSize : NameSize;
}
void Show(engine::Component* part, bool isShown) {
    if (part) part->Object().SetActive(isShown);
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(ChatSide*) { return {{"Left", 0}, {"Middle", 1}, {"Right", 2}}; }

void ChatMessageDecorator::Describe(engine::ClassBuilder<ChatMessageDecorator>& type) {
    type.Base<Component>()
        .Field("message", &ChatMessageDecorator::message_)
        .Field("user", &ChatMessageDecorator::user_)
        .Field("background", &ChatMessageDecorator::background_)
        .Field("flag", &ChatMessageDecorator::flag_)
        .Field("icon", &ChatMessageDecorator::icon_)
        .Field("avatar", &ChatMessageDecorator::avatar_)
        .Field("sticker", &ChatMessageDecorator::sticker_)
        .Field("webPicture", &ChatMessageDecorator::webPicture_)
        .Field("images", &ChatMessageDecorator::images_)
        .Field("side", &ChatMessageDecorator::side_)
        .Field("usualBackground", &ChatMessageDecorator::usualBackground_);
}

std::string ChatMessageDecorator::RootNameOf(const ChatMessageItem& item) {
    const auto* const system = item.SystemMessage();
    if (!system) return item.IsSenderSelf() ? "user_own" : "user_other";
    for (const char* const style : {"system_special", "system_own", "system_other", "tweet"})
        if (system->TypeSystemDataMessage == style) return style;
    return "system_default";
}

/// White on white is what clients send that know no colours. One colour alone could make the words unreadable.
ChatMessageDecorator::Colors ChatMessageDecorator::GetColors(const ChatMessageItem& item) const {
    if (const auto* const system = item.SystemMessage()) {
        const bool hasOwn = system->TypeSystemDataMessage != "system_special";
        return {hasOwn || !message_ ? system->ColorText : message_->Color(),
                hasOwn || !background_ ? system->ColorBackground : background_->Color()};
    }
    const ChatMessageItemMetaInfo& meta = item.ChatMessageItemData().Meta;
    const bool hasBoth = !meta.MessageColorText.empty() && !meta.MessageColorBackground.empty();
    const Color text = hasBoth ? HexToColorHTML(meta.MessageColorText, Color::White()) : Color::White();
    const Color background = hasBoth ? HexToColorHTML(meta.MessageColorBackground, Color::White()) : Color::White();
    const bool hasNone = text == Color::White() && background == Color::White();
    const ChatTextColorPreset usual = ChatSettings::DefaultTextColorPreset();
    const bool isUsual = IsSame(text, usual.textColor) && IsSame(background, usual.backgroundColor);
    if (!hasNone && !isUsual) return {text, background};
    // Older clients only say that their player has a colour.
    const auto& benefits = item.ChatMessageItemData().Benefits;
    const auto color = std::ranges::find_if(benefits, &Core::Benefit::IsChatColor);
    return {hasNone && color != benefits.end() ? color->GetColorValue(UsualInk) : UsualInk, usualBackground_, true};
}

void ChatMessageDecorator::Decorate(const ChatMessageItem& item, float width, bool compact) {
    const Colors colors = GetColors(item);
    const std::string sticker = sticker_ && !compact ? item.StickerUrl() : "";
    ShowSender(item, colors, sticker.empty());
    if (const auto* const system = item.SystemMessage()) ShowPrize(*system);
    const float beside = (avatar_ ? FaceWidth + FaceGap : 0) + InsideBubble.x + 2 * MarginFromView + IconWidth();
    Write(item, colors, std::min(width - beside, LongestLine), compact);
    if (const auto* const pictures = item.Pictures()) ShowWebPictures(*pictures, compact);
    Show(sticker_.Get(), !sticker.empty());
    if (!sticker.empty()) {
        Show(message_.Get(), false);
        sticker_->Clear(false, false);
        sticker_->SetSprite(sticker);
    }
    if (background_) background_->SetColor(colors.background);
    Arrange(sticker.empty(), width, SideOf(item));
}

void ChatMessageDecorator::Write(const ChatMessageItem& item, const Colors& colors, float longest, bool compact) {
    if (!message_) return;
    Show(message_.Get(), true);
    engine::TextStyle& style = message_->Style();
    style.richText = false;
    style.maxLines = compact ? 1 : 0;
    style.size = ChatSettings::CurrentTextSizePreset().size * SizeUnit;
    message_->SetColor(colors.text);
    const auto* const system = item.SystemMessage();
    const std::string look = system ? system->TypeSystemDataMessage : "";
    const bool isOfWinner = look == "system_own" || look == "system_other";
    style.outlineWidth = isOfWinner && system->ColorTextBorder.a > 0 ? Outline * style.size : 0;
    if (isOfWinner) style.outlineColor = system->ColorTextBorder;
    RectOf(*message_).SetSize({longest, 0});
    std::string words = item.Text();
    if (system && !system->PrizeName.empty() && !(images_ && system->UseImagePrize))
        words += (compact ? " " : "\n") + system->PrizeName;
    message_->SetText(words);
}

void ChatMessageDecorator::ShowSender(const ChatMessageItem& item, const Colors& colors, bool hasBubble) {
    const auto& data = item.ChatMessageItemData();
    const auto* const system = item.SystemMessage();
    const std::int64_t sender = system ? system->UserId : data.SenderId;
    if (user_) {
        const std::size_t number = std::size_t(sender) % std::size(ColorsOfNames);
        engine::TextStyle& style = user_->Style();
        style.richText = false;
        style.bold = true;
        style.size = SizeOfNames();
        user_->SetText(system ? system->UserNick : data.SenderName);
        user_->SetColor(!hasBubble ? Color::White() : colors.isUsual ? Color::Hex(ColorsOfNames[number]) : colors.text);
    }
    if (auto* const face = dynamic_cast<AvatarRemoteSprite*>(avatar_.Get()))
        face->SetAvatarSprite(sender, AvatarType::MediumAvatar);
    const bool showsCountry = system || data.HasBenefit(Core::BenefitDesc::LobbyChatCountry);
    ShowFlag(!showsCountry ? "" : system ? system->UserCountry : data.Country);
}

void ChatMessageDecorator::ShowFlag(const std::string& country) {
    if (!flag_) return;
    const std::string name = "flag_" + engine::FoldCase(country);
    const auto sprite =
        country.empty() ? nullptr : engine::Application::Current().Assets().Load<const engine::Sprite>(name);
    flag_->SetSprite(sprite);
    Show(flag_.Get(), sprite != nullptr);
}

void ChatMessageDecorator::ShowPrize(const GenericSystemMessage& message) {
    if (icon_) {
        const std::string& name = message.TypeDecoration;
        auto& assets = engine::Application::Current().Assets();
        const auto sprite = name.empty() ? nullptr : assets.Load<const engine::Sprite>(name);
        icon_->SetSprite(sprite);
        Show(icon_.Get(), sprite != nullptr);
    }
    if (!images_) return;
    images_->SetActive(message.UseImagePrize);
    for (const auto& image : images_->Children())
        image->SetActive(
            Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(image->Name(), message.PrizeName));
}

void ChatMessageDecorator::ShowWebPictures(const ChatMessageItem::WebPictures& pictures, bool compact) {
    if (auto* const face = dynamic_cast<URLRemoteSprite*>(avatar_.Get())) face->LoadFromURL(pictures.face);
    const bool hasPicture = !compact && !pictures.below.empty();
    Show(webPicture_.Get(), hasPicture);
    if (!webPicture_ || !hasPicture) return;
    RectOf(*webPicture_).SetSize({WebPictureWidth, WebPictureWidth / std::clamp(pictures.aspect, 0.5f, 4.f)});
    webPicture_->Clear(false, false);
    webPicture_->LoadFromURL(pictures.below);
}

float ChatMessageDecorator::IconWidth() const { return icon_ && icon_->Object().IsActive() ? IconSize + IconGap : 0; }

/// What the game says of somebody stands where that player's own words would.
ChatSide ChatMessageDecorator::SideOf(const ChatMessageItem& item) const {
    if (side_ != ChatSide::Middle || item.SenderId() == 0) return side_;
    return item.IsSenderSelf() ? ChatSide::Right : ChatSide::Left;
}

void ChatMessageDecorator::Arrange(bool hasBubble, float width, ChatSide side) {
    const bool hasFlag = flag_ && flag_->Object().IsActive();
    const bool hasPicture = webPicture_ && webPicture_->Object().IsActive();
    const Vec2 picture = hasPicture ? RectOf(*webPicture_).Size() + Vec2{0, PictureGap} : Vec2();
    const Vec2 text = hasBubble && message_ ? message_->PreferredSize() : Vec2{StickerSize, StickerSize};
    const float icon = IconWidth();
    const Vec2 name = user_ ? user_->PreferredSize() + Vec2{hasFlag ? FlagWidth : 0, NameGap} : Vec2();
    const Vec2 around = hasBubble ? InsideBubble : Vec2();
    const Vec2 inside{std::max({icon + text.x, name.x, picture.x}), text.y + name.y + picture.y};
    const Vec2 size{inside.x + around.x, std::max(inside.y + around.y, LeastHeight)};
    const float face = avatar_ ? FaceWidth + FaceGap : 0;
    const float edge = width / 2 - MarginFromView;
    const float middle = side == ChatSide::Left    ? -edge + face + size.x / 2
                         : side == ChatSide::Right ? edge - size.x / 2
                                                   : 0;
    const float left = middle - size.x / 2 + around.x / 2, top = size.y / 2 - around.y / 2;
    Show(background_.Get(), hasBubble);
    if (background_) {
        RectOf(*background_).SetAnchoredPosition({middle, 0});
        RectOf(*background_).SetSize(size);
    }
    if (user_) RectOf(*user_).SetAnchoredPosition({left, top});
    if (hasFlag) RectOf(*flag_).SetAnchoredPosition({left + name.x - FlagWidth / 2 + 4, top - name.y / 2});
    // A pixel more, so that the last word keeps its line.
    if (message_) {
        RectOf(*message_).SetAnchoredPosition({left + icon, top - name.y});
        RectOf(*message_).SetSize({text.x + 1, text.y});
    }
    if (icon > 0) RectOf(*icon_).SetAnchoredPosition({left + IconSize / 2, top - name.y - text.y / 2});
    if (sticker_) RectOf(*sticker_).SetAnchoredPosition({left + StickerSize / 2, top - name.y - StickerSize / 2});
    if (hasPicture)
        RectOf(*webPicture_).SetAnchoredPosition({left + picture.x / 2, top - inside.y + (picture.y - PictureGap) / 2});
    if (avatar_) {
        auto& place = static_cast<RectTransform&>(*avatar_->Transform().Parent()->Parent());  // cut out of a circle
        place.SetAnchoredPosition({-edge + FaceWidth / 2, (FaceWidth - std::max(size.y, FaceWidth)) / 2});
    }
}

}  // namespace KestrowLib::UI
