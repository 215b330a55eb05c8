// A white picture with black lines in two colours: _LightColor in place of white, _DarkColor in place of black.
#pragma parameter _LightColor 1 1 1 1
#pragma parameter _DarkColor 0 0 0 1
#pragma parameter _Color 1 1 1 1
#pragma parameter _AlphaCutoff 0

uniform sampler2D _MainTex;
uniform vec4 _LightColor;
uniform vec4 _DarkColor;
uniform vec4 _Color;
uniform float _AlphaCutoff;

void main() {
    vec4 picture = texture(_MainTex, uv);
    vec3 shade = _LightColor.rgb * picture.rgb + _DarkColor.rgb * (picture.a - picture.rgb);
    fragment = vec4(shade, picture.a) * tint * Premultiply(_Color);
    if (fragment.a < _AlphaCutoff) discard;
}
