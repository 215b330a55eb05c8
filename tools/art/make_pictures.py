#!/usr/bin/env python3
"""Writes every picture of assets/art anew, and those of the sandbox's items. Run it after a change in this folder and
commit what it wrote."""

from pathlib import Path

import avatars
import board
import dice
import effects
import emblem
import figures
import flags
import goods
import icons
import interface
import match
import packs
import pawns
import seats
import table
import wheel
from picture import write

if __name__ == "__main__":
    families = {}
    for module in (interface, icons, seats, pawns, figures, dice, emblem, board, match, avatars, effects, packs, table, wheel, goods, flags):
        families |= module.FAMILIES
    root = Path(__file__).resolve().parents[2]
    write(root / "assets/art", families, icons.OTHER_NAMES)
    for picture in goods.CONTENT:
        (root / f"sandbox/data/content/items/{picture.name}.svg").write_text(picture.svg())
    print(sum(map(len, families.values())), "pictures")
