// The light that the orb is made of, in orb space (y up, the resting core 0.3 in radius).
// Whatever takes over from the orb on screen draws with these, so that the hand-over cannot be seen.

const int ORB_OCTAVES = 5;
const float EDGE_SOFTNESS = 0.012;
const vec3 STREAK_COLOR = vec3(0.92, 0.97, 1.0);

// Slowly drifting noise around zero.
float drift(vec2 point, float time) {
  return fbm(point + vec2(0.3, 0.7) * time, ORB_OCTAVES) - 0.5;
}

// Sampled on a circle, not by angle, which would leave a seam along one ray.
float edgeWobble(vec2 point, float time, float level, float listening) {
  float radius = length(point);
  vec2 direction = radius > 0.0001 ? point / radius : vec2(1.0, 0.0);
  return drift(1.6 * direction, time) * (0.035 + 0.12 * level + 0.03 * listening);
}

// Turbulent bands of the two colours, with near-white streaks.
vec3 orbLight(vec2 point, float time, float swirlPhase, vec3 coreColor, vec3 haloColor) {
  vec2 warp = vec2(fbm(2.4 * point + swirlPhase, ORB_OCTAVES), fbm(2.4 * point - swirlPhase + 4.0, ORB_OCTAVES));
  float plasma = fbm(3.4 * point + 2.6 * warp + vec2(0.16, -0.11) * time, ORB_OCTAVES);
  vec3 bands = mix(0.55 * haloColor, coreColor, ramp(0.38, 0.72, plasma));
  return mix(bands, STREAK_COLOR, 0.55 * ramp(0.62, 0.9, plasma));
}

// Lit from within, with a luminous rim.
vec3 centerAndRimLight(float radius, float edge, vec3 coreColor) {
  return 0.22 * (1.0 - ramp(0.0, edge, radius)) + 0.55 * ramp(0.55 * edge, edge, radius) * coreColor;
}

float hoverGain(float hover) {
  return 1.0 + 0.16 * hover;
}

float sphereHighlight(vec2 point, float hover) {
  return ramp(0.16, 0.0, distance(point, vec2(-0.09, 0.11))) * (0.18 + 0.12 * hover);
}

float coreMask(float edgeDistance) {
  return ramp(EDGE_SOFTNESS, -EDGE_SOFTNESS, edgeDistance);
}

float orbHalo(float edgeDistance, float level, float hover) {
  float falloff = max(edgeDistance, 0.0) * (5.2 - 1.6 * level - 0.5 * hover);
  return exp(-pow(falloff, 1.1)) * (0.5 + 0.6 * level + 0.25 * hover);
}

// Ends the glow before the border of the orb's canvas, so that the square never shows.
float canvasFade(float radius) {
  return ramp(0.98, 0.62, radius);
}
