"""The board of both games: squares of 36, homes of eight squares, four goals that meet in the middle.

Nineteen squares of the longer board are 684 wide. The shorter board has fifteen: the game enlarges its squares.
"""

from picture import (CREAM, CREAM_EDGE, GOLD, GOLD_DARK, LINE, PANEL_LIGHT, SEATS, WHITE, Picture, circle, ellipse,
                     mixed, polygon, rounded, solid, star, stroke)
from seats import emblem

SQUARE = 36
GOAL = 54
HOME = 280
DETAIL = 1.25  # sharp on both boards
HOME_SPOTS = ((-45, -12), (45, -12), (-45, 56), (45, 56))


def square(fill, line):
    return [rounded(1.75, 1.75, 32.5, 32.5, 7, fill, stroke=line, stroke_width=2)]


def squares():
    """Marks are pictures of their own: a square may be turned on its side, its mark stands upright."""
    whole = (1.75, 1.75, 32.5, 32.5, 7)
    corners = "M3 12 V9 Q3 3 9 3 H12 M24 3 H27 Q33 3 33 9 V12 M33 24 V27 Q33 33 27 33 H24 M12 33 H9 Q3 33 3 27 V24"
    pictures = {
        "square": square(WHITE, LINE),
        "square_fill": [rounded(*whole, WHITE)],
        "square_line": [rounded(*whole, stroke=WHITE, stroke_width=2)],
        "square_star": [star(18, 18.8, 11.5, WHITE, 2.5)],
        "square_arrow": [stroke("M18 26 V11 M11.5 17 L18 10.5 L24.5 17", 4)],
        "square_target": [rounded(2, 2, 32, 32, 8, GOLD, fill_opacity=0.4),
                          rounded(2.5, 2.5, 31, 31, 7.5, stroke=GOLD_DARK, stroke_width=5),
                          rounded(2.5, 2.5, 31, 31, 7.5, stroke=GOLD, stroke_width=3)],
        "square_bridge": [rounded(2, 2, 32, 32, 8, PANEL_LIGHT, fill_opacity=0.3), stroke(corners, 4, PANEL_LIGHT)],
    }
    for seat in SEATS:
        pictures[f"square_{seat.name}"] = square(seat.main, seat.dark)
        pictures[f"square_{seat.name}_pale"] = square(seat.pale, mixed(seat.pale, seat.main, 0.5))
    return [Picture(name, SQUARE, SQUARE, body, detail=DETAIL) for name, body in pictures.items()]


def home(seat):
    """A field with a round yard, the seat's emblem and a spot for each of its four pawns."""
    middle = HOME / 2
    parts = [rounded(0, 0, HOME, HOME, 40, seat.main), circle(middle, middle, 108, mixed(seat.main, seat.dark, 0.45)),
             circle(middle, middle, 103, seat.pale)]
    for x, y in HOME_SPOTS:
        parts.append(ellipse(middle + x, middle + y, 27, 15, mixed(seat.pale, seat.main, 0.3)))
    return parts + [emblem(seat, middle, middle + 22, 36, mixed(seat.pale, seat.main, 0.6))]


def goal(seat):
    """A quarter of the middle; its tip points up to the centre of the board."""
    shape = polygon(((5, GOAL - 3), (2 * GOAL - 5, GOAL - 3), (GOAL, 4)))
    return [solid(shape, seat.main, 3)]


def centre():
    return [circle(24, 24, 24, CREAM), star(24, 25, 17, GOLD_DARK, 5), star(24, 25, 16, GOLD, 2.5)]


DIGITS = (
    "M6.5 2 C2 2 2 14 6.5 14 C11 14 11 2 6.5 2 Z",
    "M3.5 4.5 L7 2 V14",
    "M2.6 5 C3.2 1 10.4 1 10.2 5.4 C10 8.6 5 10.5 2.6 14 H10.6",
    "M2.8 2 H10 L6 7 C11.5 7 11.6 14 6.4 14 C4.4 14 3 13.2 2.4 11.8",
    "M8.4 14 V2 L2.2 10.4 H11",
    "M9.8 2 H4 L3.4 7.2 C6 5.6 10.6 6.4 10.6 10 C10.6 14.4 4.6 15 2.6 12.2",
    "M9 2 C5.4 3.4 2.4 7 2.6 10.4 C3 15.4 10.6 15 10.6 10.2 C10.6 6 4.4 5.8 2.7 9.6",
    "M2.4 2 H10.6 L5.4 14",
    "M6.5 7.4 C1.8 6.6 3 2 6.5 2 C10 2 11.2 6.6 6.5 7.4 C1 8.2 1.8 14 6.5 14 C11.2 14 12 8.2 6.5 7.4 Z",
    "M4 14 C7.6 12.6 10.6 9 10.4 5.6 C10 0.6 2.4 1 2.4 5.8 C2.4 10 8.6 10.2 10.3 6.4",
)


def digits():
    """Numbers of the squares; white, to be tinted."""
    return [Picture(f"digit_{value}", 13, 16, [stroke(data, 2.4)], detail=DETAIL)
            for value, data in enumerate(DIGITS)]


def pieces():
    frame = [rounded(0, 8, 96, 88, 40, CREAM_EDGE), rounded(0, 0, 96, 88, 40, CREAM)]
    return ([Picture("board_frame", 96, 96, frame, (44, 48, 44, 44)),
             Picture("goal_centre", 48, 48, centre(), detail=DETAIL)]
            + [Picture(f"home_{seat.name}", HOME, HOME, home(seat)) for seat in SEATS]
            + [Picture(f"goal_{seat.name}", 2 * GOAL, GOAL, goal(seat), detail=DETAIL) for seat in SEATS])


FAMILIES = {"board": squares() + pieces() + digits()}
