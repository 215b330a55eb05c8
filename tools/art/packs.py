"""What the shop sells: piles of coins and of gems, each larger than the one before."""

from icons import coin, gem
from picture import Picture, move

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


FAMILIES = {"packs": [Picture(f"pack_{name}_{number}", WIDTH, HEIGHT, pile(thing, rows))
                      for name, thing in (("coins", coin), ("credits", gem))
                      for number, rows in enumerate(ROWS, 1)]}
