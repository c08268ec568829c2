// Positions and distances are in points of the display, y down, unless they are said to be in orb space.
// HALO_REACH is put in front of this file when the shader is built.

uniform vec2 uResolution;
uniform float uPixelRatio;
uniform vec2 uRegionOrigin;
uniform vec2 uRegionSize;
uniform float uTime;
uniform float uSwirlPhase;
uniform vec2 uMotherCenter;
uniform float uMotherRadius;
uniform float uMotherPresence;
uniform vec2 uAxis;
uniform float uWall;
uniform vec2 uDaughterCenter;
uniform vec2 uDaughterHalfSize;
uniform float uDaughterCorner;
uniform float uBlend;
uniform float uGlass;
uniform float uOpacity;
uniform vec3 uCoreColor;
uniform vec3 uHaloColor;
uniform float uOrbPixelsPerUnit;
uniform float uOrbRadius;
uniform float uHover;
uniform float uLevel;
uniform float uMotherOrbLikeness;
uniform float uLightSplit;

const float REGION_FADE = 34.0;
const float HALF_GAP = 0.9;
const vec3 SEAM_GLOW_COLOR = vec3(0.85, 0.93, 1.0);

struct Cell {
  vec2 point; // in orb space around its centre
  float edge; // its radius in orb space, wobble included
  float edgeDistance; // negative inside
};

vec2 toOrbSpace(vec2 offset) {
  return vec2(offset.x, -offset.y) / uOrbPixelsPerUnit;
}

Cell wobblingCell(vec2 offset, float radius, float edgeDistance, float liveliness) {
  vec2 point = toOrbSpace(offset);
  float wobble = 0.0;
  if (edgeDistance < HALO_REACH && liveliness > 0.0) wobble = edgeWobble(point, uTime, uLevel, 0.0);
  return Cell(point, radius / uOrbPixelsPerUnit + wobble, edgeDistance - wobble * uOrbPixelsPerUnit * liveliness);
}

float smoothIntersect(float a, float b, float softness) {
  return -smoothUnion(-a, -b, softness);
}

// A cell that is bigger than the orb carries the same light a little larger, not a busier one.
vec3 cellTint(Cell cell, float radius, vec2 patternOffset) {
  vec2 point = cell.point / clamp(radius / max(uOrbRadius, 1.0), 1.0, 4.0);
  vec3 light = orbLight(point + patternOffset, uTime, uSwirlPhase, uCoreColor, uHaloColor);
  light += centerAndRimLight(length(cell.point), cell.edge, uCoreColor);
  light = withInnerGlow(light, 1.0 - length(cell.point) / cell.edge, uCoreColor, uHaloColor);
  return light * hoverGain(uHover) + sphereHighlight(point, uHover);
}

vec3 livingColor(Cell mother, Cell daughter, float daughterRadius, float motherness, float seam) {
  vec3 motherTint = vec3(0.0);
  vec3 daughterTint = vec3(0.0);
  if (motherness > 0.02) motherTint = cellTint(mother, uMotherRadius, vec2(0.0));
  if (motherness < 0.98) daughterTint = cellTint(daughter, daughterRadius, uLightSplit * vec2(3.7, 1.9));
  return mix(daughterTint, motherTint, motherness) + 0.6 * seam * mix(uCoreColor, STREAK_COLOR, 0.5);
}

// Cuts both halves flat just short of the plane between them, and gives the strength of the glowing seam there.
float pressTogether(vec2 position, inout Cell mother, inout Cell daughter) {
  if (uWall <= 0.0001) return 0.0;
  float along = dot(position - (uMotherCenter + uDaughterCenter) / 2.0, uAxis);
  float overlap = ramp(1.0, -1.0, max(mother.edgeDistance, daughter.edgeDistance));
  mother.edgeDistance = mix(mother.edgeDistance, smoothIntersect(mother.edgeDistance, HALF_GAP + along, 4.0), uWall);
  daughter.edgeDistance = mix(daughter.edgeDistance, smoothIntersect(daughter.edgeDistance, HALF_GAP - along, 4.0), uWall);
  return uWall * overlap * ramp(3.0, 0.3, abs(along));
}

float glowAround(float edgeDistance, Cell mother, float motherness) {
  // While the mother is the plain orb, her halo ends where the orb's own canvas ends it.
  float orbLimit = mix(1.0, canvasFade(length(mother.point)), uMotherOrbLikeness * motherness);
  float cellGlow = orbHalo(edgeDistance / uOrbPixelsPerUnit, uLevel, uHover) * orbLimit;
  float boxGlow = 0.3 * exp(-max(edgeDistance, 0.0) / 24.0);
  return mix(cellGlow, boxGlow, uGlass);
}

// Ends the glow well inside the canvas, so that its border never shows.
float regionFade(vec2 position) {
  vec2 toBorder = min(position - uRegionOrigin, uRegionOrigin + uRegionSize - position);
  return ramp(0.0, REGION_FADE, min(toBorder.x, toBorder.y));
}

void main() {
  vec2 position = vec2(gl_FragCoord.x, uResolution.y - gl_FragCoord.y) / uPixelRatio + uRegionOrigin;
  vec2 fromMother = position - uMotherCenter;
  vec2 fromDaughter = position - uDaughterCenter;
  float cellness = 1.0 - uGlass;
  float daughterRadius = min(uDaughterHalfSize.x, uDaughterHalfSize.y);
  float toDaughter = roundedBoxDistance(fromDaughter, uDaughterHalfSize, uDaughterCorner);

  Cell mother = wobblingCell(fromMother, uMotherRadius, length(fromMother) - uMotherRadius, 1.0);
  Cell daughter = wobblingCell(fromDaughter, daughterRadius, toDaughter, cellness);
  float seam = pressTogether(position, mother, daughter);

  // 1 inside the mother, 0 inside the daughter, soft across the waist.
  float motherness = ramp(-uMotherRadius, uMotherRadius, daughter.edgeDistance - mother.edgeDistance);
  float edgeDistance = smoothUnion(mother.edgeDistance, daughter.edgeDistance, uBlend);
  // As the real orb takes over, the mother fades and leaves the daughter with her whole glow.
  float bodyMask = coreMask(edgeDistance / uOrbPixelsPerUnit);
  float bodyAlpha = mix(coreMask(daughter.edgeDistance / uOrbPixelsPerUnit), bodyMask, uMotherPresence);
  vec2 designPoint = clamp(fromDaughter / max(2.0 * uDaughterHalfSize, 1.0) + 0.5, 0.0, 1.0) * DESIGN_SIZE;

  vec3 bodyColor = vec3(0.0);
  if (bodyAlpha > 0.0) {
    if (cellness > 0.001) bodyColor = livingColor(mother, daughter, daughterRadius, motherness * uMotherPresence, seam);
    if (uGlass > 0.0) bodyColor = mix(bodyColor, settledBoxColor(designPoint, daughter.edgeDistance), uGlass);
  }

  // Until the halves have parted they are one orb, and share the limit of its halo.
  float sharedGlow = glowAround(edgeDistance, mother, mix(1.0, motherness, uLightSplit));
  float glow = mix(glowAround(daughter.edgeDistance, mother, 0.0), sharedGlow, uMotherPresence);
  float glowAlpha = clamp01(max(glow, 1.2 * seam * cellness)) * (1.0 - bodyAlpha) * regionFade(position);
  vec3 glowColor = mix(mix(uHaloColor, SEAM_GLOW_COLOR, 0.6 * seam), brandGradient(designPoint), 0.6 * uGlass);

  float alpha = clamp01(bodyAlpha + glowAlpha);
  fragmentColor = vec4((bodyColor * bodyAlpha + glowColor * glowAlpha) / max(alpha, 0.001), alpha * uOpacity);
}
