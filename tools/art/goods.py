"""What players collect: hats for pawns, which are parts of the skeleton, and the pictures of everything that the
inventory shows. Those pictures come from the content server, so they lie with the sandbox's content.
"""

from dice import PIPS
from pawns import EYES, body, head, highlight, part
from picture import (GOLD, GOLD_DARK, INK, WHITE, Picture, Seat, circle, ellipse, mixed, move, path, rounded, solid,
                     star, stroke)

SIZE = 176
VIOLET = Seat("violet", "#9B78E0", "#4B3587", "#E4D9F7")  # nobody's seat


def shape(data, fill, line, width=3.5):
    return path(data, fill, stroke=line, stroke_width=width, stroke_linejoin="round")


def sailor():
    return [shape("M-15 -66 C-19 -84 19 -84 15 -66 Z", WHITE, "#2451B8"),
            rounded(-19, -69, 38, 9, 4.5, "#3E7BFA", stroke="#2451B8", stroke_width=3), circle(0, -81, 4.5, "#E5484D")]


def wizard():
    return [shape("M-15 -66 C-9 -78 -6 -92 5 -103 C6 -92 12 -78 15 -66 Z", "#6A4BB5", "#33235C"),
            ellipse(0, -66, 23, 5.5, "#6A4BB5", stroke="#33235C", stroke_width=3.5), star(1, -79, 7, GOLD, 2)]


def garland():
    flowers = ((-17, -61, "#FBD5D3"), (-10, -69.5, GOLD), (0, -73, WHITE), (10, -69.5, "#F58BA0"), (17, -61, "#D3E0FE"))
    parts = [stroke("M-18 -60 C-12 -76 12 -76 18 -60", 5, "#1B8551")]
    for x, y, colour in flowers:
        petals = ((0, -3.6), (3.4, -1.1), (2.1, 3), (-2.1, 3), (-3.4, -1.1))
        parts += [circle(x + dx, y + dy, 3, colour) for dx, dy in petals] + [circle(x, y, 2, GOLD_DARK)]
    return parts


def viking():
    horn = "M14 -68 C24 -68 29 -76 27 -87 C34 -78 33 -62 16 -60 Z"
    return [shape(horn, "#FFF8EC", "#8A5A2B", 3), f'<g transform="scale(-1 1)">{shape(horn, "#FFF8EC", "#8A5A2B", 3)}</g>',
            shape("M-18 -61 C-18 -82 18 -82 18 -61 Z", "#C3C8D9", "#5C6480"),
            rounded(-20, -65, 40, 8, 4, "#8D95B0", stroke="#5C6480", stroke_width=3), circle(0, -73, 2.5, "#5C6480")]


def astronaut():
    return [circle(0, -54, 25, "#D3E0FE", fill_opacity=0.3, stroke=WHITE, stroke_width=4.5),
            stroke("M-16 -66 C-13 -71 -9 -73 -5 -74", 3.5, WHITE), stroke("M0 -80 V-90", 3.5, "#5C6480"),
            circle(0, -92, 4.5, "#E5484D")]


HATS = {"sailor": sailor, "wizard": wizard, "garland": garland, "viking": viking, "astronaut": astronaut}


def pawn(hat):
    figure = body(VIOLET) + [star(0, -18, 8, WHITE, 2)] + head(VIOLET) + highlight() + EYES["happy"]()
    return [ellipse(SIZE / 2, 158, 48, 10, INK, fill_opacity=0.14), move(figure + (HATS[hat]() if hat else []), 88, 158, 1.42)]


def die(colour):
    """The face with five eyes, a little turned."""
    eyes = [circle(22 * x, 22 * y, 8, INK) for x, y in PIPS[5]]
    cube = [rounded(-44, -38, 88, 82, 22, mixed(colour, "#8A7FA8", 0.35)), rounded(-44, -44, 88, 82, 22, colour)]
    return [ellipse(SIZE / 2, 150, 54, 10, INK, fill_opacity=0.14), move(cube + [move(eyes, 0, -3)], 88, 88, 1.25, -8)]


def face(back, fur, dark, ears, before):
    """A round head before a round ground."""
    eyes = [ellipse(x, 86, 7, 9, INK) for x in (66, 110)] + [circle(x - 2, 83, 2.6, WHITE) for x in (66, 110)]
    return [circle(88, 88, 76, back)] + ears + [circle(88, 94, 48, fur, stroke=dark, stroke_width=6)] + before + eyes


def both_sides(data, fill, line):
    shapes = shape(data, fill, line, 6)
    return [shapes, f'<g transform="translate(176 0) scale(-1 1)">{shapes}</g>']


AVATARS = {
    "face": lambda: face("#E4D9F7", "#F2C9A0", "#B07F4F", [circle(88, 82, 56, "#7A4B2B")],
                         [solid("M44 84 C46 52 130 52 132 84 C112 82 98 74 92 64 C84 76 66 84 44 84 Z", "#7A4B2B", 4),
                          stroke("M72 112 C78 122 98 122 104 112", 5, INK)]),
    "cat": lambda: face("#FBD5D3", "#F7B32B", "#A86A0A", both_sides("M46 78 L44 34 L78 54 Z", "#F7B32B", "#A86A0A"),
                        [solid("M82 100 H94 L88 107 Z", "#B4232B", 4), stroke("M88 108 C86 116 76 116 74 111 M88 108 "
                         "C90 116 100 116 102 111 M50 102 L34 98 M50 110 L36 113 M126 102 L142 98 M126 110 L140 113", 4, INK)]),
    "frog": lambda: face("#FDEBC4", "#2FB574", "#1B8551", [circle(x, 54, 20, "#2FB574", stroke="#1B8551", stroke_width=6)
                                                         for x in (60, 116)],
                         [stroke("M62 112 C74 126 102 126 114 112", 5, INK), circle(54, 106, 6, "#F58BA0"),
                          circle(122, 106, 6, "#F58BA0")]),
    "owl": lambda: face("#D3E0FE", "#A9744F", "#6B4328", both_sides("M50 72 L44 36 L80 50 Z", "#A9744F", "#6B4328"),
                        [circle(66, 86, 20, "#FFF8EC"), circle(110, 86, 20, "#FFF8EC"),
                         solid("M80 98 H96 L88 114 Z", GOLD, 4)]),
    "panda": lambda: face("#CDEFDC", WHITE, INK, [circle(x, 56, 19, INK) for x in (50, 126)],
                          [ellipse(66, 88, 15, 18, "#4A3F63"), ellipse(110, 88, 15, 18, "#4A3F63"),
                           solid("M82 106 H94 L88 112 Z", INK, 4), stroke("M78 120 C82 126 94 126 98 120", 4, INK)]),
}

DICE = {"ivory": WHITE, "mint": "#BDF0D4", "sky": "#BCD4FF", "coral": "#FFC3B0", "lavender": "#DCCBFF"}

FAMILIES = {"goods": [part(f"pawn_hat_{name}", -36, -108, 36, -28, draw()) for name, draw in HATS.items()]}

CONTENT = ([Picture(f"pawn_{name or 'ludin'}", SIZE, SIZE, pawn(name)) for name in (None, *HATS)]
           + [Picture(f"die_{name}", SIZE, SIZE, die(colour)) for name, colour in DICE.items()]
           + [Picture(f"avatar_{name}", SIZE, SIZE, draw()) for name, draw in AVATARS.items()])
