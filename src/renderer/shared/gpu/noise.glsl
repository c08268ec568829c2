float hash(vec2 cell) {
  return fract(sin(dot(cell, vec2(127.1, 311.7))) * 43758.5453);
}

float noise(vec2 point) {
  vec2 cell = floor(point);
  vec2 inside = fract(point);
  vec2 weight = inside * inside * (3.0 - 2.0 * inside);
  return mix(
    mix(hash(cell), hash(cell + vec2(1.0, 0.0)), weight.x),
    mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0, 1.0)), weight.x),
    weight.y
  );
}

float fbm(vec2 point, int octaves) {
  float total = 0.0;
  float amplitude = 0.5;
  for (int octave = 0; octave < octaves; octave++) {
    total += amplitude * noise(point);
    point *= 2.03;
    amplitude *= 0.5;
  }
  return total;
}
