// Positions are in points of the canvas, y down. MAXIMUM_ORBS is put in front of this file when the shader is built.

uniform vec2 uCanvasSize;
uniform float uPixelRatio;
uniform float uTime;
uniform int uOrbCount;
uniform vec4 uOrbs[MAXIMUM_ORBS]; // x, y, radius, opacity
uniform vec3 uCoreColors[MAXIMUM_ORBS];
uniform vec3 uHaloColors[MAXIMUM_ORBS];
uniform vec2 uOrbEffects[MAXIMUM_ORBS]; // pulse, fusion
uniform vec2 uOrbMotion[MAXIMUM_ORBS]; // time offset, time scale
uniform vec3 uMother; // x, y, radius

const int OCTAVES = 3;
const float REACH_IN_RADII = 4.5;
const vec3 STREAK_COLOR = vec3(0.94, 0.98, 1.0);

// `point` is in radii from the daughter's centre.
vec3 swirlingLight(vec2 point, float time, vec3 coreColor, vec3 haloColor) {
  vec2 warp = vec2(fbm(1.6 * point + 0.35 * time, OCTAVES), fbm(1.6 * point - 0.35 * time + 4.0, OCTAVES));
  float plasma = fbm(2.3 * point + 2.0 * warp + vec2(0.2, -0.15) * time, OCTAVES);
  vec3 bands = mix(0.6 * haloColor, coreColor, ramp(0.35, 0.72, plasma));
  return mix(bands, STREAK_COLOR, 0.5 * ramp(0.62, 0.9, plasma));
}

// Straight alpha.
vec4 daughterAt(vec2 position, int index) {
  float radius = uOrbs[index].z;
  float pulse = uOrbEffects[index].x;
  float fusion = uOrbEffects[index].y;
  vec2 offset = position - uOrbs[index].xy;
  if (fusion <= 0.0 && length(offset) > REACH_IN_RADII * radius) return vec4(0.0);

  float time = uTime * uOrbMotion[index].y + uOrbMotion[index].x;
  vec2 point = offset / max(radius, 1.0);
  float wobble = (fbm(1.4 * point + vec2(0.4, 0.7) * time, OCTAVES) - 0.5) * 0.12 * radius;
  float edgeDistance = length(offset) - radius - wobble;
  // The real orb lies over this canvas, so of the union only the neck is seen.
  if (fusion > 0.0) {
    edgeDistance = smoothUnion(edgeDistance, distance(position, uMother.xy) - uMother.z, 2.6 * fusion * radius);
  }

  float coreMask = ramp(0.7, -0.7, edgeDistance);
  vec3 tint = vec3(0.0);
  if (coreMask > 0.0) {
    float depth = clamp01(-edgeDistance / max(radius, 1.0));
    tint = swirlingLight(point, time, uCoreColors[index], uHaloColors[index]);
    tint += 0.45 * (1.0 - depth) * uCoreColors[index] + 0.18 * depth;
    tint = withInnerGlow(tint * (0.82 + 0.3 * pulse), depth, uCoreColors[index], uHaloColors[index]);
  }

  float haloWidth = max(radius * (0.55 + 0.35 * pulse), 0.5);
  float halo = exp(-max(edgeDistance, 0.0) / haloWidth) * (0.55 + 0.45 * pulse) * (1.0 - coreMask);
  vec3 color = (tint * coreMask + uHaloColors[index] * halo) / max(coreMask + halo, 0.001);
  return vec4(color, clamp01(coreMask + halo) * uOrbs[index].w);
}

void main() {
  vec2 position = vec2(gl_FragCoord.x, uCanvasSize.y * uPixelRatio - gl_FragCoord.y) / uPixelRatio;
  vec4 total = vec4(0.0);
  for (int index = 0; index < uOrbCount; index++) {
    vec4 daughter = daughterAt(position, index);
    total = mix(total, vec4(daughter.rgb, 1.0), daughter.a);
  }
  fragmentColor = total.a > 0.0 ? vec4(total.rgb / total.a, total.a) : vec4(0.0);
}
