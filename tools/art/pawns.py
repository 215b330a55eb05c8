"""Pawns with character, as the parts of a skeleton and as whole figures.

All parts share one drawing board: the pawn stands on (0, 0) and is 75 high, so that a part's pivot says where it sits.
"""

from picture import (GOLD, GOLD_DARK, GOLD_LIGHT, INK, NEUTRAL, SEATS, WHITE, Picture, circle, ellipse, move, path,
                     solid, stroke)
from seats import emblem

BODY = ("M-20.5 -10 C-20.5 -27 -13 -43 0 -43 C13 -43 20.5 -27 20.5 -10 C20.5 -4.5 10.5 -2 0 -2 "
        "C-10.5 -2 -20.5 -4.5 -20.5 -10 Z")
HEAD = (0, -54, 18)
OUTLINE = 4


def body(seat):
    return [path(BODY, seat.main, stroke=seat.dark, stroke_width=OUTLINE, stroke_linejoin="round")]


def head(seat):
    x, y, radius = HEAD
    return [circle(x, y, radius, seat.main, stroke=seat.dark, stroke_width=OUTLINE)]


def highlight():
    return [ellipse(-8, -63.5, 4, 3.2, WHITE, fill_opacity=0.85)]


def both(draw):
    return draw(-6.5) + draw(6.5)


EYES = {
    "open": lambda: both(lambda x: [ellipse(x, -53, 2.9, 4.1, INK), circle(x - 0.8, -54.6, 1.2, WHITE)]),
    "closed": lambda: both(lambda x: [stroke(f"M{x - 3.4} -52.5 Q{x} -50 {x + 3.4} -52.5", 2.6, INK)]),
    "happy": lambda: both(lambda x: [stroke(f"M{x - 3.4} -51.5 Q{x} -57.5 {x + 3.4} -51.5", 2.8, INK)])
    + [solid("M-3.6 -47.5 H3.6 C3.6 -42.5 -3.6 -42.5 -3.6 -47.5 Z", INK, 1.4)],
    "scared": lambda: both(lambda x: [circle(x, -54, 5.2, WHITE), circle(x, -53.6, 2, INK)])
    + [ellipse(0, -44.6, 2.4, 3, INK)],
    "angry": lambda: both(lambda x: [ellipse(x, -52, 2.9, 3.6, INK)])
    + [stroke("M-11 -59.5 L-4 -56.8 M11 -59.5 L4 -56.8", 2.8, INK)],
}


def crown():
    return [solid("M-13 -1 L-15 -14 L-7 -8.5 L0 -18 L7 -8.5 L15 -14 L13 -1 Z", GOLD_DARK, 5),
            solid("M-13 -1 L-15 -14 L-7 -8.5 L0 -18 L7 -8.5 L15 -14 L13 -1 Z", GOLD, 1), circle(0, -5.2, 2, GOLD_LIGHT)]


def part(name, left, top, right, bottom, drawing):
    """Cuts a part out of the drawing board; its pivot is the point on which the pawn stands."""
    width, height = right - left, bottom - top
    return Picture(name, width, height, [move(drawing, -left, -top)], pivot=(-left / width, bottom / height))


def figure(seat, eyes="open"):
    return body(seat) + [emblem(seat, 0, -18, 17)] + head(seat) + highlight() + EYES[eyes]()


def parts():
    pictures = [part("pawn_highlight", -13, -68, -3, -59, highlight()), part("pawn_crown", -18, -21, 18, 3, crown())]
    for name, draw in EYES.items():
        pictures.append(part(f"pawn_eyes_{name}", -14, -62, 14, -40, draw()))
    for seat in (*SEATS, NEUTRAL):
        pictures += [part(f"pawn_body_{seat.name}", -23, -45, 23, 0, body(seat)),
                     part(f"pawn_head_{seat.name}", -21, -75, 21, -33, head(seat))]
    for seat in SEATS:
        pictures += [part(f"pawn_emblem_{seat.name}", -11, -29, 11, -7, [emblem(seat, 0, -18, 17)]),
                     part(f"pawn_{seat.name}", -23, -75, 23, 0, figure(seat))]
    return pictures


def winners():
    """Large and happy, for everything outside the board."""
    return [Picture(f"pawn_large_{seat.name}", 120, 194, [move(figure(seat, "happy"), 60, 194, 2.56)])
            for seat in SEATS]


def rings():
    """Lie on the square under a pawn that can be chosen, or is."""
    ring = [ellipse(32, 18, 28, 14, stroke=GOLD_DARK, stroke_width=8), ellipse(32, 18, 28, 14, stroke=GOLD, stroke_width=5)]
    return [Picture("pawn_ring_selected", 64, 36, ring),
            Picture("pawn_spot", 56, 32, [ellipse(28, 16, 28, 16, WHITE)])]


def stack():
    """Below the number on a pawn that stands for several."""
    return [Picture("pawn_stack", 30, 30, [circle(15, 15, 15, WHITE), circle(15, 15, 12.5, INK)])]


FAMILIES = {"pawns": parts() + winners() + rings() + stack()}
