"""Particles and the parts of staged moments: a kill, a goal, the end of a match."""

import math

from picture import (CREAM, GOLD, GOLD_DARK, GOLD_LIGHT, LAVENDER, SEATS, WHITE, Picture, circle, move, number, path, polygon,
                     rounded, solid, star, star_points, stroke)
from match import BOLT
from pawns import crown


def kill():
    burst = polygon(star_points(80, 80, 76, 0.66, 12))
    inner = polygon(star_points(80, 80, 56, 0.66, 12))
    bolt = [solid(BOLT, GOLD_DARK, 5), solid(BOLT, GOLD, 1.6), stroke("M2 -12 L-5 -1", 2, GOLD_LIGHT)]
    return [Picture("burst", 160, 160, [solid(burst, GOLD, 6), solid(inner, CREAM, 6)]),
            Picture("lightning", 80, 128, [move(bolt, 40, 64, 2.8)], pivot=(0.3, 0.05)),
            Picture("shockwave", 128, 128, [circle(64, 64, 58, stroke=WHITE, stroke_width=9)])]


def particles():
    puff = [circle(x, y, radius, WHITE) for x, y, radius in ((20, 38, 16), (38, 24, 20), (52, 42, 15), (34, 46, 15))]
    spark = "M16 1 C17 11 21 15 31 16 C21 17 17 21 16 31 C15 21 11 17 1 16 C11 15 15 11 16 1 Z"
    spiral = "M16 16 C19 13 22 18 17 21 C10 24 7 14 13 9 C21 3 30 12 26 21 C24 26 19 28 15 28"
    return [
        Picture("smoke", 70, 64, puff), Picture("smoke_small", 32, 32, [circle(16, 16, 16, WHITE)]),
        Picture("spark", 32, 32, [solid(spark)]),
        Picture("star_gold", 40, 40, [star(20, 21, 18, GOLD_DARK, 6), star(20, 21, 16.5, GOLD, 3)]),
        Picture("star_white", 40, 40, [star(20, 21, 18, WHITE, 4)]),
        Picture("confetti_strip", 12, 24, [rounded(0, 0, 12, 24, 3, WHITE)]),
        Picture("confetti_dot", 14, 14, [circle(7, 7, 7, WHITE)]),
        Picture("confetti_curl", 20, 36, [stroke("M10 4 C20 9 0 14 10 19 C20 24 0 28 10 32", 5)]),
        Picture("dizzy", 32, 32, [stroke(spiral, 3.6)]),
    ]


def laurel(leaves=GOLD, edge=GOLD_DARK):
    """One branch; the game mirrors it for the other side."""
    leaf = "M0 0 C-13 -8 -13 -26 0 -38 C13 -26 13 -8 0 0 Z"
    parts = [stroke("M94 177 C48 164 24 124 30 74 C32 54 40 38 50 30", 6, edge)]
    for x, y, turn in ((70, 164, -62), (48, 146, -44), (31, 121, -26), (22, 92, -8), (25, 62, 12), (36, 36, 30)):
        for side in (-34, 40):
            parts.append(move([solid(leaf, edge, 5), solid(leaf, leaves)], x + 8, y + 4, 0.86, turn + side))
    return parts


def rays():
    """Light behind a winner; turns slowly."""
    beams = []
    for beam in range(12):
        turn = 2 * math.pi * beam / 12
        edge = [f"{number(160 + 160 * math.cos(turn + side))} {number(160 + 160 * math.sin(turn + side))}"
                for side in (-0.12, 0.12)]
        beams.append(path(f"M160 160 L{edge[0]} A160 160 0 0 1 {edge[1]} Z", LAVENDER, fill_opacity=0.16))
    return beams


def winner():
    green = next(seat for seat in SEATS if seat.name == "green")
    return [Picture("laurel", 96, 182, [move(laurel(), -4, -3)]),
            Picture("laurel_green", 96, 182, [move(laurel(green.main, green.dark), -4, -3)]), Picture("rays", 320, 320, rays()),
            Picture("crown", 144, 90, [move(crown(), 72, 83, 3.9)])]


FAMILIES = {"effects": kill() + particles() + winner()}
