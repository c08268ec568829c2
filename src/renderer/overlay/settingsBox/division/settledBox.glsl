// The open box's background, in points of its design: the picture that the page's own backdrop fades in over.
// DESIGN_SIZE and SIDEBAR_WIDTH are put in front of this file when the shader is built.

const vec3 VOID_COLOR = vec3(0.027, 0.031, 0.059);
const vec3 VIOLET = vec3(0.545, 0.424, 1.0);
const vec3 INDIGO = vec3(0.357, 0.486, 1.0);
const vec3 CYAN = vec3(0.247, 0.839, 0.961);
const vec3 WHITE = vec3(1.0);
const float DOT_SPACING = 22.0;

// The logistic curve stands in for the edge of a disc under a Gaussian blur.
float blurredDisc(vec2 point, vec2 center, float radius, float blur) {
  return 1.0 / (1.0 + exp(-1.702 * (radius - distance(point, center)) / blur));
}

// Violet in the top-left corner, cyan in the bottom-right.
vec3 brandGradient(vec2 point) {
  float along = 2.0 * clamp01((point.x + point.y) / (DESIGN_SIZE.x + DESIGN_SIZE.y));
  return along < 1.0 ? mix(VIOLET, INDIGO, along) : mix(INDIGO, CYAN, along - 1.0);
}

float dotGrid(vec2 point) {
  float dots = ramp(1.2, 0.6, length(mod(point, DOT_SPACING) - DOT_SPACING / 2.0));
  return dots * ramp(0.75, 0.3, length((point / DESIGN_SIZE - 0.5) * 1.414));
}

vec3 settledBoxColor(vec2 point, float edgeDistance) {
  vec3 color = VOID_COLOR;
  color = mix(color, VIOLET, 0.25 * blurredDisc(point, vec2(100.0, 100.0), 260.0, 120.0));
  color = mix(color, CYAN, 0.15 * blurredDisc(point, vec2(768.0, 532.0), 280.0, 130.0));
  color = mix(color, INDIGO, 0.2 * blurredDisc(point, vec2(497.0, 397.0), 190.0, 120.0));
  color = mix(color, WHITE, 0.015 * step(point.x, SIDEBAR_WIDTH));
  color = mix(color, WHITE, 0.06 * ramp(1.0, 0.0, abs(point.x - SIDEBAR_WIDTH + 0.5)));
  color = mix(color, WHITE, 0.35 * 0.18 * dotGrid(point));
  return mix(color, brandGradient(point), 0.55 * ramp(1.4, 0.2, abs(edgeDistance + 0.7)));
}
