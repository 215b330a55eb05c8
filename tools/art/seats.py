"""What tells one seat from another without its colour: an emblem for each."""

from picture import SEATS, WHITE, Picture, circle, move, solid

HEART = ("M0 11.5 C-4.5 8 -13 1.5 -13 -4.6 C-13 -9 -9.8 -12 -6.3 -12 C-3.6 -12 -1.3 -10.6 0 -8.2 "
         "C1.3 -10.6 3.6 -12 6.3 -12 C9.8 -12 13 -9 13 -4.6 C13 1.5 4.5 8 0 11.5 Z")

# Around (0, 0), 26 high: a heart, a gem, a moon and a clover leaf. Silhouettes that stay apart at 10 pixels.
EMBLEMS = {
    "red": lambda colour: [solid(HEART, colour)],
    "blue": lambda colour: [solid("M0 -11.5 L9 0 L0 11.5 L-9 0 Z", colour, 3)],
    "yellow": lambda colour: [solid("M3.5 -11.5 A12 12 0 1 0 11.8 3.6 A10 10 0 0 1 3.5 -11.5 Z", colour, 1.6)],
    "green": lambda colour: [circle(0, -6.2, 6, colour), circle(-6.6, 3, 6, colour), circle(6.6, 3, 6, colour),
                             circle(0, 0.5, 3.5, colour),
                             solid("M0 -1 C0.6 5 1.6 8.6 4 12 H-4 C-1.6 8.6 -0.6 5 0 -1 Z", colour, 1.4)],
}


def emblem(seat, x, y, size, colour=WHITE):
    return move(EMBLEMS[seat.name](colour), x, y, size / 26)


def emblems():
    pictures = []
    for seat in SEATS:
        pictures.append(Picture(f"emblem_{seat.name}", 32, 32, [emblem(seat, 16, 16, 27)]))
        badge = [circle(20, 20, 17.5, seat.main, stroke=WHITE, stroke_width=5),
                 circle(20, 20, 15.5, stroke=seat.dark, stroke_width=2), emblem(seat, 20, 20, 17)]
        pictures.append(Picture(f"emblem_badge_{seat.name}", 40, 40, badge))
    return pictures


FAMILIES = {"seats": emblems()}
