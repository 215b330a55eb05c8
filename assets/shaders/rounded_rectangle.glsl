// A rectangle with round corners, filled or as a border, with a soft edge. Every one has its shape in its corners, so
// that all of them share a material:
//     uv0  0 to 1 across the quad, which reaches half an edge beyond the shape
//     uv1  width and height of the quad
//     uv2  radii upper left and upper right, lower right and lower left: two in each number, as parts of the shorter side
//     uv3  thickness as a part of half the shorter side, where 1 fills the shape and -1 all but the shape; 1 / width of
//          the edge, negative for a sharp one with as much room around it
// It shows the part _TextureArea (left, lower edge, width and height) of its texture.
// As a bar it is _FirstColor up to _Alpha, from 0 to 1, and _SecondColor beyond.
#pragma parameter _Color 1 1 1 1
#pragma parameter _AlphaCutoff 0
#pragma parameter _TextureArea 0 0 1 1
#pragma parameter _Alpha 1
#pragma parameter _FirstColor 1 1 1 1
#pragma parameter _SecondColor 0 0 0 1

uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _AlphaCutoff;
uniform vec4 _TextureArea;
uniform float _Alpha;
uniform vec4 _FirstColor;
uniform vec4 _SecondColor;

#ifdef VERTEX

out vec2 uv;
out vec4 tint;
// Flat: interpolation would destroy the second of two packed numbers.
flat out highp vec2 size;
flat out highp vec2 packedRadii;
flat out highp vec2 edge;

void main() {
    gl_Position = worldToScreen * vec4(position, 1.0);
    uv = uv0;
    tint = Premultiply(color * _Color);
    size = uv1;
    packedRadii = uv2;
    edge = uv3;
}

#else

in vec2 uv;
in vec4 tint;
flat in highp vec2 size;
flat in highp vec2 packedRadii;
flat in highp vec2 edge;

vec2 Unpack(highp float both) {
    highp float t = both * 65535.0;
    // A little more than the rounding of t, or 2 and nothing might read as 1 and nearly 1.
    highp float first = floor(t + t * 1.5e-7 + 1e-5);
    return vec2(first / 65535.0, max(t - first, 0.0));
}

void main() {
    // Infinity need not arrive as such: anything huge is an edge of no width.
    float around = abs(edge.y) < 1e6 ? 1.0 / abs(edge.y) : 0.0;
    float softness = edge.y > 0.0 ? around : 0.0;
    vec2 halfSize = 0.5 * (size - around);
    float shorter = 2.0 * min(halfSize.x, halfSize.y);

    vec2 point = (uv - 0.5) * size;
    vec2 upper = Unpack(packedRadii.x), lower = Unpack(packedRadii.y);
    vec2 side = point.y > 0.0 ? upper : lower.yx;
    float radius = (point.x > 0.0 ? side.y : side.x) * shorter;
    vec2 corner = abs(point) - halfSize + radius;
    float outside = min(max(corner.x, corner.y), 0.0) + length(max(corner, 0.0)) - radius;

    float pixel = sqrt(0.5 * (dot(dFdx(point), dFdx(point)) + dot(dFdy(point), dFdy(point))));
    float width = max(softness, pixel);
    float alpha = clamp(0.5 - outside / width, 0.0, 1.0);
    float thickness = 0.5 * edge.x * shorter;
    if (edge.x < 0.0)
        alpha = 1.0 - alpha;
    else if (edge.x < 1.0)
        alpha *= clamp(0.5 + (outside + thickness) / width, 0.0, 1.0);

    vec4 bar = uv.x <= _Alpha || _Alpha >= 1.0 ? _FirstColor : _SecondColor;
    fragment = texture(_MainTex, _TextureArea.xy + clamp(uv, 0.0, 1.0) * _TextureArea.zw) * tint * Premultiply(bar) * alpha;
    if (fragment.a < _AlphaCutoff) discard;
}

#endif
