// Glyphs from a texture that holds distances to their outlines: 0.5 on the outline, more inside. The second coordinate
// of a corner says at which value the shape ends, so that outlines and bold letters are drawn from the same picture.
#pragma parameter _Color 1 1 1 1
#pragma parameter _AlphaCutoff 0
#pragma parameter _Spread 8

uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _AlphaCutoff;
uniform float _Spread;  // texels from the outline to where the distance ends

#ifdef VERTEX

out vec2 uv;
out vec4 tint;
flat out float edge;

void main() {
    gl_Position = worldToScreen * vec4(position, 1.0);
    uv = uv0;
    tint = Premultiply(color * _Color);
    edge = uv1.x;
}

#else

in vec2 uv;
in vec4 tint;
flat in float edge;

void main() {
    // How much the distance changes from one pixel of the screen to the next: the width of a sharp, smooth edge.
    vec2 texels = uv * vec2(textureSize(_MainTex, 0));
    float width = sqrt(0.5 * (dot(dFdx(texels), dFdx(texels)) + dot(dFdy(texels), dFdy(texels)))) / (2.0 * _Spread);
    fragment = tint * clamp((texture(_MainTex, uv).r - edge) / width + 0.5, 0.0, 1.0);
    if (fragment.a < _AlphaCutoff) discard;
}

#endif
