"""Palette and small drawing helpers that every family of pictures shares.

A picture is a list of SVG elements with a name and a size. Only what a simple rasteriser knows is used: paths,
basic shapes, fills, strokes, transforms and, where the look allows them, gradients.
"""

import json
import math
from dataclasses import dataclass, field
from pathlib import Path

INK = "#2B2140"
CREAM = "#FFF8EC"
LINE = "#E6D9C3"
CREAM_EDGE = "#D9CBB4"
GOLD = "#FFC94A"
GOLD_LIGHT = "#FFD873"
GOLD_DARK = "#C58307"
PANEL = "#4B3587"
PANEL_DARK = "#37246A"
PANEL_LIGHT = "#6A4BB5"
TABLE_EDGE = "#33235C"
LAVENDER = "#C9B8F2"
DANGER = "#D6336C"
DANGER_DARK = "#9C1F4B"
OFF = "#8A7FA8"
OFF_DARK = "#6B6088"
WHITE = "#FFFFFF"
SHADOW = "#160B33"


@dataclass(frozen=True)
class Seat:
    name: str
    main: str
    dark: str
    pale: str


SEATS = (
    Seat("red", "#E5484D", "#B4232B", "#FBD5D3"),
    Seat("blue", "#3E7BFA", "#2451B8", "#D3E0FE"),
    Seat("yellow", "#F7B32B", "#C58307", "#FDEBC4"),
    Seat("green", "#2FB574", "#1B8551", "#CDEFDC"),
)

# White for the light colour and black for the dark one: for slots that the game tints with a pair of colours.
NEUTRAL = Seat("neutral", "#FFFFFF", "#000000", "#FFFFFF")


@dataclass
class Picture:
    """One SVG file. `borders` are left, bottom, right, top; `pivot` counts from the lower left, 0 to 1."""

    name: str
    width: float
    height: float
    body: list = field(default_factory=list)
    borders: tuple = ()
    pivot: tuple = ()
    detail: float = 1  # pixels for each unit: more for what the game enlarges, less for what is soft anyway
    tiled: bool = False  # its edges meet those of its neighbours

    def svg(self):
        size = f'width="{number(self.width * self.detail)}" height="{number(self.height * self.detail)}"'
        box = f'viewBox="0 0 {number(self.width)} {number(self.height)}"'
        lines = "\n".join("  " + line for part in self.body for line in part.split("\n"))
        return f'<svg xmlns="http://www.w3.org/2000/svg" {size} {box}>\n{lines}\n</svg>\n'

    def settings(self):
        """What the game must know beyond the picture itself; nothing for most."""
        known = {}
        if self.borders:
            known["borders"] = [border * self.detail for border in self.borders]
        if self.pivot:
            known["pivot"] = [round(part, 4) for part in self.pivot]
        if self.detail != 1:
            known["pixelsPerUnit"] = self.detail
        if self.tiled:
            known["tiled"] = True
        return known


def write(root, families, other_names):
    """Writes each family into its folder and everything the game must know about them into sprites.json."""
    settings = {name: {"sameAs": original} for name, original in other_names.items()}
    for folder, pictures in families.items():
        target = Path(root) / folder
        target.mkdir(parents=True, exist_ok=True)
        written = {f"{picture.name}.svg" for picture in pictures}
        for old in target.glob("*.svg"):
            if old.name not in written:
                old.unlink()
        for picture in pictures:
            if picture.name in settings:
                raise ValueError(f"two pictures are called {picture.name}")
            settings[picture.name] = picture.settings()
            (target / f"{picture.name}.svg").write_text(picture.svg())
    apart = [file.parent for file in Path(root).glob("*/sprites.json")]
    for folder in [*apart, Path(root)]:
        write_settings(folder, settings, folder in apart)


def write_settings(folder, settings, is_apart):
    """Takes what belongs to the folder out of the settings and writes it down there."""
    pictures = {file.stem for file in folder.glob("*.svg")}
    rows = []
    for name, known in sorted(settings.items()):
        if is_apart and name not in pictures and known.get("sameAs") not in pictures:
            continue
        del settings[name]
        if known:
            rows.append(f"  {json.dumps(name)}: {json.dumps(known)}")
    (folder / "sprites.json").write_text("{\n" + ",\n".join(rows) + "\n}\n")


def number(value):
    return f"{value:.2f}".rstrip("0").rstrip(".") if value % 1 else str(int(value))


def mixed(first, second, part):
    """The colour that lies `part` of the way from the first to the second."""
    channels = ((int(first[at:at + 2], 16), int(second[at:at + 2], 16)) for at in (1, 3, 5))
    return "#" + "".join(f"{round(a + (b - a) * part):02X}" for a, b in channels)


def element(tag, **attributes):
    """An SVG element; `stroke_width=4` becomes stroke-width="4"."""
    written = (f'{key.replace("_", "-")}="{number(value) if isinstance(value, (int, float)) else value}"'
               for key, value in attributes.items() if value is not None)
    return f'<{tag} {" ".join(written)}/>'


def group(parts, **attributes):
    opening = element("g", **attributes).replace("/>", ">")
    lines = "\n".join("  " + line for part in parts for line in part.split("\n"))
    return f"{opening}\n{lines}\n</g>"


def move(parts, x=0, y=0, scale=1, turn=0):
    steps = [f"translate({number(x)} {number(y)})"]
    if turn:
        steps.append(f"rotate({number(turn)})")
    if scale != 1:
        steps.append(f"scale({number(scale)})")
    return group(parts, transform=" ".join(steps))


def path(data, fill="none", **more):
    return element("path", d=data, fill=fill, **more)


def rounded(x, y, width, height, radius, fill="none", **more):
    return element("rect", x=x, y=y, width=width, height=height, rx=radius, ry=radius, fill=fill, **more)


def circle(x, y, radius, fill="none", **more):
    return element("circle", cx=x, cy=y, r=radius, fill=fill, **more)


def ellipse(x, y, radius_x, radius_y, fill="none", **more):
    return element("ellipse", cx=x, cy=y, rx=radius_x, ry=radius_y, fill=fill, **more)


def stroke(data, width=6, colour=WHITE, **more):
    """An open line with round ends, the hand of every icon."""
    return path(data, stroke=colour, stroke_width=width, stroke_linecap="round", stroke_linejoin="round", **more)


def solid(data, colour=WHITE, soft=0, **more):
    """A filled shape whose corners are rounded by a line of the same colour, `soft` thick."""
    if soft:
        more |= {"stroke": colour, "stroke_width": soft, "stroke_linejoin": "round"}
    return path(data, fill=colour, **more)


def polygon(points):
    return "M" + " L".join(f"{number(x)} {number(y)}" for x, y in points) + " Z"


def star_points(x, y, radius, inner=0.52, points=5):
    corners = []
    for step in range(points * 2):
        reach = radius if step % 2 == 0 else radius * inner
        angle = math.pi * step / points - math.pi / 2
        corners.append((x + reach * math.cos(angle), y + reach * math.sin(angle)))
    return corners


def star(x, y, radius, colour=WHITE, soft=3, **more):
    return solid(polygon(star_points(x, y, radius - soft / 2)), colour, soft, **more)


def arc(x, y, radius, start, end):
    """Path of an arc around (x, y); degrees run clockwise from the top."""
    def at(angle):
        turn = math.radians(angle - 90)
        return f"{number(x + radius * math.cos(turn))} {number(y + radius * math.sin(turn))}"
    large = int(abs(end - start) > 180)
    return f"M{at(start)} A{number(radius)} {number(radius)} 0 {large} {int(end > start)} {at(end)}"


def shine(x, y, radius, width=4, opacity=0.55):
    """The one small highlight at the upper left of a round corner."""
    return stroke(arc(x, y, radius, -66, -28), width, opacity=opacity)
