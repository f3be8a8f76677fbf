/*
 * Builds the transitions in which pictures travel across the frame: pushes, slides, wipes, whips,
 * swipes and a roll. Apart from the roll, they come in families whose members share one body and
 * differ only in the `DIRECTION` constant put before it. A pixel finds its source by stepping back
 * against that direction. Many bodies define `colourAt` for a moment and let the shared shutter
 * average it around the current progress; others blur with loops of their own.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import {
  defineFamily,
  defineTransition,
  type Direction,
  glslVector,
  INTENSITY,
  STREAK_STRENGTH,
  zoomAmount,
} from './definition.ts'

/**
 * Positions grow downwards, so down is positive y.
 */
const DOWN: Direction = [0, 1]
const LEFT: Direction = [-1, 0]
const RIGHT: Direction = [1, 0]
const UP: Direction = [0, -1]

/**
 * The keys become the transitions' ids and, through them, their displayed names.
 */
const fourWays = (family: string): Record<string, Direction> => ({
  [`${family}_down`]: DOWN,
  [`${family}_left`]: LEFT,
  [`${family}_right`]: RIGHT,
  [`${family}_up`]: UP,
})

/** The body finds the way that things move on screen in `DIRECTION`. */
const travelling = (body: string) => (direction: Direction) =>
  `const vec2 DIRECTION = ${glslVector(direction)};\n${body}`

/**
 * The setting is relative: each family multiplies it by a shutter width of its own, so equal
 * values don't blur equally.
 */
const blurIntensity = (defaultValue: number) =>
  rangedProperty('uBlurIntensity', 'Blur Intensity', defaultValue, [0, 1, 0.01])

/**
 * The incoming picture is attached behind the outgoing one. Moving right with a travel of 0.3, a
 * pixel at x = 0.2 looks at -0.1, which is outside, and so reads the incoming picture at 0.9.
 * Travel has to stay between 0 and 1, since past that the clamp would smear the edge.
 */
const JOINED_STRIP = /* glsl */ `
vec4 strip(vec2 uv, float travel) {
  vec2 k = uv - DIRECTION * travel;
  return isInside(k) ? getFromColor(k) : getToColor(safeUv(k + DIRECTION));
}`

/** Averages `colourAt(uv, t)` over a window of progress, as an open shutter does. */
const shutter = (taps: number): string => /* glsl */ `
vec4 exposed(vec2 uv, float width, vec2 streak) {
  Average average = NO_TAPS;
  for (int i = 0; i < ${taps}; i++) {
    float c = rayPosition(i, ${taps}) - 0.5;
    addTap(average, colourAt(uv + streak * c, clamp01(progress + c * width)), shutterWeight(c, 0.35));
  }
  return meanOf(average);
}`

/**
 * `easeSpeed` is the slope of `easeInOut`, so the blur matches the speed and is 0 at both ends. At
 * its peak it spans 1.5 * 0.045 = 0.0675 of the picture.
 */
const pushes = defineFamily(
  fourWays('push'),
  [rangedProperty('uMotionBlur', 'Motion Blur', 0.045, [0, 0.12, 0.005])],
  travelling(/* glsl */ `${JOINED_STRIP}

vec4 between(vec2 uv) {
  float span = max(uMotionBlur, 0.0) * easeSpeed(progress);
  Average average = NO_TAPS;
  for (int i = 0; i <= 10; i++) {
    float c = float(i) / 10.0 - 0.5;
    addTap(average, strip(uv, clamp01(easeInOut(progress) + c * span)), shutterWeight(c, 0.65));
  }
  return meanOf(average);
}`),
)

/**
 * Three frames pass by: the outgoing picture, a mirrored one and the incoming one, so the travel
 * is 2. `along` is 0 where the outgoing picture ends and -1 where the incoming one starts,
 * whichever the direction. The middle frame changes its picture at progress 0.5, when it fills the
 * screen; it tests `progress` rather than `t` so that all taps agree.
 */
const mirrorPushes = defineFamily(
  fourWays('mirror_push'),
  [blurIntensity(0.35)],
  travelling(/* glsl */ `
vec4 colourAt(vec2 uv, float t) {
  vec2 k = uv - DIRECTION * 2.0 * smootherstep(t);
  float along = dot(k, DIRECTION) + max(-DIRECTION.x, 0.0) + max(-DIRECTION.y, 0.0);
  if (along >= 0.0) return getFromColor(safeUv(k));
  if (along >= -1.0) return pictureColor(progress >= 0.5, safeUv(k - 2.0 * along * DIRECTION));
  return getToColor(safeUv(k + 2.0 * DIRECTION));
}
${shutter(21)}

vec4 between(vec2 uv) { return exposed(uv, max(uBlurIntensity, 0.0) * 0.0375, vec2(0.0)); }`),
)

/**
 * The incoming picture overshoots to 1.1, falls back to 0.97 and rests at 1. Each swing must start
 * where the one before ended, or the picture jumps. At 1.1 it has left a strip of a tenth behind
 * it, where the outgoing picture shows again. Speed is the slope of the place, so the blur fades
 * to nothing at each turning point.
 */
const slideOvers = defineFamily(
  fourWays('slide_over'),
  [rangedProperty('uMotionBlur', 'Motion Blur', 0.06, [0, 0.4, 0.01])],
  travelling(/* glsl */ `
// Place (x) and speed (y) within one swing of the spring.
vec2 swing(float start, float end, float first, float last) {
  float t = phase(start, end, progress);
  return vec2(mix(first, last, easeInOut(t)), abs(last - first) * easeSpeed(t) / (end - start));
}

vec4 between(vec2 uv) {
  vec2 spring = progress < 0.4 ? swing(0.0, 0.4, 0.0, 1.1)
    : progress < 0.82 ? swing(0.4, 0.82, 1.1, 0.97)
    : swing(0.82, 1.0, 0.97, 1.0);
  float span = max(uMotionBlur, 0.0) * spring.y;
  vec4 beneath = getFromColor(uv);
  Average average = NO_TAPS;
  for (int i = 0; i <= 30; i++) {
    float c = float(i) / 30.0 - 0.5;
    vec2 k = uv + (1.0 - (spring.x + c * span)) * DIRECTION;
    addTap(average, isInside(k) ? getToColor(k) : beneath, shutterWeight(c, 0.35));
  }
  return meanOf(average);
}`),
)

/**
 * The edge starts and ends half a picture plus `reach` from the centre, so the soft band lies
 * wholly outside at both ends. `NEGLIGIBLE` keeps the band from having no width, for which
 * smoothstep is undefined. Only pixels within the band pay for the 81 blurred taps.
 */
const softWipes = defineFamily(
  fourWays('soft_wipe'),
  [rangedProperty('uSoftness', 'Softness', 0.3, [0, 1, 0.01])],
  travelling(/* glsl */ `
vec4 between(vec2 uv) {
  float reach = max(clamp01(uSoftness), NEGLIGIBLE) * 0.5;
  float pastEdge = dot(uv - 0.5, DIRECTION) - mix(-0.5 - reach, 0.5 + reach, progress);
  float reveal = 1.0 - smoothstep(-reach, reach, pastEdge);
  float nearness = 1.0 - smoothstep(0.0, reach, abs(pastEdge));
  if (nearness <= 0.0) return dissolved(uv, uv, reveal);
  vec2 across = vec2(-DIRECTION.y, DIRECTION.x);
  Average average = NO_TAPS;
  for (int y = -4; y <= 4; y++) {
    for (int x = -4; x <= 4; x++) {
      vec2 tap = vec2(x, y) / 4.0;
      vec2 k = safeUv(uv + (DIRECTION * tap.x * 0.06 + across * tap.y * 0.035) * nearness);
      addTap(average, dissolved(k, k, reveal), gaussian(tap, 0.5));
    }
  }
  return meanOf(average);
}`),
)

/**
 * Easing twice packs the travel into the middle: at progress 0.25 the first easing gives about
 * 0.10 and the second about 0.01.
 */
const whips = defineFamily(
  fourWays('whip'),
  [blurIntensity(0.13)],
  travelling(/* glsl */ `${JOINED_STRIP}

vec4 colourAt(vec2 uv, float t) { return strip(uv, smootherstep(smootherstep(t))); }
${shutter(41)}

vec4 between(vec2 uv) { return exposed(uv, max(uBlurIntensity, 0.0) * 0.3, vec2(0.0)); }`),
)

// Sideways swipes travel against their names: saved projects were cut to these pictures.
const fastSwipes = defineFamily(
  { fast_swipe_left: RIGHT, fast_swipe_right: LEFT },
  [blurIntensity(0.7), zoomAmount(0.15, [0, 0.35, 0.01])],
  travelling(/* glsl */ `
vec4 colourAt(vec2 uv, float t) {
  float launch = max(t / 0.4, 0.0);
  vec2 outgoing = zoom(
    uv - DIRECTION * 0.72 * cube(launch),
    1.0 + clamp(uZoomAmount, 0.0, 0.35) * smootherstep(clamp01(launch)));
  vec2 incoming = zoom(
    uv + DIRECTION * 0.72 * square(cube(1.0 - phase(0.34, 1.0, t))),
    1.0 + 0.1 * power(1.0 - phase(0.4, 1.0, t), 1.5));
  return dissolvedMirrored(outgoing, incoming, easedPhase(0.36, 0.45, t));
}
${shutter(41)}

vec4 between(vec2 uv) {
  float flight = easedPhase(0.0, 0.34, progress) * (1.0 - easedPhase(0.4, 0.6, progress));
  float width = 0.24 * flight + 0.025 * cube(1.0 - phase(0.4, 1.0, progress));
  return exposed(uv, max(uBlurIntensity, 0.0) * width, vec2(0.0));
}`),
)

/**
 * `zoom_swipe` and `zoom_swipe_down` draw the same picture under two ids. The outgoing picture
 * speeds up from 0.32 and the incoming one brakes until 0.8, with the dissolve from 0.52 to 0.6
 * hidden in the blur between them. Positions are mirrored along the travel but clamped across it.
 * An intensity of 0 removes motion, zoom and blur and leaves just that short dissolve.
 */
const zoomSwipes = defineFamily(
  {
    zoom_swipe: DOWN,
    zoom_swipe_left: RIGHT,
    zoom_swipe_right: LEFT,
    zoom_swipe_up: UP,
    zoom_swipe_down: DOWN,
  },
  [INTENSITY],
  travelling(/* glsl */ `
vec2 mirroredAlongTravel(vec2 q) { return mix(safeUv(q), mirrorRepeat(q), abs(DIRECTION)); }

vec4 colourAt(vec2 uv, float t) {
  float intensity = clamp01(uIntensity);
  float launch = max((t - 0.32) / (0.62 - 0.32), 0.0);
  vec2 outgoing = zoom(
    uv - DIRECTION * 0.9 * intensity * square(launch),
    1.0 + intensity * (0.18 * easedPhase(0.0, 0.32, t) + 0.32 * smootherstep(clamp01(launch))));
  vec2 incoming = zoom(
    uv + DIRECTION * 0.9 * intensity * square(cube(1.0 - phase(0.5, 0.8, t))),
    1.0 + 0.25 * intensity * power(1.0 - phase(0.5, 0.92, t), 1.5));
  return dissolved(mirroredAlongTravel(outgoing), mirroredAlongTravel(incoming), easedPhase(0.52, 0.6, t));
}
${shutter(41)}

vec4 between(vec2 uv) {
  float intensity = clamp01(uIntensity);
  float flight = easedPhase(0.34, 0.5, progress) * (1.0 - easedPhase(0.62, 0.8, progress));
  float width = 0.2 * flight + 0.025 * cube(1.0 - phase(0.62, 1.0, progress));
  float streak = 1.4 * easedPhase(0.3, 0.44, progress) * (1.0 - easedPhase(0.62, 0.78, progress));
  return exposed(uv, intensity * width, abs(DIRECTION) * intensity * streak);
}`),
)

/**
 * Rows of the two pictures alternate and five of them roll past. The count must be odd: the roll
 * ends in row -5, and mod(-5, 2) = 1 selects the incoming picture. `speed` is the derivative of
 * the scroll, its 10.8 being 6 * 1.8, and `TOP_SPEED` is its maximum, reached near progress 0.25.
 * Changing the row count or the exponent means working out both again.
 */
const roll = defineTransition({
  id: 'roll',
  properties: [STREAK_STRENGTH],
  body: /* glsl */ `
const float TOP_SPEED = 10.332083;

vec4 between(vec2 uv) {
  float s = 1.0 - power(1.0 - progress, 1.8);
  float speed = 5.0 * 10.8 * s * (1.0 - s) * power(1.0 - progress, 0.8);
  float streak = 0.55 * max(uStreakStrength, 0.0) * speed / TOP_SPEED;
  float jitter = pixelJitter();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 31; i++) {
    float y = uv.y - 5.0 * easeInOut(s) + combPosition(i, 31, jitter) * streak;
    sum += pictureColor(mod(floor(y), 2.0) >= 0.5, vec2(uv.x, fract(y)));
  }
  return sum / 31.0;
}`,
})

export const MOVES = [
  ...pushes,
  ...mirrorPushes,
  ...slideOvers,
  ...softWipes,
  ...whips,
  ...fastSwipes,
  ...zoomSwipes,
  roll,
]
