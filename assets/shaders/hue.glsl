// A picture whose colours go round the wheel by _HueShift degrees, with _Sat times their strength.
#pragma parameter _HueShift 0
#pragma parameter _Sat 1
#pragma parameter _MainTexArea 0 0 1 1
#pragma parameter _Color 1 1 1 1

uniform sampler2D _MainTex;
uniform vec4 _MainTexArea;
uniform float _HueShift;
uniform float _Sat;
uniform vec4 _Color;

void main() {
    vec4 picture = texture(_MainTex, _MainTexArea.xy + uv * _MainTexArea.zw);
    float grey = dot(picture.rgb, vec3(0.299, 0.587, 0.114));
    float angle = radians(_HueShift);
    vec3 axis = vec3(0.57735);
    vec3 shift = picture.rgb - grey;
    shift = shift * cos(angle) + cross(axis, shift) * sin(angle) + axis * dot(axis, shift) * (1.0 - cos(angle));
    fragment = vec4(clamp(grey + shift * _Sat, 0.0, picture.a), picture.a) * tint * Premultiply(_Color);
}
