// The orb's three forms as signed distances (negative inside), and the blend between them.

uniform float uShapeActive;
uniform vec3 uShapeWeights; // sphere, cursor, head
uniform float uShapeAgitation;
uniform float uCursorAngle;
uniform vec2 uCursorPolygon[4];

const float cursorInradius = 0.0877;
const float headInradius = 0.24;

// Approximate, but exact along both axes.
float ellipseDistance(vec2 point, vec2 radii) {
  return (length(point / radii) - 1.0) * min(radii.x, radii.y);
}

float cursorDistance(vec2 unturned) {
  float cosine = cos(uCursorAngle);
  float sine = sin(uCursorAngle);
  vec2 point = mat2(cosine, -sine, sine, cosine) * unturned;

  float nearest = 1000.0;
  bool isInside = false;
  for (int index = 0; index < 4; index++) {
    vec2 from = uCursorPolygon[(index + 3) % 4];
    vec2 to = uCursorPolygon[index];
    vec2 edge = to - from;
    vec2 offset = point - from;
    nearest = min(nearest, length(offset - edge * clamp01(dot(offset, edge) / dot(edge, edge))));
    if ((from.y > point.y) != (to.y > point.y) && offset.x < edge.x * offset.y / edge.y) isInside = !isInside;
  }
  return (isInside ? -nearest : nearest) - 0.015;
}

float headDistance(vec2 point) {
  float cranium = distance(point, vec2(0.0, 0.11)) - 0.235;
  float jaw = ellipseDistance(point - vec2(0.0, -0.07), vec2(0.18, 0.245));
  float cheeks = ellipseDistance(vec2(abs(point.x), point.y) - vec2(0.09, -0.04), vec2(0.115, 0.13));
  float neck = roundedBoxDistance(point - vec2(0.0, -0.37), vec2(0.1), 0.06);
  float shoulders = ellipseDistance(point - vec2(0.0, -0.74), vec2(0.52, 0.27));

  float face = smoothUnion(smoothUnion(cranium, jaw, 0.16), cheeks, 0.08);
  return smoothUnion(smoothUnion(face, neck, 0.09), shoulders, 0.14);
}

float formDistance(vec2 point, float sphereRadius) {
  float blended = uShapeWeights.x * (length(point) - sphereRadius);
  if (abs(uShapeWeights.y) > 0.0001) blended += uShapeWeights.y * cursorDistance(point);
  if (abs(uShapeWeights.z) > 0.0001) blended += uShapeWeights.z * headDistance(point);
  // Fattened in mid-morph, so that narrow parts do not break into islands.
  return blended - 0.07 * uShapeAgitation;
}

float formInradius(float sphereRadius) {
  return max(dot(uShapeWeights, vec3(sphereRadius, cursorInradius, headInradius)), 0.05);
}

float domeHeight(vec2 point, float sphereRadius, float inradius) {
  float shallowness = 1.0 - clamp01(-formDistance(point, sphereRadius) / inradius);
  return sqrt(1.0 - shallowness * shallowness);
}

// The normal of the flat form as if it were inflated. The wide spacing smooths it across the neck and the arrow's tail.
vec3 puffyNormal(vec2 point, float sphereRadius, float inradius) {
  const vec2 reach = vec2(0.03, 0.0);
  vec2 slope = vec2(
    domeHeight(point + reach.xy, sphereRadius, inradius) - domeHeight(point - reach.xy, sphereRadius, inradius),
    domeHeight(point + reach.yx, sphereRadius, inradius) - domeHeight(point - reach.yx, sphereRadius, inradius)
  ) / (2.0 * reach.x);
  return normalize(vec3(-0.5 * inradius * slope, 1.0));
}
