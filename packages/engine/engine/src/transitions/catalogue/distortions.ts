/*
 * Builds the transitions that deform the pictures: a springy squash, stretches along an axis, a
 * bulging pull and a glitch of shifted bars. Most of them raise an envelope as the outgoing
 * picture leaves, change pictures near progress 0.5 where the deformation is strongest, and let it
 * fall as the incoming one settles. Taps along the motion are averaged as blur; the glitch takes
 * single samples instead.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import {
  defineFamily,
  defineTransition,
  type Direction,
  glslVector,
  STREAK_STRENGTH,
} from './definition.ts'

const STRETCH_AMOUNT = rangedProperty('uStretchAmount', 'Stretch Amount', 1, [0.5, 2, 0.01])

/**
 * The height falls from 1 to 0.02 at progress 0.5, then springs back a little past 1 before it
 * settles. It never reaches 0, which the division in `squashed` relies on. Each picture's moments
 * are clamped to its own half, so blur taps that cross 0.5 don't show the outgoing picture
 * springing back. Brightness falls with height, to 0.02 to the power 1.5 or about 0.003, so the
 * switch happens in near darkness.
 */
const springMotion = defineTransition({
  id: 'spring_motion',
  properties: [STREAK_STRENGTH],
  body: /* glsl */ `
float squashAt(float t) {
  if (t < 0.5) return mix(1.0, 0.02, power(t / 0.5, 2.4));
  float u = (t - 0.5) / 0.5;
  return 1.0 + 0.08 * sin(PI * u) - 0.98 * cube(1.0 - u);
}

vec4 squashed(bool incoming, vec2 uv, float t) {
  float squash = squashAt(t);
  float pivot = mix(0.5, 0.12, power(1.0 - clamp01(squash), 1.2));
  vec2 q = vec2(uv.x, (uv.y - pivot) / squash + 0.5);
  vec4 colour = pictureColor(incoming, safeUv(q));
  return vec4(colour.rgb * (isInside(q) ? power(clamp01(squash), 1.5) : 0.0), colour.a);
}

vec4 between(vec2 uv) {
  float amount = smoothstep(0.46, 0.54, progress);
  float jitter = pixelJitter();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 31; i++) {
    float t = progress + combPosition(i, 31, jitter) * 0.12 * uStreakStrength;
    sum += mix(squashed(false, uv, clamp(t, 0.0, 0.5)), squashed(true, uv, clamp(t, 0.5, 1.0)), amount);
  }
  return sum / 31.0;
}`,
})

/**
 * `AXIS * stretch + AXIS.yx` is the stretch along the axis and 1 across it, so the other side
 * keeps its size. At full envelope and amount 1 the stretch is 9. The streak is divided by it
 * because it is applied to picture positions, where one step covers nine times as much screen. The
 * two envelopes overlap from 0.46 to 0.54, exactly while the pictures dissolve, and the incoming
 * picture is at rest from 0.92.
 */
const stretches = defineFamily<Direction>(
  { stretch_horizontal: [1, 0], stretch_vertical: [0, 1] },
  [STRETCH_AMOUNT, STREAK_STRENGTH, rangedProperty('uSoftness', 'Softness', 0.2, [0, 1, 0.01])],
  (axis) => /* glsl */ `const vec2 AXIS = ${glslVector(axis)};

vec2 stretched(vec2 uv, float envelope, float along, float across) {
  float stretch = 1.0 + 8.0 * max(uStretchAmount, 0.0) * square(envelope);
  float streak = 0.3 * max(uStreakStrength, 0.0) * envelope / stretch;
  float softness = 0.04 * clamp01(uSoftness) * envelope;
  return 0.5 + (uv - 0.5) / (AXIS * stretch + AXIS.yx) + AXIS * streak * along + AXIS.yx * softness * across;
}

vec4 between(vec2 uv) {
  float leaving = easedPhase(0.0, 0.54, progress);
  float arriving = 1.0 - easedPhase(0.46, 0.92, progress);
  float swap = smoothstep(0.46, 0.54, progress);
  Average average = NO_TAPS;
  for (int i = 0; i < 31; i++) {
    float along = rayPosition(i, 31) - 0.5;
    float across = 2.0 * crossJitter(float(i)) - 1.0;
    vec4 colour = dissolvedMirrored(stretched(uv, leaving, along, across), stretched(uv, arriving, along, across), swap);
    addTap(average, colour, shutterWeight(along, 0.55));
  }
  return meanOf(average);
}`,
)

/**
 * Positions are pushed away from the centre, so the picture shrinks and mirrored copies surround
 * it: with amount 1 at full envelope the factor is 2.6 at the centre and 0.8875 * 2.6, about 2.31,
 * half a picture height out. The floor of 0.15 keeps far corners from folding through the centre
 * at high amounts. Streaks point outwards for the outgoing picture and inwards for the incoming
 * one. The centre has no outward direction, hence the test against dividing by a zero radius.
 */
const stretchPull = defineTransition({
  id: 'stretch_pull',
  properties: [STRETCH_AMOUNT, STREAK_STRENGTH],
  body: /* glsl */ `
vec2 pulled(vec2 q, float envelope) {
  float pull = max(uStretchAmount, 0.0) * envelope;
  vec2 d = turn(q - 0.5, 0.1 * envelope);
  vec2 heights = d * vec2(ratio, 1.0);
  return mirrorRepeat(0.5 + d * max(0.15, 1.0 - 0.45 * pull * dot(heights, heights)) * (1.0 + 1.6 * pull));
}

vec4 between(vec2 uv) {
  bool incoming = progress >= 0.5;
  float envelope = incoming ? 1.0 - easedPhase(0.5, 0.92, progress) : easedPhase(0.0, 0.5, progress);
  float radius = length(toHeights(uv));
  vec2 outwards = radius > 0.0 ? (uv - 0.5) / radius : vec2(0.0);
  float reach = 0.07 * max(uStreakStrength, 0.0) * envelope * smoothstep(0.25, 0.85, radius);
  vec2 streak = outwards * (incoming ? -reach : reach);
  vec2 fringe = envelope * vec2(0.005, 0.004);
  Average average = NO_TAPS;
  for (int i = 0; i < 31; i++) {
    float ray = rayPosition(i, 31);
    vec2 q = uv + streak * ray;
    vec4 colour = fringed(incoming, pulled(q + fringe, envelope), pulled(q, envelope), pulled(q - fringe, envelope));
    colour.rgb *= 1.0 - 0.15 * envelope * smoothstep(0.35, 0.9, length(toHeights(q)));
    addTap(average, colour, streakWeight(ray));
  }
  return meanOf(average);
}`,
})

/**
 * `uBlockSize` holds the number of bars, not their size. `barAt` walks down the bars' weights
 * until it passes the pixel's height, and the last bar takes what rounding leaves. Each bar
 * changes picture at its own moment between 0.35 and 0.7: bar 0 hashes to 0.309 and changes at
 * 0.35 + 0.35 * 0.309, about 0.458. The window of displacement opens earlier and closes later than
 * those moments. Settings have floors in the body, so an intensity of 0 acts as 0.08.
 */
const glitch = defineTransition({
  id: 'glitch',
  properties: [
    rangedProperty('uIntensity', 'Intensity', 0.12, [0, 0.35, 0.01]),
    rangedProperty('uBlockSize', 'Bar Count', 14, [4, 32, 1]),
    rangedProperty('uBarVariation', 'Bar Variation', 0.55, [0, 0.9, 0.01]),
    rangedProperty('uCameraMovement', 'Camera Movement', 0.16, [0, 0.5, 0.01]),
    rangedProperty('uColorGlitchStrength', 'Color Glitch', 0.45, [0, 1, 0.01]),
  ],
  body: /* glsl */ `
float barHash(float bar, float seed) { return fract((bar + seed) * 0.61803398875); }

float barWeight(int bar) {
  float variation = clamp(uBarVariation, 0.45, 0.9);
  return mix(1.0 - variation, 1.0 + variation, barHash(float(bar), 5.17));
}

float barAt(float y) {
  int count = int(clamp(floor(uBlockSize + 0.5), 4.0, 32.0));
  float total = 0.0;
  for (int bar = 0; bar < count; bar++) total += barWeight(bar);
  float rest = clamp(y, 0.0, 0.999) * total;
  for (int bar = 0; bar < count - 1; bar++) {
    rest -= barWeight(bar);
    if (rest < 0.0) return float(bar);
  }
  return float(count - 1);
}

vec4 between(vec2 uv) {
  float bar = barAt(uv.y);
  bool incoming = phase(0.35, 0.7, progress) >= barHash(bar, 0.5);
  float window = swell(0.27, 0.39, 0.66, 0.78, progress);
  float intensity = max(uIntensity, 0.08);
  float wave = sin(2.0 * PI * (progress + barHash(bar, 4.3))) * 0.35;
  float jump = (barHash(bar, 0.25) - 0.5 + wave) * intensity * window;

  float camera = max(uCameraMovement, 0.08);
  float kick = swell(0.31, 0.39, 0.39, 0.57, progress);
  vec2 shift = vec2(0.06 * kick, sin(8.0 * PI * progress) * 0.008 * window) * camera;
  vec2 q = safeUv(zoom(uv, 1.0 + camera * 0.35 * kick) + shift + vec2(jump, 0.0));

  float line = barHash(bar, 9.8) >= 0.62 ? window : 0.0;
  float tint = max(uColorGlitchStrength, 0.35) * line;
  vec2 fringe = vec2(intensity * 0.22 * tint, 0.0);
  vec4 colour = pictureColor(incoming, q);
  colour.r = mix(colour.r, pictureColor(incoming, safeUv(q + fringe)).r, line);
  colour.b = mix(colour.b, pictureColor(incoming, safeUv(q - fringe)).b, line);
  return colour + vec4(0.08, -0.02, 0.1, 0.0) * tint;
}`,
})

export const DISTORTIONS = [springMotion, ...stretches, stretchPull, glitch]
