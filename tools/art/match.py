"""What the match shows beside board and pawns: movement indicators, player boxes' parts, signs and messages."""

from picture import (DANGER, GOLD, GOLD_DARK, GOLD_LIGHT, INK, LAVENDER, OFF, OFF_DARK, PANEL_DARK, PANEL_LIGHT, WHITE,
                     Picture, circle, move, rounded, shine, solid, stroke)
from icons import turning

BOLT = "M6 -20 L-11 4 H-1 L-6 20 L11 -5 H1 Z"


def indicators():
    """The gold bubble carries the number; its tail, turned around the target, points at the square below."""
    bubble = [circle(32, 32, 31, WHITE), circle(32, 32, 25.5, GOLD), shine(32, 32, 19.5, 4, 0.6)]
    tail = [solid("M9 3 H31 L20 19 Z", WHITE, 6)]
    death = [circle(17, 17, 17, WHITE), circle(17, 17, 13.5, DANGER), move([solid(BOLT, WHITE, 2)], 17, 17, 0.46)]
    return [Picture("indicator", 64, 64, bubble), Picture("indicator_tail", 40, 24, tail, pivot=(0.5, 1)),
            Picture("indicator_kill", 34, 34, death)]


def timer():
    """Around a portrait of 84: a dark track, seen on every seat's colour, and in it the ring that is left, to be tinted."""
    return [Picture("timer_ring", 104, 104, [circle(52, 52, 47, stroke=WHITE, stroke_width=7)]),
            Picture("timer_track", 112, 112, [circle(56, 56, 47, stroke=INK, stroke_opacity=0.75, stroke_width=11)]),
            Picture("portrait", 84, 84, [circle(42, 42, 42, WHITE)])]


def letters(colour):
    """Breath of a sleeper."""
    return [stroke("M13 34 H27 L13 50 H27", 5.5, colour), stroke("M32 21 H42 L32 32 H42", 4.6, colour),
            stroke("M46 10 H53 L46 18 H53", 3.8, colour)]


def round_button(face, edge, sign):
    return [circle(44, 52, 42, edge), circle(44, 44, 42, face), shine(44, 44, 34, 5, 0.6)] + sign


def signs():
    die = [rounded(32, 32, 24, 24, 7, WHITE)] + [circle(at, at, 2.8, INK) for at in (38.5, 44, 49.5)]
    arrows = [part.replace(WHITE, INK) for part in turning(21)]
    reroll = [move(arrows, 16, 16)] + die
    pointer = "M-9 -30 H9 V-4 H22 L0 22 L-22 -4 H-9 Z"
    arches = [stroke("M11 22 H45", 6), stroke("M13 23 V38 M28 23 V38 M43 23 V38", 5),
              stroke("M13 32 C15 24 26 24 28 32 C30 24 41 24 43 32", 4)]
    one, two = "M13 22 L20 15 L27 22", "M13 19 L20 12 L27 19 M13 28 L20 21 L27 28"
    return [
        Picture("sign_sleep", 64, 64, [circle(32, 32, 32, WHITE), circle(32, 32, 28, PANEL_LIGHT),
                                       move(letters(WHITE), 4.5, 4.5, 0.86)]),
        Picture("button_sleep", 88, 96, round_button(GOLD, GOLD_DARK, [move(letters(INK), 13, 14)])),
        Picture("button_reroll", 88, 96, round_button(GOLD, GOLD_DARK, reroll)),
        Picture("button_reroll_off", 88, 96, round_button(OFF, OFF_DARK, reroll)),
        Picture("sign_bridge", 56, 56, [circle(28, 28, 28, WHITE), circle(28, 28, 24, PANEL_LIGHT), *arches]),
        Picture("pointer", 56, 64, [move([solid(pointer, GOLD_DARK, 11), solid(pointer, GOLD, 4),
                                          stroke("M-4 -26 V-8", 4, GOLD_LIGHT)], 28, 35)], pivot=(0.5, 0)),
        Picture("team_a", 40, 40, [circle(20, 20, 20, WHITE), circle(20, 20, 16.5, INK), stroke(one, 5)]),
        Picture("team_b", 40, 40, [circle(20, 20, 20, WHITE), circle(20, 20, 16.5, LAVENDER), stroke(two, 5, INK)]),
    ]


def messages():
    plate = [rounded(0, 0, 72, 68, 32, WHITE), rounded(4, 4, 64, 60, 28, PANEL_DARK)]
    return [Picture("message_plate", 72, 68, plate, (34, 33, 34, 33)), ribbon("ribbon", GOLD, GOLD_DARK, GOLD_LIGHT),
            ribbon("ribbon_violet", "#8E6BE0", PANEL_LIGHT, LAVENDER)]


def ribbon(name, face, ends, light):
    ways = "M4 18 H40 V66 H4 L16 42 Z M200 18 H236 L224 42 L236 66 H200 Z"
    drawing = [solid(ways, ends, 6), rounded(24, 4, 192, 62, 16, face), stroke("M38 12 H54", 4, light)]
    return Picture(name, 240, 72, drawing, (60, 35, 60, 35))


FAMILIES = {"match": indicators() + timer() + signs() + messages()}
