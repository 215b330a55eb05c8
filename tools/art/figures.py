"""Pawns with arms, large, for what happens around the board: whoever has won, and whoever will win next time."""

from pawns import OUTLINE, body
from picture import INK, SEATS, WHITE, Picture, circle, ellipse, move, rounded, solid, stroke
from seats import emblem

ARM, ARM_INSIDE = 15, 7.5
RED_CHEEKS, CHEEKS = "#E5484D", WHITE
PLASTER, PLASTER_EDGE = "#FDEBC4", "#C99B63"
HEAD_HEIGHT = 54


def arm(seat, way):
    return [stroke(way, ARM, seat.dark), stroke(way, ARM_INSIDE, seat.main)]


def cheeks(seat):
    colour = RED_CHEEKS if seat.name == "yellow" else CHEEKS
    return [ellipse(x, 5, 2.9, 2, colour, fill_opacity=0.45) for x in (-11.5, 11.5)]


def joy():
    return [stroke("M-11 1.5 Q-7 -6 -3 1.5 M3 1.5 Q7 -6 11 1.5", 2.8, INK),
            solid("M-5.6 5 H5.6 C5.6 14 -5.6 14 -5.6 5 Z", INK, 1.6),
            solid("M-3 10 Q0 7.8 3 10 Q0 12.4 -3 10 Z", "#F0646E", 1)]


def brave():
    eyes = [part for x in (-5.9, 7.1) for part in (ellipse(x, -0.5, 2.7, 3.6, INK), circle(x - 0.9, -1.9, 1.1, WHITE))]
    return eyes + [stroke("M-4.5 7.6 Q1 11.6 6 6.6", 2.7, INK)]


def plaster():
    strip = rounded(-8, -3.1, 16, 6.2, 3.1, PLASTER, stroke=PLASTER_EDGE, stroke_width=1.8)
    return move([strip, stroke("M-1.4 -0.1 H1.4", 2.6, PLASTER_EDGE)], 7.5, -10.5, turn=32)


def figure(name, seat, arms, face, tilt=0):
    """It stands at the lower edge; the head turns about its middle."""
    head = [circle(0, 0, 18, seat.main, stroke=seat.dark, stroke_width=OUTLINE),
            ellipse(-8, -9.5, 4, 3.2, WHITE, fill_opacity=0.85)] + face + cheeks(seat)
    drawing = arms + body(seat) + [emblem(seat, 0, -18, 14.5), move(head, 0, -HEAD_HEIGHT, turn=tilt)]
    return Picture(f"{name}_{seat.name}", 240, 240, [move(drawing, 120, 234, 3)])


def winner(seat):
    shoulders = solid("M-20 -45 L0 -28 L20 -45 Z", seat.dark, OUTLINE)
    arms = [shoulders] + arm(seat, "M-13 -28 Q-26 -34 -32 -53") + arm(seat, "M13 -28 Q26 -34 32 -53")
    return figure("pawn_joy", seat, arms, joy())


def loser(seat):
    return figure("pawn_brave", seat, arm(seat, "M13 -27 Q24 -31 29 -44"), brave() + [plaster()], tilt=-7)


FAMILIES = {"figures": [draw(seat) for draw in (winner, loser) for seat in SEATS]}
