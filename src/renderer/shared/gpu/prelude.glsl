#version 300 es
precision highp float;

out vec4 fragmentColor;

const float PI = 3.14159265;

float clamp01(float value) {
  return clamp(value, 0.0, 1.0);
}

// A Hermite step that may fall as well as rise: the built-in smoothstep is undefined for reversed edges.
float ramp(float from, float to, float value) {
  float share = clamp01((value - from) / (to - from));
  return share * share * (3.0 - 2.0 * share);
}

float smoothUnion(float a, float b, float softness) {
  if (softness <= 0.0001) return min(a, b);
  float overlap = max(softness - abs(a - b), 0.0) / softness;
  return min(a, b) - overlap * overlap * softness / 4.0;
}

float roundedBoxDistance(vec2 point, vec2 halfSize, float corner) {
  vec2 excess = abs(point) - halfSize + corner;
  return length(max(excess, 0.0)) + min(max(excess.x, excess.y), 0.0) - corner;
}
