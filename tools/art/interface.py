"""Panels, buttons, bars and their shadows: sprites that the game slices and stretches."""

from picture import (CREAM, DANGER, DANGER_DARK, GOLD, GOLD_DARK, GOLD_LIGHT, LINE, OFF, OFF_DARK, PANEL, PANEL_DARK,
                     PANEL_LIGHT, SEATS, SHADOW, TABLE_EDGE, WHITE, Picture, circle, mixed, number, path, rounded,
                     shine, solid, stroke)

EDGE = 8


def button(name, radius, face, edge, light=0.55):
    """A face that stands on a darker lower edge. As high as it must be when nothing is stretched."""
    width, height = 2 * radius + 8, 2 * radius + 2
    body = [rounded(0, EDGE, width, height, radius, edge), rounded(0, 0, width, height, radius, face)]
    if light:
        body.append(shine(radius, radius, radius - 8, 5, light))
    return Picture(name, width, height + EDGE, body, (radius + 2, radius + EDGE, radius + 2, radius))


def gold_button(name, radius):
    height = 2 * radius + 2
    gradient = (f'<linearGradient id="face" gradientUnits="userSpaceOnUse" x1="0" y1="0" x2="0" y2="{height}">\n'
                f'  <stop offset="0" stop-color="{GOLD_LIGHT}"/>\n  <stop offset="1" stop-color="{GOLD}"/>\n'
                "</linearGradient>")
    picture = button(name, radius, "url(#face)", GOLD_DARK, 0.7)
    picture.body.insert(0, gradient)
    return picture


def panel(name, radius, colour, outline=None, thick=3):
    """Round corners that stay and a middle that stretches."""
    size = 2 * radius + 8
    line = thick if outline else 0
    shape = rounded(line / 2, line / 2, size - line, size - line, radius - line / 2, colour, stroke=outline,
                    stroke_width=line or None)
    return Picture(name, size, size, [shape], (radius,) * 4)


def frame(name, colour):
    """Lies around a panel whose radius is 28."""
    return panel(name, 34, "none", colour, 6)


def smooth(part):
    return part * part * (3 - 2 * part)


def radial(x, y, radius, stops):
    """The gradient "soft" with stops of (offset, colour, opacity)."""
    lines = "\n".join(f'  <stop offset="{at:.3f}" stop-color="{colour}" stop-opacity="{opacity:.3f}"/>'
                      for at, colour, opacity in stops)
    place = f'cx="{number(x)}" cy="{number(y)}" r="{number(radius)}"'
    return f'<radialGradient id="soft" gradientUnits="userSpaceOnUse" {place}>\n{lines}\n</radialGradient>'


def soft_disc(radius, full, strength):
    """Dark up to the part `full` of the radius, then fading."""
    stops = [(full + (1 - full) * step / 8, SHADOW, strength * (1 - smooth(step / 8))) for step in range(9)]
    return [radial(radius, radius, radius, stops), circle(radius, radius, radius, "url(#soft)")]


def shadow(name, radius, blur, strength):
    """A soft disc. Sliced through its middle it becomes the soft shadow of any rectangle with that radius."""
    reach = radius + blur
    return Picture(name, 2 * reach, 2 * reach, soft_disc(reach, (radius - blur) / reach, strength), (reach - 1,) * 4)


def shadows():
    return [shadow("shadow_card", 40, 20, 0.42), shadow("shadow_button", 42, 16, 0.42),
            shadow("shadow_box", 28, 14, 0.4), shadow("shadow_tile", 14, 8, 0.38),
            Picture("shadow_round", 64, 64, soft_disc(32, 0.25, 0.45))]


def buttons():
    """Every colour in the ordinary height and a small one."""
    green = SEATS[3]
    colours = {"violet": (PANEL_LIGHT, PANEL_DARK, 0.35), "green": (green.main, green.dark, 0.55),
               "danger": (DANGER, DANGER_DARK, 0.4), "plain": (WHITE, LINE, 0), "off": (OFF, OFF_DARK, 0.25)}
    made = [gold_button("button_gold", 42), gold_button("button_gold_small", 32),
            button("button_icon", 26, PANEL, PANEL_DARK, 0.25)]
    for name, look in colours.items():
        made += [button(f"button_{name}", 42, *look), button(f"button_{name}_small", 32, *look)]
    return made


def panels():
    plain = [panel("panel_violet", 28, PANEL), panel("panel_dark", 28, PANEL_DARK), panel("pill_dark", 32, PANEL_DARK),
             panel("card", 40, CREAM), panel("card_inset", 24, WHITE, LINE), panel("panel_white", 28, WHITE),
             panel("panel_violet_pale", 24, "#E4DAFB"), frame("frame_white", WHITE), frame("frame_gold", GOLD)]
    return plain + [panel(f"panel_{seat.name}", 28, seat.main) for seat in SEATS] + [
        panel(f"panel_{seat.name}_pale", 24, seat.pale) for seat in SEATS]


def bars():
    track = Picture("progress_track", 40, 32, [rounded(0, 0, 40, 32, 16, PANEL_DARK)], (16, 15, 16, 15))
    fill = Picture("progress_fill", 32, 20, [rounded(0, 0, 32, 20, 10, GOLD), stroke("M10 6 H22", 4, opacity=0.5)],
                   (10, 9, 10, 9))
    neutral = Picture("progress_fill_neutral", 32, 20, [rounded(0, 0, 32, 20, 10, WHITE)], (10, 9, 10, 9))
    pale = Picture("progress_track_pale", 40, 32, [rounded(0, 0, 40, 32, 16, LINE)], (16, 15, 16, 15))
    return [track, pale, fill, neutral]


def switches():
    def knob(x, y):
        return [circle(x, y + 2, 22, SHADOW, fill_opacity=0.2), circle(x, y - 1, 22, WHITE)]

    off, on = (rounded(0, 0, 92, 52, 26, color) for color in ("#B7AEC9", SEATS[3].main))
    return [
        Picture("switch_off", 92, 52, [off]),
        Picture("switch_on", 92, 52, [on]),
        Picture("switch_knob", 48, 48, knob(24, 24)),
        Picture("switch_whole_off", 92, 52, [off, *knob(26, 26)]),
        Picture("switch_whole_on", 92, 52, [on, *knob(66, 26)]),
        Picture("check_box", 48, 48, [rounded(2, 2, 44, 44, 14, WHITE, stroke="#B7AEC9", stroke_width=4)]),
        Picture("check_box_on", 48, 48, [rounded(2, 2, 44, 44, 14, SEATS[3].main, stroke=SEATS[3].dark, stroke_width=4),
                                         stroke("M14 25 L21 32 L34 17", 6)]),
        Picture("badge", 36, 36, [circle(18, 18, 18, WHITE), circle(18, 18, 14, DANGER)], (17, 17, 17, 17)),
    ]


def speech():
    """The tail goes under the lower edge of the bubble and overlaps it by 4."""
    return [Picture("speech", 56, 56, [rounded(0, 0, 56, 56, 24, CREAM)], (24, 24, 24, 24)),
            Picture("speech_tail", 32, 24, [solid("M4 2 H28 L8 20 Z", CREAM, 4)], pivot=(0.5, 1))]


def table():
    """The violet table, which the game stretches over the whole screen, and a soft bubble for it."""
    stops = [(step / 8, mixed(PANEL_LIGHT, TABLE_EDGE, smooth(step / 8)), 1) for step in range(9)]
    surface = [radial(640, 540, 950, stops), path("M0 0 H1280 V1280 H0 Z", "url(#soft)")]
    bubble = circle(64, 64, 62, "#A993E6", fill_opacity=0.11)
    return [Picture("table", 1280, 1280, surface, detail=0.2, tiled=True),
            Picture("table_bubble", 128, 128, [bubble])]


FAMILIES = {
    "background": table(),
    "interface": buttons() + panels() + bars() + switches() + speech(),
    "shadows": shadows(),
}
