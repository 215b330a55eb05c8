"""The wheel of fortune. Its twelve fields are tinted by the game; all parts but the pointer lie on one middle."""

import math

from picture import (GOLD, GOLD_DARK, GOLD_LIGHT, LAVENDER, PANEL_DARK, PANEL_LIGHT, WHITE, Picture, arc, circle, mixed, number, path,
                     solid, star, stroke)

FIELDS = 12
RADIUS = 278
RIM = "#8463D6"
STICKS = "M5 21 L62 234 M139 21 L82 234"


def field(gap):
    """A field whose tip is the middle of the lower edge, smaller by the gap on every side."""
    half = math.pi / FIELDS
    width = 2 * RADIUS * math.sin(half)
    reach = RADIUS - gap
    turn = half - math.asin(gap / reach)
    tip = RADIUS - gap / math.sin(half)

    def at(angle):
        return f"{number(width / 2 + reach * math.sin(angle))} {number(RADIUS - reach * math.cos(angle))}"
    return f"M{number(width / 2)} {number(tip)} L{at(-turn)} A{number(reach)} {number(reach)} 0 0 1 {at(turn)} Z"


def slice_of(name, face, edge, *more):
    width = 2 * RADIUS * math.sin(math.pi / FIELDS)
    return Picture(name, math.ceil(width), RADIUS, [solid(field(8), edge, 12), solid(field(8), face, 4), *more],
                   pivot=(0.5, 0))


def rim(name, face, edge):
    return Picture(name, 640, 640, [circle(320, 320, 296, stroke=edge, stroke_width=44),
                                    circle(320, 320, 297, stroke=face, stroke_width=30)])


def wheel():
    middle = math.ceil(2 * RADIUS * math.sin(math.pi / FIELDS)) / 2
    pin = "M46 108 C40 92 8 74 8 46 A38 38 0 0 1 84 46 C84 74 52 92 46 108 Z"
    return [
        slice_of("wheel_slice", WHITE, "#C4BCB4"),
        slice_of("panel-special1", GOLD, GOLD_DARK, star(middle, 26, 13, GOLD_LIGHT, 3)),
        slice_of("panel-special2", GOLD_LIGHT, GOLD_DARK, star(middle, 26, 11, WHITE, 3)),
        slice_of("wheel_shade", PANEL_DARK, PANEL_DARK),
        Picture("wheel_sticks", math.ceil(2 * middle), RADIUS, [stroke(STICKS, 8, PANEL_LIGHT)], pivot=(0.5, 0)),
        Picture("wheel_disc", 560, 560, [circle(280, 280, 280, WHITE)]),
        rim("wheel_rim", RIM, PANEL_DARK),
        rim("boundsB", GOLD, GOLD_DARK),
        Picture("wheel_pin", 26, 26, [circle(13, 13, 13, PANEL_DARK), circle(13, 13, 9, WHITE)]),
        Picture("wheel_shine", 640, 640, [stroke(arc(320, 320, 309, -61, -37), 6, opacity=0.55)]),
        Picture("wheel_hub", 132, 132, [circle(66, 66, 64, PANEL_DARK), circle(66, 66, 56, PANEL_LIGHT),
                                        stroke(arc(66, 66, 46, -65, -30), 6, opacity=0.45)]),
        Picture("wheel_pointer", 92, 116,
                [solid(pin, WHITE), path(pin, stroke=PANEL_DARK, stroke_width=8, stroke_linejoin="round"),
                 star(46, 47, 19, PANEL_LIGHT, 6)], pivot=(0.5, 0.6)),
    ]


FAMILIES = {"wheel": wheel()}
