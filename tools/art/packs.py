"""What the shop sells: piles of coins and of gems, each larger than the one before. And lives and experience."""

from icons import coin, gem
from picture import GOLD, GOLD_DARK, SEATS, Picture, move, solid, star, stroke
from seats import HEART

ROWS = ((2,), (3,), (3, 2), (4, 3), (5, 4, 2), (6, 5, 3, 1))
WIDTH, HEIGHT, SIZE = 180, 130, 56


def pile(thing, rows):
    """The lowest row lies in the front."""
    longest = max(rows)
    scale = min(1.25, WIDTH / (SIZE * (0.62 * (longest - 1) + 1)))
    step, rise = SIZE * scale * 0.62, SIZE * scale * 0.46
    height = SIZE * scale + rise * (len(rows) - 1)
    floor = (HEIGHT + height) / 2 - SIZE * scale
    parts = []
    for level in reversed(range(len(rows))):
        count = rows[level]
        start = (WIDTH - step * (count - 1) - SIZE * scale) / 2
        parts += [move(thing(), round(start + step * i, 1), round(floor - rise * level, 1), round(scale, 2))
                  for i in range(count)]
    return parts


def single_things():
    """What a purchase brings besides money, as large as it is shown."""
    red = SEATS[0]
    heart = [solid(HEART, red.main, stroke=red.dark, stroke_width=1.4, stroke_linejoin="round"),
             stroke("M-9.2 -4.6 C-9.2 -6.8 -8 -8.2 -6.2 -8.4", 1.6, opacity=0.8)]
    return [Picture("pack_lives", 260, 260, [move(heart, 130, 132, 8.6)]),
            Picture("pack_experience", 260, 260, [star(130, 137, 117, GOLD_DARK, 39), star(130, 137, 107, GOLD, 20)])]


FAMILIES = {"packs": [Picture(f"pack_{name}_{number}", WIDTH, HEIGHT, pile(thing, rows))
                      for name, thing in (("coins", coin), ("credits", gem))
                      for number, rows in enumerate(ROWS, 1)] + single_things()}
