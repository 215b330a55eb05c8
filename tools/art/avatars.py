"""Eight faces for players without a picture: busts in white and grey that the game tints with a seat's dark colour."""

from picture import WHITE, Picture, circle, rounded, solid, stroke

HAIR = "#BDBDBD"
SHOULDERS = "M16 70 C16 53 28 48 42 48 C56 48 68 53 68 70 Z"


def bust(behind, before):
    """Hair behind the head, head and shoulders, then what lies before them. 84 by 84, the head around (42, 31)."""
    return behind + [solid(SHOULDERS, WHITE, 3), circle(42, 31, 15, WHITE)] + before


AVATARS = (
    bust([], [solid("M27 29 C27 10 57 10 57 29 C50 29 46 26 44 22 C41 27 34 29 27 29 Z", HAIR, 2)]),
    bust([solid("M25 52 V30 C25 10 59 10 59 30 V52 Z", HAIR, 4)],
         [solid("M28 28 C29 17 38 15 42 15 C46 15 55 17 56 28 C49 27 45 24 42 20 C39 24 35 27 28 28 Z", HAIR, 2)]),
    bust([], [solid("M26 26 C26 10 58 10 58 26 Z", HAIR, 3), stroke("M27 27 H66", 6, HAIR)]),
    bust([circle(42, 11, 8, HAIR)], [solid("M27 28 C27 13 57 13 57 28 C52 22 32 22 27 28 Z", HAIR, 2)]),
    bust([], [circle(x, y, 7, HAIR) for x, y in ((28, 25), (32, 17), (42, 13), (52, 17), (56, 25))]),
    bust([], [solid("M30 39 C33 50 51 50 54 39 C49 41.5 35 41.5 30 39 Z", HAIR, 2),
              solid("M28.5 23 C31 12 53 12 55.5 23 C50 17.5 34 17.5 28.5 23 Z", HAIR, 2)]),
    bust([circle(22, 37, 7.5, HAIR), circle(62, 37, 7.5, HAIR)],
         [solid("M27 30 C27 10 57 10 57 30 C52 29 44 25 42 17 C40 25 32 29 27 30 Z", HAIR, 2)]),
    bust([], [stroke("M25 32 C25 8 59 8 59 32", 5, HAIR), rounded(20, 27, 9, 15, 4.5, HAIR),
              rounded(55, 27, 9, 15, 4.5, HAIR)]),
)

FAMILIES = {"avatars": [Picture(f"avatar_{number + 1}", 84, 84, body) for number, body in enumerate(AVATARS)]}
