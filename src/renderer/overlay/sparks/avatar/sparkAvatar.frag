// One spark's avatar. Positions are buffer pixels from the bottom left; the output is premultiplied.

uniform vec2 uCenter;
uniform float uRadius;
uniform float uReach;
uniform vec4 uClip;
uniform vec3 uCoreColor;
uniform vec3 uHaloColor;
uniform float uTime;
uniform float uSwirl;
uniform float uDirection;
uniform float uGrain;
uniform vec2 uLean;
uniform float uGlow;
uniform float uDim;
uniform float uSparkle;
uniform float uSparkleAngle;
uniform float uOpacity;

const int OCTAVES = 3;
const vec3 NEAR_WHITE = vec3(0.94, 0.98, 1.0);
const vec3 LUMINANCE = vec3(0.299, 0.587, 0.114);
const vec3 COOL_GREY = vec3(0.78, 0.80, 0.95);
const vec2 HIGHLIGHT = vec2(-0.34, 0.38);
const float CLIP_FADE_PIXELS = 6.0;

vec2 heading(float angle) {
  return vec2(cos(angle), sin(angle));
}

// From here on, `point` is measured in core radii from the leaning centre.

float edgeDistance(vec2 point) {
  float radius = length(point);
  vec2 outward = point / max(radius, 0.0001);
  float wobble = (noise(outward * 1.6 + vec2(0.3, 0.7) * uTime) - 0.5) * (0.05 + 0.07 * uSwirl);
  return radius - 1.0 - wobble;
}

float plasma(vec2 point) {
  // Sampling against the turn moves the pattern with it, the same way round as the glint.
  vec2 turn = heading(uDirection * uSwirl * (0.7 * uTime + 1.5 * (1.0 - min(length(point), 1.0))));
  vec2 turned = mat2(turn.x, -turn.y, turn.y, turn.x) * point;
  float scale = 1.5 + 0.7 * uGrain;
  float drift = 0.35 * uTime;
  vec2 warp = vec2(fbm(turned * scale + drift, OCTAVES), fbm(turned * scale - drift + 4.0, OCTAVES));
  return fbm(turned * (scale + 0.5) + warp * (1.6 + 0.9 * uSwirl) + vec2(0.2, -0.15) * uTime, OCTAVES);
}

vec3 coreTint(vec2 point) {
  float radius = length(point);
  float density = plasma(point);
  vec3 tint = mix(uHaloColor * 0.55, uCoreColor, ramp(0.35, 0.72, density));
  tint = mix(tint, NEAR_WHITE, 0.5 * ramp(0.62, 0.9, density));

  tint += 0.16 * ramp(1.0, 0.0, radius);
  tint += uCoreColor * 0.5 * ramp(0.55, 1.0, radius);
  tint += 0.2 * ramp(0.5, 0.0, distance(point, HIGHLIGHT));

  vec3 greyed = mix(tint, dot(tint, LUMINANCE) * COOL_GREY, 0.7 * uDim);
  return greyed * (1.0 - 0.42 * uDim);
}

float haloAt(vec2 point, float edge) {
  float reach = uReach / uRadius;
  return exp(-3.4 * max(edge, 0.0)) * uGlow * ramp(reach, 0.72 * reach, length(point));
}

float glintAt(vec2 point) {
  return exp(-7.0 * distance(point, 1.28 * heading(2.3 * uTime * uDirection))) * uSwirl * 0.95;
}

float starAt(vec2 point) {
  vec2 offset = abs(point - 0.72 * heading(uSparkleAngle));
  float arms = exp(-26.0 * offset.x - 5.0 * offset.y) + exp(-26.0 * offset.y - 5.0 * offset.x);
  return (exp(-9.0 * length(offset)) + arms) * uSparkle;
}

float clipFade(vec2 pixel) {
  vec2 room = min(pixel - uClip.xy, uClip.xy + uClip.zw - pixel);
  return clamp01(min(room.x, room.y) / CLIP_FADE_PIXELS);
}

void main() {
  vec2 point = (gl_FragCoord.xy - uCenter) / uRadius - uLean;
  float edge = edgeDistance(point);
  float core = ramp(1.0, -1.0, edge * uRadius);
  float glint = glintAt(point);
  float star = starAt(point);

  float glow = clamp01(haloAt(point, edge) + glint) * (1.0 - core);
  vec3 glowColor = mix(uHaloColor, vec3(1.0), 0.5 * clamp01(glint)) * (1.0 - 0.4 * uDim);
  vec3 color = (coreTint(point) * core + glowColor * glow + star) / max(core + glow + star, 0.001);
  float alpha = clamp01(core + glow + 0.9 * star) * clipFade(gl_FragCoord.xy) * uOpacity;
  fragmentColor = vec4(min(color, 1.0) * alpha, alpha);
}
