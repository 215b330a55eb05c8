// A picture, tinted by its corners and by the material. Pixels fainter than the cut-off aren't drawn, nor do they mark
// the stencil.
#pragma parameter _MainTexArea 0 0 1 1
#pragma parameter _Color 1 1 1 1
#pragma parameter _AlphaCutoff 0

uniform sampler2D _MainTex;
uniform vec4 _MainTexArea;
uniform vec4 _Color;
uniform float _AlphaCutoff;

void main() {
    fragment = texture(_MainTex, _MainTexArea.xy + uv * _MainTexArea.zw) * tint * Premultiply(_Color);
    if (fragment.a < _AlphaCutoff) discard;
}
