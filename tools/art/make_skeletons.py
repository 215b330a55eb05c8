#!/usr/bin/env python3
"""Writes the figures' skeletons into assets/skeletons. Run it after a change here and commit what it wrote.

A track is a list of keys: the time, the value and, where it isn't reached evenly, the curve that leads there.
"""

import json
from pathlib import Path

import goods


def animation(duration, tracks, events=()):
    made = {"duration": duration, "tracks": tracks}
    return made | {"events": events} if events else made


# The pawn stands on the origin; head and eyes hang on the body.
PAWN_PARTS = [
    {"name": "shadow", "sprite": "shadow_round", "alpha": 0.5},
    {"name": "root"},
    {"name": "body", "parent": "root", "sprite": "pawn_body_neutral"},
    {"name": "emblem", "parent": "body", "sprite": "pawn_emblem_red"},
    {"name": "head", "parent": "body", "sprite": "pawn_head_neutral"},
    {"name": "highlight", "parent": "head", "sprite": "pawn_highlight"},
    {"name": "eyes", "parent": "head", "sprite": "pawn_eyes_open"},
    {"name": "hat", "parent": "head"},
    {"name": "crown", "parent": "head", "sprite": "pawn_crown", "position": [0, 70], "alpha": 0},
]
PAWN_SKINS = {"ludin": {"hat": ""}} | {name: {"hat": f"pawn_hat_{name}"} for name in goods.HATS}

IDLE = animation(3.0, {
    "body": {"scale": [(0, 1, 1), (1.5, 1.02, 0.975, "InOutSine"), (3, 1, 1, "InOutSine")]},
    "head": {"position": [(0, 0, 0), (1.5, 0, -1, "InOutSine"), (3, 0, 0, "InOutSine")]},
    "eyes": {"sprite": [(0, "pawn_eyes_open"), (2.1, "pawn_eyes_closed"), (2.22, "pawn_eyes_open")]},
})
CHEER = animation(0.7, {
    "root": {"position": [(0, 0, 0), (0.14, 0, 9, "OutQuad"), (0.28, 0, 0, "InQuad")]},
    "body": {"scale": [(0, 1, 1), (0.28, 1.1, 0.88, "OutQuad"), (0.45, 0.97, 1.03), (0.7, 1, 1, "OutSine")]},
    "eyes": {"sprite": [(0, "pawn_eyes_happy"), (0.6, "pawn_eyes_open")]},
})
PAWN_ANIMATIONS = {
    "IDLESTATE": IDLE,
    "IDLEBREAKSTATE": animation(1.2, {
        "head": {"angle": [(0, 0), (0.3, 7, "InOutSine"), (0.9, -7, "InOutSine"), (1.2, 0, "InOutSine")]},
    }),
    "SELECTIONREADYSTATE": animation(0.9, {
        "root": {"position": [(0, 0, 0), (0.3, 0, 7, "OutQuad"), (0.6, 0, 0, "InQuad"), (0.9, 0, 0)]},
        "body": {"scale": [(0, 1.05, 0.94), (0.15, 0.97, 1.04, "OutQuad"), (0.6, 1, 1), (0.68, 1.06, 0.93, "OutQuad"),
                           (0.9, 1.05, 0.94, "InOutSine")]},
        "shadow": {"scale": [(0, 1, 1), (0.3, 0.82, 0.82, "OutQuad"), (0.6, 1, 1, "InQuad")]},
        "eyes": {"sprite": [(0, "pawn_eyes_open")]},
    }),
    "SELECTEDSTATE": animation(0.6, {
        "root": {"position": [(0, 0, 0), (0.3, 0, 10, "OutQuad"), (0.6, 0, 0, "InQuad")]},
        "body": {"scale": [(0, 1.06, 0.92), (0.12, 0.96, 1.06, "OutQuad"), (0.5, 1, 1),
                           (0.6, 1.06, 0.92, "OutQuad")]},
        "shadow": {"scale": [(0, 1, 1), (0.3, 0.78, 0.78, "OutQuad"), (0.6, 1, 1, "InQuad")]},
        "eyes": {"sprite": [(0, "pawn_eyes_happy")]},
    }),
    "MOVESTATE": animation(0.3, {
        "root": {"position": [(0, 0, 0), (0.15, 0, 22, "OutQuad"), (0.3, 0, 0, "InQuad")],
                 "angle": [(0, 0), (0.1, -4), (0.25, 3), (0.3, 0)]},
        "body": {"scale": [(0, 1.12, 0.85), (0.07, 0.93, 1.09, "OutQuad"), (0.24, 0.97, 1.04),
                           (0.3, 1.12, 0.85, "OutQuad")]},
        "shadow": {"scale": [(0, 1, 1), (0.15, 0.7, 0.7, "OutQuad"), (0.3, 1, 1, "InQuad")]},
        "eyes": {"sprite": [(0, "pawn_eyes_open")]},
    }, [(0.29, "hop")]),
    "MOVELONGDISTANCESTATE": animation(0.4, {
        "root": {"position": [(0, 0, 16), (0.2, 0, 20, "InOutSine"), (0.4, 0, 16, "InOutSine")],
                 "angle": [(0, -10), (0.2, -13, "InOutSine"), (0.4, -10, "InOutSine")]},
        "shadow": {"scale": [(0, 0.75, 0.75)]},
        "eyes": {"sprite": [(0, "pawn_eyes_happy")]},
    }),
    "ENTERPORTALSTATE": animation(0.5, {
        "root": {"scale": [(0, 1, 1), (0.12, 1.15, 0.85, "OutQuad"), (0.42, 0.05, 1.6, "InBack"), (0.5, 0, 0)],
                 "angle": [(0, 0), (0.5, 0)]},
        "shadow": {"scale": [(0, 1, 1), (0.5, 0, 0, "InQuad")]},
    }),
    "EXITPORTALSTATE": animation(0.5, {
        "root": {"scale": [(0, 0, 0), (0.12, 0.4, 1.5, "OutQuad"), (0.32, 1.12, 0.88, "OutQuad"),
                           (0.5, 1, 1, "OutBack")]},
        "shadow": {"scale": [(0, 0, 0), (0.3, 1, 1, "OutQuad")]},
        "eyes": {"sprite": [(0, "pawn_eyes_happy")]},
    }),
    "SAFESTATEON": CHEER,
    "SAFESTATEIDLE": IDLE,
    "SAFESTATEOFF": animation(0.25, {
        "body": {"scale": [(0, 1, 1), (0.12, 0.96, 1.05, "OutQuad"), (0.25, 1, 1, "InQuad")]},
    }),
    "GOALREACHEDSTATE": animation(1.2, {
        "root": {"position": [(0, 0, 0), (0.2, 0, 34, "OutQuad"), (0.4, 0, 0, "InQuad"), (0.55, 0, 12, "OutQuad"),
                              (0.7, 0, 0, "InQuad")],
                 "angle": [(0, 0), (0.2, 0), (0.4, 360, "InOutQuad"), (1.2, 360)]},
        "crown": {"alpha": [(0, 0)],
                  "position": [(0, 0, 40), (0.4, 0, 40), (0.7, 0, 0, "OutBounce")]},
        "body": {"scale": [(0, 1.1, 0.86), (0.1, 0.94, 1.08, "OutQuad"), (0.4, 1.12, 0.86, "InQuad"), (0.55, 1, 1),
                           (1.2, 1, 1)]},
        "eyes": {"sprite": [(0, "pawn_eyes_happy")]},
    }),
    "KILLSTATE": animation(0.6, {
        "root": {"position": [(0, 0, 0), (0.2, -14, 4, "OutQuad"), (0.32, 26, 10, "InQuad"), (0.6, 0, 0, "OutBack")],
                 "angle": [(0, 0), (0.2, 16, "OutQuad"), (0.32, -26, "InQuad"), (0.6, 0, "OutBack")]},
        "eyes": {"sprite": [(0, "pawn_eyes_angry"), (0.5, "pawn_eyes_happy")]},
    }, [(0.32, "strike")]),
    "DIESTATEA": animation(0.8, {
        "root": {"position": [(0, 0, 0), (0.25, 18, 46, "OutQuad"), (0.5, 30, 0, "InQuad"), (0.8, 30, 0)],
                 "angle": [(0, 0), (0.5, -200, "OutQuad"), (0.8, -200)],
                 "scale": [(0, 1, 1), (0.5, 1, 1), (0.8, 0, 0, "InBack")]},
        "shadow": {"alpha": [(0, 1), (0.8, 0)]},
        "eyes": {"sprite": [(0, "pawn_eyes_scared")]},
    }),
    "DIESTATEB": animation(0.8, {
        "root": {"scale": [(0, 1, 1), (0.12, 1.35, 0.3, "OutQuad"), (0.5, 1.35, 0.3), (0.8, 0, 0, "InBack")]},
        "shadow": {"alpha": [(0, 1), (0.8, 0)]},
        "eyes": {"sprite": [(0, "pawn_eyes_scared")]},
    }),
    "UPGRADESTATE": CHEER,
}

# The die turns around the origin.
# White pictures, tinted.
DIE_SKINS = {f"die_{name}": {"face": colour} for name, colour in goods.DICE.items()}
DIE_PARTS = [
    {"name": "glow", "sprite": "pawn_spot", "position": [0, -34], "scale": [1.9, 1.9], "alpha": 0},
    {"name": "shadow", "sprite": "shadow_round", "position": [0, -40], "scale": [1.6, 1.2], "alpha": 0.35},
    {"name": "root"},
    {"name": "face", "parent": "root", "sprite": "die_blank"},
]
TUMBLING = [(round(frame * 0.05, 2), f"die_roll_{frame % 8 + 1}") for frame in range(20)]


def landing(value):
    """Comes to rest with that face up."""
    return animation(0.9, {
        "root": {"position": [(0, 0, 0), (0.2, 0, 18, "OutQuad"), (0.42, 0, 0, "InQuad"), (0.54, 0, 7, "OutQuad"),
                              (0.66, 0, 0, "InQuad")],
                 "angle": [(0, 0), (0.55, 360, "OutQuad")],
                 "scale": [(0, 1, 1), (0.42, 1.08, 0.92), (0.5, 0.98, 1.03), (0.66, 1.05, 0.95),
                           (0.8, 1, 1, "OutQuad")]},
        "shadow": {"scale": [(0, 1, 1), (0.2, 0.6, 0.6, "OutQuad"), (0.42, 1, 1, "InQuad")]},
        "face": {"sprite": TUMBLING[:9] + [(0.5, f"die_{value}")]},
    }, [(0.42, "land")])


def used(value):
    """Shrinks and pales once its number is played."""
    return animation(0.15, {
        "root": {"scale": [(0, 1, 1), (0.15, 0.86, 0.86, "OutQuad")]},
        "face": {"sprite": [(0, f"die_{value}")], "alpha": [(0, 1), (0.15, 0.55)]},
        "shadow": {"alpha": [(0, 1), (0.15, 0)]},
    })


DIE_ANIMATIONS = {
    "DiceStart": animation(0.1, {"face": {"sprite": [(0, "die_blank")]}}),
    "DiceFloating": animation(1.2, {
        "root": {"position": [(0, 0, 0), (0.6, 0, 9, "InOutSine"), (1.2, 0, 0, "InOutSine")],
                 "angle": [(0, -4), (0.6, 4, "InOutSine"), (1.2, -4, "InOutSine")]},
        "shadow": {"scale": [(0, 1, 1), (0.6, 0.8, 0.8, "InOutSine"), (1.2, 1, 1, "InOutSine")]},
        "face": {"sprite": [(0, "die_blank")]},
    }),
    # Dice are used no earlier than after this time: it must be longer than a landing.
    "DiceRoll": animation(1, {
        "root": {"position": [(0, 0, 0), (0.2, 0, 16, "OutQuad"), (0.4, 0, 0, "InQuad"), (0.55, 0, 8, "OutQuad"),
                              (0.7, 0, 0, "InQuad"), (0.85, 0, 8, "OutQuad"), (1, 0, 0, "InQuad")],
                 "angle": [(0, 0), (1, 720)]},
        "face": {"sprite": TUMBLING},
    }),
}
for number in range(1, 7):
    DIE_ANIMATIONS |= {f"DiceRollEnd{number}": landing(number), f"DiceEnd{number}": used(number)}

# The button that proposes to raise the bet.
RAISE_PARTS = [{"name": "root"}, {"name": "face", "parent": "root", "sprite": "button_raise"}]
RAISE_ANIMATIONS = {
    "ButtonNormal": animation(0.2, {"face": {"sprite": [(0, "button_raise")]},
                                    "root": {"scale": [(0, 1.08, 1.08), (0.2, 1, 1, "OutQuad")]}}),
    "ButtonNormalWaiting": animation(1.2, {
        "face": {"sprite": [(0, "button_raise")]},
        "root": {"scale": [(0, 1, 1), (0.6, 0.9, 0.9, "InOutSine"), (1.2, 1, 1, "InOutSine")]},
    }),
    "ButtonUsed": animation(0.1, {"face": {"sprite": [(0, "button_raise_off")]}}),
}

# A pet brings its part of the rewards.
BONUS_PARTS = [{"name": "rays", "sprite": "rays"}, {"name": "ring", "sprite": "shockwave"},
               {"name": "burst", "sprite": "burst"}, {"name": "star", "sprite": "star_gold"}]
HIDDEN = {"alpha": [(0, 0)]}
BONUS_ANIMATIONS = {
    "SP_INTRO_BONUS": animation(1.7, {
        "rays": {"scale": [(0, 0, 0), (0.25, 1.5, 1.5, "OutBack")], "angle": [(0, 0), (1.7, 60)],
                 "alpha": [(0, 1), (1.4, 1), (1.7, 0)]},
        "ring": HIDDEN, "burst": HIDDEN, "star": HIDDEN,
    }),
    "SHINE_BONUS_TEXT": animation(0.5, {
        "star": {"scale": [(0, 0, 0), (0.2, 3, 3, "OutBack"), (0.5, 0, 0, "InQuad")], "angle": [(0, -30), (0.5, 60)],
                 "position": [(0, 80, 70)]},
        "rays": HIDDEN, "ring": HIDDEN, "burst": HIDDEN,
    }),
    "EXPLOSION_BONUS": animation(0.4, {
        "burst": {"scale": [(0, 0.3, 0.3), (0.15, 1.2, 1.2, "OutQuad")], "alpha": [(0, 1), (0.15, 1), (0.4, 0)]},
        "ring": {"scale": [(0, 0.2, 0.2), (0.4, 1.6, 1.6, "OutQuad")], "alpha": [(0, 1), (0.4, 0)]},
        "rays": HIDDEN, "star": HIDDEN,
    }),
}


def write(name, height, parts, skins, animations):
    skeleton = {"height": height, "parts": parts, "skins": skins, "animations": animations}
    folder = Path(__file__).resolve().parents[2] / "assets/skeletons"
    (folder / f"{name}.json").write_text(json.dumps(skeleton))


if __name__ == "__main__":
    write("pawn", 75, PAWN_PARTS, PAWN_SKINS, PAWN_ANIMATIONS)
    write("die", 88, DIE_PARTS, {"default": {}} | DIE_SKINS, DIE_ANIMATIONS)
    write("raise_bet", 96, RAISE_PARTS, {"default": {}}, RAISE_ANIMATIONS)
    write("pet_bonus", 200, BONUS_PARTS, {"default": {}}, BONUS_ANIMATIONS)
