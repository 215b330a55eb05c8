"""Icons: white, drawn with a line of 6 that has round ends, 56 by 56 with a free edge of 4."""

import math

from picture import (GOLD, GOLD_DARK, GOLD_LIGHT, WHITE, Picture, arc, circle, ellipse, move, number, rounded, solid,
                     star, stroke)


def gear():
    teeth = []
    for tooth in range(8):
        turn = math.pi / 4 * tooth
        teeth.append(f"M{number(28 + 15 * math.cos(turn))} {number(28 + 15 * math.sin(turn))} "
                     f"L{number(28 + 20.5 * math.cos(turn))} {number(28 + 20.5 * math.sin(turn))}")
    return [circle(28, 28, 12, stroke=WHITE, stroke_width=7), stroke(" ".join(teeth), 8)]


def speaker():
    return [solid("M8 22 H16 L27 12 V44 L16 34 H8 Z", soft=5)]


def note():
    return [stroke("M21 41 V13 L44 8 V36", 6), ellipse(14.5, 41.5, 7.5, 6.5, WHITE),
            ellipse(37.5, 36.5, 7.5, 6.5, WHITE)]


def phone():
    return [rounded(18, 9, 20, 38, 5, stroke=WHITE, stroke_width=6)]


def bubble():
    return [rounded(7, 9, 42, 30, 8, WHITE), solid("M19 37 H30 L19 47 Z", soft=3)]


def crossed(parts):
    """Switched off: the sign, pale, behind a slanting line."""
    return faint(parts) + [stroke("M9 9 L47 47", 6)]


def faint(parts):
    """A paler white; transparency would show where the shapes overlap."""
    return [part.replace(WHITE, "#B5AACD") for part in parts]


def person(x, y, scale=1):
    shoulders = solid("M-13 13 C-13 4.5 -7 2 0 2 C7 2 13 4.5 13 13 Z", soft=3)
    return move([circle(0, -9.5, 8, WHITE), shoulders], x, y, scale)


def trophy():
    return [solid("M17 10 H39 V23 C39 30 34 34.5 28 34.5 C22 34.5 17 30 17 23 Z", soft=4),
            stroke("M16 14 H9 C9 22 12 25.5 18 26 M40 14 H47 C47 22 44 25.5 38 26", 5),
            stroke("M28 35 V44 M19 47 H37", 6)]


def gift():
    return [stroke("M10 20 H46 V28 H10 Z M13.5 28 V47 H42.5 V28 M28 20 V47", 6),
            stroke("M28 19 C20 19 15 15.5 17 11.5 C19.5 7 26.5 10.5 28 19 "
                   "C29.5 10.5 36.5 7 39 11.5 C41 15.5 36 19 28 19", 5)]


def waves():
    return [stroke(arc(28, 44, 30, -42, 42), 6), stroke(arc(28, 44, 18, -40, 40), 6), circle(28, 43, 4.5, WHITE)]


def spinner():
    """Eight dots that fade: the game turns it by steps of 45 degrees."""
    dots = []
    for dot in range(8):
        turn = math.pi / 4 * dot - math.pi / 2
        dots.append(circle(28 + 19 * math.cos(turn), 28 + 19 * math.sin(turn), 4.6, WHITE,
                           fill_opacity=round(0.16 + 0.84 * dot / 7, 2)))
    return dots


def coin():
    return [circle(28, 28, 26, GOLD_DARK), circle(28, 28, 23, GOLD),
            circle(28, 28, 14.5, stroke=GOLD_DARK, stroke_width=3.5),
            stroke(arc(28, 28, 19, -66, -30), 3.5, GOLD_LIGHT)]


def gem():
    blue, edge = "#3E7BFA", "#2451B8"
    return [solid("M17 8 H39 L51 22 L28 50 L5 22 Z", blue, stroke=edge, stroke_width=4, stroke_linejoin="round"),
            stroke("M17 8 L21 22 L28 50 L35 22 L39 8 M5 22 H51", 3, edge, opacity=0.55),
            stroke("M13 19 L18 12.5", 4, opacity=0.8)]


def die():
    pips = [circle(at, at, 3.6, WHITE) for at in (21.5, 28, 34.5)]
    return [rounded(10, 10, 36, 36, 10, stroke=WHITE, stroke_width=6)] + pips


def turning(radius=17):
    """Two arrows that chase each other."""
    return [stroke(arc(28, 28, radius, -75, 55), 6), stroke(arc(28, 28, radius, 105, 235), 6),
            solid("M38 25.5 L50 23.5 L45 34 Z", soft=3), solid("M18 30.5 L6 32.5 L11 22 Z", soft=3)]


def bag():
    return [solid("M12 20 H44 L47 46 H9 Z", soft=6), stroke("M20 25 V16 C20 6 36 6 36 16 V25", 5, "#6A4BB5"),
            stroke("M20 19 V16 C20 6 36 6 36 16 V19", 5)]


def paw():
    toes = [ellipse(x, y, 5.2, 6.8, WHITE) for x, y in ((11, 25), (21.5, 14.5), (34.5, 14.5), (45, 25))]
    return toes + [solid("M28 26 C36 26 43 36 40 42 C37 47 32 43.5 28 43.5 C24 43.5 19 47 16 42 C13 36 20 26 28 26 Z",
                         soft=3)]


def backpack():
    return [stroke("M21 13 V11 C21 6 35 6 35 11 V13", 5),
            stroke("M12 44 V26 C12 17 18 14 28 14 C38 14 44 17 44 26 V44 C44 46 43 47 41 47 H15 C13 47 12 46 12 44 Z", 6),
            stroke("M20 26 H36 M20 47 V36 H36 V47", 5)]


def pawn(x, y, scale=1, colour=WHITE):
    """From the side, as it stands on the board."""
    return move([circle(0, -10, 7, colour), solid("M-4 -6 H4 L9 12 H-9 Z", colour, 4)], x, y, scale)


def against(near, far):
    """Two sides of a table: those who play against the others are paler."""
    return faint([pawn(*place) for place in far]) + [pawn(*place) for place in near]


ICONS = {
    "shop": bag(),
    "pets": paw(),
    "inventory": backpack(),
    "gamemode_2p": against([(17, 32, 1.15)], [(40, 32, 1.15)]),
    "gamemode_4p": against([(15, 42, 0.72)], [(15, 17, 0.72), (41, 17, 0.72), (41, 42, 0.72)]),
    "gamemode_2vs2p": against([(10, 32, 0.85), (22, 36, 0.85)], [(35, 28, 0.85), (47, 32, 0.85)]),
    "gamemode_friends": [person(19, 32, 1.05), person(38, 32, 1.05)],
    "menu": [stroke("M11 15 H45 M11 28 H45 M11 41 H45", 7)],
    "chat": bubble(),
    "chat_off": crossed(bubble()),
    "settings": gear(),
    "sound": speaker() + [stroke(arc(26, 28, 11, 50, 130), 5.5), stroke(arc(26, 28, 20.5, 50, 130), 5.5)],
    "sound_off": speaker() + [stroke("M37 22 L48 34 M48 22 L37 34", 6)],
    "music": note(),
    "music_off": crossed(note()),
    "vibration": phone() + [stroke("M10 20 V36 M46 20 V36", 5), stroke("M3.5 25 V31 M52.5 25 V31", 5)],
    "vibration_off": crossed(phone()),
    "close": [stroke("M14 14 L42 42 M42 14 L14 42", 7)],
    "back": [stroke("M33 12 L17 28 L33 44", 7)],
    "full": [stroke("M10 22 V10 H22 M34 10 H46 V22 M46 34 V46 H34 M22 46 H10 V34", 6)],
    "small": [stroke("M22 10 V22 H10 M46 22 H34 V10 M34 46 V34 H46 M10 34 H22 V46", 6)],
    "text_size": [stroke("M8 44 L19 14 L30 44 M12 34 H26", 6), stroke("M36 44 L42 28 L48 44 M38 39 H46", 4)],
    "color": [circle(20, 22, 12, WHITE), circle(38, 22, 12, WHITE, opacity=0.7), circle(29, 37, 12, WHITE, opacity=0.45)],
    "next": [stroke("M23 12 L39 28 L23 44", 7)],
    "play": [solid("M19 13 L43 28 L19 43 Z", soft=7)],
    "pause": [stroke("M20 14 V42 M36 14 V42", 9)],
    "star": [star(28, 29.5, 24, soft=5)],
    "arrow": [stroke("M28 46 V12 M14 25 L28 11 L42 25", 7)],
    "check": [stroke("M12 29 L23 40 L44 17", 7.5)],
    "info": [stroke("M28 26 V43", 7.5), circle(28, 13.5, 4.8, WHITE)],
    "warning": [stroke("M28 10 L48 45 H8 Z", 6), stroke("M28 24 V33", 5.5), circle(28, 39.5, 3, WHITE)],
    "help": [stroke("M19.5 19 C19.5 7 37 7 37 18.5 C37 26 28 25.5 28 33", 6.5), circle(28, 44, 4.4, WHITE)],
    "trophy": trophy(),
    "friends": faint([person(39, 25, 0.85)]) + [person(22, 30, 1.15)],
    "person": [person(28, 30, 1.4)],
    "gift": gift(),
    "wifi": waves(),
    "wifi_lost": crossed(waves()),
    "spinner": spinner(),
    "dice": die(),
    "pawn": [pawn(28, 31, 1.35)],
    "reroll": turning(),
    "exit": [stroke("M30 10 H14 V46 H30 M24 28 H46 M38 19 L47 28 L38 37", 6)],
    "lock": [rounded(12, 25, 32, 22, 6, WHITE), stroke("M19 25 V18 C19 6 37 6 37 18 V25", 6)],
    "plus": [stroke("M28 12 V44 M12 28 H44", 7.5)],
    "minus": [stroke("M12 28 H44", 7.5)],
    "search": [circle(24, 24, 13, stroke=WHITE, stroke_width=6), stroke("M34 34 L46 46", 7)],
    "home": [stroke("M9 28 L28 11 L47 28 M15 25 V45 H41 V25", 6)],
    "camera": [rounded(8, 18, 40, 27, 6, stroke=WHITE, stroke_width=6), solid("M21 14 L23 11 H33 L35 14 Z", soft=5),
               circle(28, 31, 6, WHITE)],
    "wrench": [stroke("M13.5 42.5 L29 27", 11), stroke("M36.5 9.5 A10 10 0 1 0 46.5 19.5", 7.5)],
    "pencil": [stroke("M12 44 L15 33 L36 12 L44 20 L23 41 Z", 6), stroke("M30 18 L38 26", 5)],
    "clock": [circle(28, 28, 19, stroke=WHITE, stroke_width=6), stroke("M28 17 V28 L36 33", 5.5)],
}

def signal(color, dark, sign):
    """What a dialog is about, at one glance: a sign on a round ground, 96 by 96."""
    return [circle(48, 48, 46, dark), circle(48, 48, 41, color),
            move(sign, 48 - 28 * 1.2, 48 - 28 * 1.2, 1.2)]


SIGNALS = {
    "hand_up": signal("#2FB574", "#1B8551", [rounded(9, 27, 10, 20, 3, WHITE),
                                             solid("M23 28 L30 9 C36 9 37 14 36 23 H47 L44 46 H23 Z", soft=4)]),
    "signal_error": signal("#D6336C", "#A51F4F", [stroke("M28 11 V31", 8), circle(28, 44, 5, WHITE)]),
    "neutral_signal": signal("#6A4BB5", "#4B3587", ICONS["info"]),
}

FAMILIES = {"icons": [Picture("coin", 56, 56, coin()), Picture("credits", 56, 56, gem())]
                     + [Picture(name, 96, 96, body) for name, body in SIGNALS.items()]
                     + [Picture(f"icon_{name}", 56, 56, body) for name, body in ICONS.items()]}

# What the servers and the older screens call them.
OTHER_NAMES = {
    "1": "app_icon",  # games go by their numbers
    "ico-chat": "icon_chat", "ico-info": "icon_info", "ico-cuidado": "icon_warning", "ico-peligro": "icon_warning",
    "ico-regalo": "icon_gift",
    "MetroBlueMenuButton": "button_violet", "MetroGreenMenuButton": "button_green",
    "MetroGrayMenuButton": "button_off",
    "MetroEffectsIcon": "icon_sound_off", "MetroEffectsIcon-checked": "icon_sound",
    "MetroMusicIcon": "icon_music_off", "MetroMusicIcon-checked": "icon_music",
    "MetroChatIcon": "icon_chat_off", "MetroChatIcon-checked": "icon_chat",
    "MetroFriendsIcon": "icon_friends", "MetroHelpIcon": "icon_help", "MetroLogoutIcon": "icon_exit",
    "MetroExitIcon": "icon_home", "MetroOptionsIcon": "icon_settings", "MetroRankingIcon": "icon_trophy",
    "MetroChangeRoomIcon": "icon_wifi", "MetroMoreGamesIcon": "icon_dice", "MetroMinigamesIcon": "icon_star",
    "MetroNotificationsIcon": "icon_post",
    "MetroTournamentIcon": "icon_trophy", "MetroTournamentIcon-color": "thing_trophy",
    "push_default": "icon_post", "gift": "present_box",
    "queen": "icon_trophy", "special": "icon_star", "turbo": "lightning", "classic": "icon_dice",
    **{f"coins-bet-{n}": f"pack_coins_{n}" for n in range(1, 6)},
    **{f"coinsDay{n}": f"pack_coins_{min(n, 6)}" for n in range(1, 8)},
    "myCreditsIcon": "credits", "chestIcon": "chest_closed",
    "avatar_oro": "rank01", "avatar_plata": "rank02", "avatar_bronce": "rank03", "upArrow": "icon_arrow",
    "trophy-win": "icon_trophy", "trophy-lose": "icon_trophy",
    "normal": "icon_gamemode_4p", "pairs": "icon_gamemode_2vs2p",
    # What can be chosen in the chat.
    "ChatIconFullscreenOn": "icon_full", "ChatIconFullscreenOff": "icon_small", "ChatIconTextSize": "icon_text_size",
    "ChatIconColor": "icon_color", "ChatIconColorGeneric": "icon_color", "ChatIconColorFG": "icon_color",
    "ChatIconStore": "icon_shop", "ChatIconRoom": "icon_home", "ChatIconroom1": "icon_home",
    "ChatIconReport": "icon_report",
    **{f"ChatIcon{language.upper()}": f"flag_{country}" for language, country in {
        "es": "es", "de": "de", "en": "gb", "fr": "fr", "pt": "pt", "it": "it", "ar": "sa"}.items()},
    # Rewards, by the names of their currencies.
    "coins": "coin", "points": "star_gold", "trophies": "icon_trophy", "lives": "emblem_red", "maxlives": "emblem_red",
    "energy": "lightning", "petexperience": "icon_pets",
    **dict.fromkeys(("itempack", "kw_default_sprite", "subscriptionpack", "string", "generic3", "generic4", "generic5",
                     "unknown"), "icon_gift"),
    # What the wheel of fortune and the slot machines show.
    "Benefit_coin": "coin", "Benefit_credit": "credits", "Benefit_points": "star_gold",
    **dict.fromkeys(("Benefit_item_card", "Benefit_item_generic"), "present_box"),
    "Benefit_item_pairs": "icon_gamemode_2vs2p", "Benefit_item_turbo": "lightning",
    "IconBenefit_Coin_1": "coin", **dict.fromkeys(("IconBenefit_Credit_0", "IconBenefit_Credit_1"), "credits"),
    "IconBenefit_Exp_0": "star_gold",
    "DailyBonusRoulette": "thing_wheel", "Lobby_ExtraBonusRoulette-disabled": "thing_wheel",
    "iconCoin": "coin", "iconCredits": "credits",
    **dict.fromkeys(("heart_complete", "half_heart", "heart_container"), "emblem_red"),
    "number1": "rank01", "number2": "rank02", "number3": "rank03", "number4": "panel_violet",
    "invite_link": "icon_send", "invite_network": "icon_friends",
    # What missions and collections bring.
    "IconCurrencySoft": "coin", "IconCurrencyHard": "credits", "IconHeartPoints": "emblem_red",
    "IconLevelStar": "star_gold",
    **{f"symbol{n}": f"reel_{name}" for n, name in
       enumerate(("clover", "coin", "crown", "die", "gem", "heart", "moon", "pawn"))},
}
