uniform vec2 uResolution;
uniform float uTime;
uniform float uSwirlPhase;
uniform float uCoreRadius;
uniform float uLevel;
uniform float uListening;
uniform float uThinking;
uniform float uScale;
uniform float uSwell;
uniform float uHover;
uniform vec3 uCoreColor;
uniform vec3 uHaloColor;

// The arrow is too slim for a heart, which would leave it pale against a white window.
const float HEART_DEPTH = 0.22;

struct Body {
  float edgeDistance; // negative inside
  float depth; // from the middle to the edge
  float shade;
  float highlight;
  float presence;
};

Body sphereAt(vec2 point, float wobble) {
  float edge = uCoreRadius + wobble;
  return Body(length(point) - edge, edge, 1.0, sphereHighlight(point, uHover), 1.0);
}

Body formAt(vec2 point, float wobble) {
  float sphereWeight = uShapeWeights.x;
  float puffiness = clamp01(1.0 - sphereWeight);
  float liquid = drift(2.2 * point, uTime) * (0.03 + 0.09 * uShapeAgitation + 0.08 * uLevel);
  float edgeDistance = formDistance(point, uCoreRadius) - sphereWeight * wobble + (1.0 - sphereWeight) * liquid;
  float depth = formInradius(uCoreRadius + wobble);

  vec3 normal = puffyNormal(point, uCoreRadius, depth);
  vec3 light = normalize(vec3(-0.45, 0.55, 0.7));
  float shade = 0.72 + 0.48 * max(dot(normal, light), 0.0);
  float highlight = 0.3 * pow(max(reflect(-light, normal).z, 0.0), 22.0) * (1.0 + 0.6 * uHover);

  // The shoulders reach the canvas's border, and fade out before they would be cut by it.
  float shoulderFade = mix(1.0, ramp(-0.9, -0.62, point.y), puffiness * clamp01(uShapeWeights.z));
  return Body(
    edgeDistance,
    depth,
    mix(1.0, shade, puffiness),
    mix(sphereHighlight(point, uHover), highlight, puffiness),
    shoulderFade
  );
}

vec3 bodyColor(vec2 point, Body body) {
  vec3 light = orbLight(point, uTime, uSwirlPhase, uCoreColor, uHaloColor);
  light += centerAndRimLight(body.depth + body.edgeDistance, body.depth, uCoreColor);
  light = withInnerGlow(light, -body.edgeDistance / max(body.depth, HEART_DEPTH), uCoreColor, uHaloColor);
  light = light * hoverGain(uHover) * body.shade + body.highlight;
  // Fading shoulders melt into the halo: white, thinned over a dark desktop, would turn grey.
  return mix(uHaloColor, light, body.presence * body.presence);
}

float listeningRing(Body body) {
  float offset = 0.14 + 0.05 * sin(5.0 * uTime) + 0.08 * uLevel;
  return ramp(0.025, 0.0, abs(body.edgeDistance - offset)) * uListening * 0.75;
}

float thinkingSparks(vec2 point, Body body) {
  vec2 spark = (body.depth + 0.12) * vec2(cos(3.1 * uTime), sin(3.1 * uTime));
  return (exp(-38.0 * distance(point, spark)) + exp(-38.0 * distance(point, -spark))) * uThinking * 1.4;
}

void main() {
  vec2 point = (2.0 * gl_FragCoord.xy / uResolution - 1.0) / max(uScale * (1.0 + uSwell), 0.001);
  float wobble = edgeWobble(point, uTime, uLevel, uListening);
  Body body;
  if (uShapeActive > 0.5) body = formAt(point, wobble);
  else body = sphereAt(point, wobble);

  float mask = coreMask(body.edgeDistance) * body.presence;
  float accents = listeningRing(body) + thinkingSparks(point, body);
  float glow = clamp01(orbHalo(body.edgeDistance, uLevel, uHover) + accents) * (1.0 - mask) * canvasFade(length(point));
  vec3 glowColor = mix(uHaloColor, vec3(1.0), 0.35 * clamp01(accents));

  // Most of the canvas is halo, where the costly light inside is not needed.
  vec3 core = vec3(0.0);
  if (mask > 0.0) core = bodyColor(point, body) * mask;

  float alpha = clamp01(mask + glow);
  fragmentColor = vec4((core + glowColor * glow) / max(alpha, 0.001), alpha);
}
