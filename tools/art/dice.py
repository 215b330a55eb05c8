"""Dice: the six faces seen from the front, and a tumbling cube for the roll."""

import math

from picture import CREAM_EDGE, INK, WHITE, Picture, circle, group, number, path, polygon, rounded

SIZE = 88
PIPS = {1: ((0, 0),), 2: ((-1, -1), (1, 1)), 3: ((-1, -1), (0, 0), (1, 1)), 4: ((-1, -1), (1, -1), (-1, 1), (1, 1)),
        5: ((-1, -1), (1, -1), (0, 0), (-1, 1), (1, 1)), 6: ((-1, -1), (1, -1), (-1, 0), (1, 0), (-1, 1), (1, 1))}
FRAMES = 8


def pips(value, x, y, gap, radius):
    wide = radius * 1.25 if value == 1 else radius
    return [circle(x + gap * column, y + gap * row, wide, INK) for column, row in PIPS[value]]


def base():
    return [rounded(0, 6, SIZE, SIZE - 6, 22, CREAM_EDGE), rounded(0, 0, SIZE, SIZE - 6, 22, WHITE)]


def face(value):
    return base() + pips(value, SIZE / 2, (SIZE - 6) / 2, 22, 8)


# Normal, right and down direction of each face of the cube; opposite faces add up to seven.
SIDES = {1: ((0, 0, 1), (1, 0, 0), (0, 1, 0)), 6: ((0, 0, -1), (-1, 0, 0), (0, 1, 0)),
         2: ((0, 1, 0), (1, 0, 0), (0, 0, -1)), 5: ((0, -1, 0), (1, 0, 0), (0, 0, 1)),
         3: ((1, 0, 0), (0, 0, -1), (0, 1, 0)), 4: ((-1, 0, 0), (0, 0, 1), (0, 1, 0))}


def turned(point, axis, angle):
    """Rotates a point around a unit axis."""
    cosine, sine = math.cos(angle), math.sin(angle)
    along = sum(a * p for a, p in zip(axis, point)) * (1 - cosine)
    cross = (axis[1] * point[2] - axis[2] * point[1], axis[2] * point[0] - axis[0] * point[2],
             axis[0] * point[1] - axis[1] * point[0])
    return tuple(p * cosine + c * sine + a * along for p, c, a in zip(point, cross, axis))


def hull(points):
    """Outline of the points, counter-clockwise."""
    def half(ordered):
        chain = []
        for point in ordered:
            while len(chain) > 1 and ((chain[-1][0] - chain[-2][0]) * (point[1] - chain[-2][1])
                                      - (chain[-1][1] - chain[-2][1]) * (point[0] - chain[-2][0])) <= 0:
                chain.pop()
            chain.append(point)
        return chain[:-1]
    ordered = sorted(set(points))
    return half(ordered) + half(ordered[::-1])


def tumbling(frame):
    """The cube after `frame` steps of one turn around a slanted axis."""
    centre, half, soft = 64, 42, 13
    length = math.sqrt(1 + 0.45 ** 2 + 0.3 ** 2)
    axis = (1 / length, 0.45 / length, 0.3 / length)

    def place(point):
        return turned(turned(point, (0, 1, 0), 0.5), axis, 2 * math.pi * frame / FRAMES + 0.35)

    inner = half - soft
    corners = [place((x, y, z)) for x in (-inner, inner) for y in (-inner, inner) for z in (-inner, inner)]
    outline = hull([(round(centre + x, 2), round(centre + y, 2)) for x, y, _ in corners])
    parts = [path(polygon(outline), "#E6DCCA", stroke="#E6DCCA", stroke_width=2 * soft, stroke_linejoin="round")]
    for value, (normal, right, down) in SIDES.items():
        normal, right, down = place(normal), place(right), place(down)
        if normal[2] < 0.2:
            continue
        light = 0.55 * -normal[1] + 0.35 * -normal[0] + 0.6 * normal[2]
        shade = WHITE if light > 0.55 else "#F6EFE3" if light > 0.15 else "#E9DECC"
        matrix = (*right[:2], *down[:2], *(centre + (half - 1) * part for part in normal[:2]))
        flat = inner + 5
        parts.append(group([rounded(-flat, -flat, 2 * flat, 2 * flat, 12, shade)] + pips(value, 0, 0, 20, 7.5),
                           transform=f"matrix({' '.join(number(round(part, 3)) for part in matrix)})"))
    return parts


def dice():
    faces = [Picture(f"die_{value}", SIZE, SIZE, face(value)) for value in PIPS]
    rolling = [Picture(f"die_roll_{frame + 1}", 128, 128, tumbling(frame)) for frame in range(FRAMES)]
    small = [Picture("die_blank", SIZE, SIZE, base()), Picture("die_pip", 16, 16, [circle(8, 8, 8, INK)])]
    return faces + small + rolling


FAMILIES = {"dice": dice()}
