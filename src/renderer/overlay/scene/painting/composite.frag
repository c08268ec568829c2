// Tones the lit model and inks it: a dark line around the silhouette and along creases, and a faint light band
// outside that line so that it still reads on a black desktop.

uniform sampler2D sceneColor; // linear light, premultiplied by coverage
uniform sampler2D sceneDepth;
uniform vec2 texel;
uniform float radius;
uniform float near;
uniform float far;
uniform vec3 lineColor;
uniform float lineOpacity;
uniform vec3 haloColor;
uniform float haloOpacity;

varying vec2 point;

const int directionCount = 12;
const float cos30 = 0.8660254;
const vec2 directions[directionCount] = vec2[](
  vec2(1.0, 0.0), vec2(cos30, 0.5), vec2(0.5, cos30), vec2(0.0, 1.0), vec2(-0.5, cos30), vec2(-cos30, 0.5),
  vec2(-1.0, 0.0), vec2(-cos30, -0.5), vec2(-0.5, -cos30), vec2(0.0, -1.0), vec2(0.5, -cos30), vec2(cos30, -0.5)
);
// The halo is sampled between the directions of the line.
const mat2 haloTurn = mat2(cos(0.26), sin(0.26), -sin(0.26), cos(0.26));
const float minimumCoverage = 0.002;

vec3 filmic(vec3 light) {
  return clamp(light * (2.51 * light + 0.03) / (light * (2.43 * light + 0.59) + 0.14), 0.0, 1.0);
}

// The filmic curve washes out bright colours.
vec3 resaturate(vec3 color) {
  float luminance = dot(color, vec3(0.2126, 0.7152, 0.0722));
  return clamp(luminance + 1.14 * (color - luminance), 0.0, 1.0);
}

vec3 encodeSrgb(vec3 color) {
  return mix(12.92 * color, 1.055 * pow(color, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, color));
}

// Where only a glow falls there is colour without coverage, and it is handed on as added light.
vec3 tone(vec4 lit) {
  float coverage = lit.a > minimumCoverage ? lit.a : 1.0;
  return encodeSrgb(resaturate(filmic(0.95 * lit.rgb / coverage))) * coverage;
}

float solidAt(vec2 place) {
  return smoothstep(0.12, 0.4, textureLod(sceneColor, place, 0.0).a);
}

float distanceAt(vec2 place) {
  float depth = 2.0 * textureLod(sceneDepth, place, 0.0).r - 1.0;
  return 2.0 * near * far / (far + near - depth * (far - near));
}

void main() {
  vec4 lit = texture2D(sceneColor, point);
  float solid = solidAt(point);
  float here = distanceAt(point);

  float outer = 0.0;
  float inner = 0.0;
  float halo = 0.0;
  for (int direction = 0; direction < directionCount; direction++) {
    vec2 offset = directions[direction] * texel * radius;
    float beside = solidAt(point + offset);
    outer = max(outer, beside * (1.0 - solid));
    if (solid > 0.0) {
      float stepToward = (here - distanceAt(point + 0.6 * offset)) / max(here, 0.0001);
      inner = max(inner, solid * beside * smoothstep(0.012, 0.03, stepToward));
    }
    if (haloOpacity > 0.0) halo = max(halo, solidAt(point + 2.1 * (haloTurn * directions[direction]) * texel * radius));
  }
  halo *= (1.0 - solid) * (1.0 - outer) * haloOpacity;

  float line = max(outer, 0.85 * inner) * lineOpacity;
  vec4 inked = vec4(mix(tone(lit), lineColor, line), max(lit.a, line));
  gl_FragColor = inked + vec4(haloColor, 1.0) * halo * (1.0 - inked.a);
  // What is painted afterwards must still pass behind the model.
  gl_FragDepth = texture2D(sceneDepth, point).r;
}
