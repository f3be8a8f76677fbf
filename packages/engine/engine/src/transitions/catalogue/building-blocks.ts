/**
 * What the bodies share. Positions run from (0, 0) at the top left to (1, 1). The only noise is a
 * hash of the pixel's place, so that the preview and an export draw the same picture.
 */
export const BUILDING_BLOCKS = /* glsl */ `
const float PI = 3.14159265359;
const float TAU = 6.2831853;
const float DEGREE = 0.01745329252;
const float NEGLIGIBLE = 0.0001;

float clamp01(float x) { return clamp(x, 0.0, 1.0); }
vec2 safeUv(vec2 q) { return clamp(q, 0.0, 1.0); }
bool isInside(vec2 q) { return q == safeUv(q); }
float square(float x) { return x * x; }
float cube(float x) { return x * x * x; }
// pow is undefined for a base that rounding has taken below zero.
float power(float base, float exponent) { return pow(max(base, 0.0), exponent); }

float easeInOut(float v) { return v * v * (3.0 - 2.0 * v); }
float easeSpeed(float v) { return 6.0 * v * (1.0 - v); }
float smootherstep(float v) { return v * v * v * (v * (6.0 * v - 15.0) + 10.0); }
float phase(float start, float end, float t) { return clamp01((t - start) / (end - start)); }
float easedPhase(float start, float end, float t) { return smootherstep(phase(start, end, t)); }
// Rises between the first two moments and falls between the last two.
float swell(float a, float b, float c, float d, float t) {
  return smoothstep(a, b, t) * (1.0 - smoothstep(c, d, t));
}

float hash(vec2 v) {
  vec3 a = fract(v.xyx * 0.1031);
  a += dot(a, a.yzx + 33.33);
  return fract((a.x + a.y) * a.z);
}
float tapJitter(float i) { return hash(gl_FragCoord.xy + vec2(17.0, 31.0) * i); }
float crossJitter(float i) { return hash(gl_FragCoord.yx + vec2(47.0, 13.0) * i); }
float pixelJitter() { return hash(gl_FragCoord.xy); }
float discRotation() { return TAU * hash(1.7 * gl_FragCoord.xy + 0.31); }
float smoothNoise(float x, float seed) {
  return mix(hash(vec2(floor(x), seed)), hash(vec2(floor(x) + 1.0, seed)), easeInOut(fract(x)));
}
// A hand-held camera, -1 to 1 on both axes.
vec2 wobble(float x) { return 2.0 * (vec2(smoothNoise(x, 3.7), smoothNoise(x + 13.1, 9.2)) - 0.5); }

// A tap's place from 0 to 1, jittered for each tap.
float rayPosition(int i, int taps) { return (float(i) + tapJitter(float(i))) / float(taps); }
// A tap's place from -0.5 to 0.5, all taps of a pixel shifted alike.
float combPosition(int i, int taps, float jitter) { return (float(i) + jitter) / float(taps) - 0.5; }
// A tap of a golden-angle disc of radius 1.
vec2 discTap(int i, int taps, float jitter, float rotation) {
  float angle = 2.39996323 * float(i) + rotation;
  return vec2(cos(angle), sin(angle)) * sqrt((float(i) + jitter) / float(taps));
}
float streakWeight(float ray) { return 1.0 - 0.55 * ray; }
float shutterWeight(float centred, float falloff) { return 1.0 - abs(2.0 * centred) * falloff; }
float gaussian(vec2 tap, float sigma) { return exp(-dot(tap, tap) / (2.0 * sigma * sigma)); }

struct Average { vec4 sum; float weight; };
const Average NO_TAPS = Average(vec4(0.0), 0.0);
void addTap(inout Average average, vec4 colour, float weight) {
  average.sum += colour * weight;
  average.weight += weight;
}
vec4 meanOf(Average average) { return average.sum / average.weight; }

vec2 mirrorRepeat(vec2 q) { return 1.0 - abs(mod(q, 2.0) - 1.0); }
vec2 zoom(vec2 q, float scale) { return 0.5 + (q - 0.5) / scale; }
vec2 aspectVector() { return vec2(1.0 / max(ratio, 0.001), 1.0); }
// To and from offsets off the centre in picture heights, in which circles are round.
vec2 toHeights(vec2 q) { return (q - 0.5) * vec2(ratio, 1.0); }
vec2 fromHeights(vec2 d) { return d / vec2(ratio, 1.0) + 0.5; }
vec2 turn(vec2 d, float angle) {
  float c = cos(angle);
  float s = sin(angle);
  return vec2(d.x * c + d.y * s, -d.x * s + d.y * c);
}
vec2 longer(vec2 forward, vec2 backward) {
  return dot(forward, forward) > dot(backward, backward) ? forward : backward;
}
float luminance(vec3 rgb) { return dot(rgb, vec3(0.299, 0.587, 0.114)); }

vec4 pictureColor(bool incoming, vec2 q) { return incoming ? getToColor(q) : getFromColor(q); }
// Reads only the pictures that show.
vec4 dissolved(vec2 outgoing, vec2 incoming, float amount) {
  if (amount <= 0.0) return getFromColor(outgoing);
  if (amount >= 1.0) return getToColor(incoming);
  return mix(getFromColor(outgoing), getToColor(incoming), amount);
}
vec4 dissolvedMirrored(vec2 outgoing, vec2 incoming, float amount) {
  return dissolved(mirrorRepeat(outgoing), mirrorRepeat(incoming), amount);
}
// Each colour channel from a place of its own.
vec4 fringed(bool incoming, vec2 red, vec2 green, vec2 blue) {
  vec4 colour = pictureColor(incoming, green);
  return vec4(pictureColor(incoming, red).r, colour.g, pictureColor(incoming, blue).b, colour.a);
}
`
