"""The game's own sign: a little board with its four homes, a pawn and a die. Without words: the game writes those."""

from dice import face
from pawns import figure
from picture import (CREAM, CREAM_EDGE, GOLD, GOLD_DARK, PANEL_LIGHT, SEATS, SHADOW, Picture, circle, ellipse, move,
                     rounded, star)
from seats import emblem


def board():
    """200 by 200 around (0, 0), with a lower edge like everything that stands on the table."""
    red, blue, yellow, green = SEATS
    parts = [rounded(-104, -94, 208, 208, 48, CREAM_EDGE), rounded(-104, -104, 208, 208, 48, CREAM)]
    for seat, x, y in ((green, -1, -1), (yellow, 1, -1), (red, -1, 1), (blue, 1, 1)):
        parts += [rounded(48 * x - 42, 48 * y - 42, 84, 84, 26, seat.main), emblem(seat, 51 * x, 51 * y, 44)]
    return parts + [circle(0, 0, 35, CREAM), star(0, 1.5, 25, GOLD_DARK, 7), star(0, 1.5, 24, GOLD, 3)]


def shadow(x, y, width):
    return ellipse(x, y, width / 2, width / 14, SHADOW, fill_opacity=0.28)


def scene():
    red = SEATS[0]
    return [shadow(168, 270, 220), move(board(), 170, 134, 1, -6),
            shadow(64, 283, 92), move(figure(red, "happy"), 64, 284, 1.75, -4),
            shadow(264, 278, 96), move(face(5), 226, 186, 0.98, 9)]


def app_icon():
    return [rounded(0, 0, 256, 256, 56, PANEL_LIGHT), move(board(), 128, 124, 0.95)]


FAMILIES = {"logo": [Picture("logo", 300, 272, [move(scene(), -16, -22)]), Picture("app_icon", 256, 256, app_icon())]}
