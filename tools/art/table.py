"""What the older tables show: medals, the robot that plays for who is away, the table top and the raised bet."""

from picture import (CREAM, CREAM_EDGE, GOLD, GOLD_DARK, GOLD_LIGHT, INK, LAVENDER, LINE, OFF, OFF_DARK, PANEL,
                     PANEL_DARK, PANEL_LIGHT, SEATS, WHITE, Picture, arc, circle, ellipse, move, path, rounded, shine, solid,
                     stroke)

NUMBERS = ("M-5 -7 L1 -11 V11", "M-6 -5 C-6 -13 7 -13 6 -4 C5 2 -6 7 -6 11 H7",
           "M-6 -9 C-2 -13 7 -12 6 -5 C6 -1 2 0 -1 0 C3 0 7 1 7 6 C7 13 -3 13 -7 9")
METALS = ((GOLD, GOLD_DARK), ("#DDD7EC", "#9A90B8"), ("#E6A46E", "#A5632F"))


def medal(place):
    face, edge = METALS[place]
    ribbon = [solid("M14 4 H26 L32 24 H20 Z", "#E5484D", 3), solid("M50 4 H38 L32 24 H44 Z", "#B4232B", 3)]
    return ribbon + [circle(32, 42, 22, edge), circle(32, 40, 21, face), circle(32, 40, 15.5, stroke=edge,
                     stroke_width=2, opacity=0.5), shine(32, 40, 17, 3, 0.7),
                     move([stroke(NUMBERS[place], 5, INK)], 32, 40.5, 0.82)]


def robot():
    """Friendly and a little sleepy: it sits at the table in the player's place."""
    body = [ellipse(150, 318, 92, 12, PANEL_DARK, opacity=0.35),
            stroke("M150 52 V24", 8, OFF_DARK), circle(150, 18, 13, GOLD_DARK), circle(150, 16, 11, GOLD),
            stroke("M66 236 C40 236 36 258 44 276 M234 236 C260 236 264 258 256 276", 20, PANEL_LIGHT),
            circle(46, 284, 16, GOLD), circle(254, 284, 16, GOLD),
            rounded(72, 196, 156, 116, 40, PANEL_DARK), rounded(72, 190, 156, 114, 40, PANEL_LIGHT),
            rounded(112, 222, 76, 46, 16, PANEL_DARK)]
    lamps = [circle(130 + 20 * i, 245, 7, seat.main) for i, seat in enumerate(SEATS[:3])]
    head = [rounded(28, 104, 26, 56, 12, GOLD_DARK), rounded(246, 104, 26, 56, 12, GOLD_DARK),
            rounded(42, 52, 216, 158, 58, "#B9ABD9"), rounded(42, 46, 216, 156, 58, WHITE),
            rounded(66, 74, 168, 100, 38, PANEL), shine(106, 106, 48, 7, 0.9)]
    face = [stroke(arc(112, 132, 17, -62, 62), 9, GOLD), stroke(arc(188, 132, 17, -62, 62), 9, GOLD),
            stroke("M136 148 C142 156 158 156 164 148", 6, GOLD_LIGHT)]
    return body + lamps + head + face


def table_top():
    """Where nothing but the course of the match is to be seen."""
    seats = [circle(230 + x * 150, 226 + y * 150, 13, LINE) for x, y in ((0, 1), (-1, 0), (0, -1), (1, 0))]
    return [circle(230, 236, 222, CREAM_EDGE), circle(230, 226, 222, CREAM),
            circle(230, 226, 186, stroke=LINE, stroke_width=6)] + seats


def raised_bet(face, edge, sign):
    """Twice."""
    return [circle(44, 52, 42, edge), circle(44, 44, 42, face), shine(44, 44, 34, 5, 0.6),
            stroke("M20 38 L34 52 M34 38 L20 52", 7, sign), move([stroke(NUMBERS[1], 5, sign)], 56, 44, 1.5)]


def portraits():
    """A white ring over the edge of a face, and the same with the panel around it, for faces that aren't cut out."""
    panel = path("M0 0 H96 V96 H0 Z M48 5 A43 43 0 1 0 48 91 A43 43 0 1 0 48 5 Z", PANEL, fill_rule="evenodd")
    return [Picture("portrait_ring", 84, 84, [circle(42, 42, 39, stroke=WHITE, stroke_width=6)]),
            Picture("portrait_frame", 96, 96, [panel, circle(48, 48, 43, stroke=WHITE, stroke_width=5)])]


def band():
    """Says how the match ended; white, for the colour of that."""
    return [rounded(0, 0, 96, 104, 30, "#B4B4BE"), rounded(0, 0, 96, 95, 30, "#F0F0F4")]


def down():
    return [stroke("M28 10 V44 M14 31 L28 45 L42 31", 7)]


FAMILIES = {"table": [Picture(f"rank0{place + 1}", 64, 66, medal(place)) for place in range(3)] + [
    Picture("outcome_band", 96, 104, band(), (40, 48, 40, 48)), Picture("robot", 300, 332, robot()), Picture("table_top", 460, 460, table_top()), Picture("downArrow", 56, 56, down()),
    Picture("button_raise", 88, 96, raised_bet(GOLD, GOLD_DARK, INK)),
    Picture("button_raise_off", 88, 96, raised_bet(OFF, OFF_DARK, LAVENDER))] + portraits()}
