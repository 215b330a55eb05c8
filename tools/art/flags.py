"""Flags of countries, as small as they stand beside a name in the chat."""

from picture import WHITE, Picture, path, stroke

WIDTH, HEIGHT = 36, 24
LYING, STANDING = "lying", "standing"
STRIPES = {
    "ar": (LYING, "#75AADB", WHITE, "#75AADB"), "at": (LYING, "#D8283C", WHITE, "#D8283C"),
    "be": (STANDING, "#2B2140", "#FFD94A", "#E5484D"), "bg": (LYING, WHITE, "#2FB574", "#D8283C"),
    "co": (LYING, "#FFD94A", "#FFD94A", "#2451B8", "#D8283C"), "de": (LYING, "#2B2140", "#D8283C", "#FFC94A"),
    "es": (LYING, "#D8283C", "#FFC94A", "#FFC94A", "#D8283C"), "fr": (STANDING, "#2451B8", WHITE, "#E5484D"),
    "hu": (LYING, "#D8283C", WHITE, "#2E8B57"), "ie": (STANDING, "#2E9E5B", WHITE, "#F58A2C"),
    "it": (STANDING, "#2E9E5B", WHITE, "#D8283C"), "mx": (STANDING, "#1B7A4C", WHITE, "#D8283C"),
    "nl": (LYING, "#B4232B", WHITE, "#2451B8"), "pe": (STANDING, "#D8283C", WHITE, "#D8283C"),
    "pl": (LYING, WHITE, "#D8283C"), "pt": (STANDING, "#1B7A4C", "#D8283C", "#D8283C"), "ro": (STANDING, "#2451B8", "#FFD94A", "#D8283C"),
    "ve": (LYING, "#FFD94A", "#2451B8", "#D8283C"),
}


def stripes(way, *colours):
    """The outer ones have the round corners of the whole."""
    parts = []
    for i, colour in enumerate(colours):
        start, end = i / len(colours), (i + 1) / len(colours)
        left, top, right, bottom = ((0, start * HEIGHT, WIDTH, end * HEIGHT) if way == LYING else
                                    (start * WIDTH, 0, end * WIDTH, HEIGHT))
        corners = [4 if is_outer else 0 for is_outer in (
            top == 0 and left == 0, top == 0 and right == WIDTH, bottom == HEIGHT and right == WIDTH,
            bottom == HEIGHT and left == 0)]
        a, b, c, d = corners
        parts.append(path(f"M{left + a} {top} H{right - b} Q{right} {top} {right} {top + b} V{bottom - c} "
                          f"Q{right} {bottom} {right - c} {bottom} H{left + d} Q{left} {bottom} {left} {bottom - d} "
                          f"V{top + a} Q{left} {top} {left + a} {top} Z", colour))
    return parts


def union():
    return stripes(LYING, "#2451B8") + [
        stroke("M3 2 L33 22 M33 2 L3 22", 4.5), stroke("M3 2 L33 22 M33 2 L3 22", 1.6, "#D8283C"),
        path("M18 0 V24 M0 12 H36", stroke=WHITE, stroke_width=7), path("M18 0 V24 M0 12 H36", stroke="#D8283C", stroke_width=4)]


def states():
    return stripes(LYING, *("#D8283C", WHITE) * 3, "#D8283C") + [path("M4 0 H17 V13.7 H0 V4 Q0 0 4 0 Z", "#2451B8")]


def arabia():
    return stripes(LYING, "#1B7A4C") + [stroke("M9 17 H27", 2), stroke("M9 10 C13 6 15 12 18 9 C21 6 24 12 27 8", 3)]


FAMILIES = {"flags": [Picture(f"flag_{code}", WIDTH, HEIGHT, stripes(*look)) for code, look in STRIPES.items()] + [
    Picture(f"flag_{code}", WIDTH, HEIGHT, body) for code, body in (("gb", union()), ("sa", arabia()), ("us", states()))]}
