// The dark bands of a swirl are duller than the halo around it, and on their own make a marble of it.
// This lights them from behind, with a hot heart in the middle. `depth` is 0 at the edge and 1 at the centre.
vec3 withInnerGlow(vec3 light, float depth, vec3 coreColor, vec3 haloColor) {
  float heart = ramp(0.0, 1.0, depth);
  vec3 backlight = 0.8 * ramp(-0.1, 0.35, depth) * haloColor * haloColor * haloColor;
  vec3 heartLight = 0.78 * heart * heart * mix(coreColor, vec3(1.0), 0.3);
  // It fills a share of the way to white, so that the bands still show where it is brightest.
  return light + max(1.0 - light, 0.0) * mix(backlight, vec3(1.0), heartLight);
}
