/*
 * Builds the GLSL bodies of the zooming transitions. Each body defines `between`, which turns
 * `progress` into timing curves, places the outgoing and incoming pictures with them, and averages
 * many taps whose colours mix both by a swap amount. Variants share one template through
 * `defineFamily`, which gets their differing constants, expressions or sign; the rest pass fixed
 * text to `defineTransition`. The bodies use helpers such as `zoom` and `addTap` without declaring
 * them, so these must be in scope where a body is compiled.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import {
  defineFamily,
  defineTransition,
  glslFloat,
  INTENSITY,
  STREAK_STRENGTH,
  zoomAmount,
} from './definition.ts'

/**
 * Keys become GLSL constant names, so they must be valid identifiers, and both variants need the
 * same nine keys because the shared body reads them all.
 */
const constantsOf = (constants: Record<string, number>): string =>
  Object.entries(constants)
    .map(([name, value]) => `const float ${name} = ${glslFloat(value)};`)
    .join('\n')

/**
 * At full intensity `blur_zoom_in` takes the outgoing picture from scale 1 to 1.8 by progress 0.6
 * and the incoming one from 0.87 to 1 between 0.55 and 0.84. Intensity 0 holds the scales at 1 and
 * the radius at 0, which ends in the single-sample return. `EASE_OUT` is a switch, 0 or 1, between
 * two arrival curves. `9 * y + x` differs for each of the 81 taps, so each gets its own jitter.
 */
const blurZooms = defineFamily(
  {
    blur_zoom_in: {
      FINAL_SCALE: 1.8,
      PRE_ZOOM: 0,
      ARRIVAL_SCALE: 0.87,
      SWAP_START: 0.55,
      SWAP_END: 0.6,
      BLUR_START: 0.24,
      BLUR_END: 0.7,
      ZOOM_END: 0.84,
      EASE_OUT: 0,
    },
    blur_zoom_out: {
      FINAL_SCALE: 0.85,
      PRE_ZOOM: 0.05,
      ARRIVAL_SCALE: 1.4,
      SWAP_START: 0.24,
      SWAP_END: 0.3,
      BLUR_START: 0.08,
      BLUR_END: 0.48,
      ZOOM_END: 0.76,
      EASE_OUT: 1,
    },
  },
  [INTENSITY],
  (constants) => /* glsl */ `${constantsOf(constants)}

vec4 between(vec2 uv) {
  float intensity = clamp01(uIntensity);
  float leaving = phase(0.0, SWAP_END, progress);
  float preZoom = 1.0 + PRE_ZOOM * smoothstep(0.0, 0.5, leaving);
  vec2 outgoing = zoom(uv, mix(1.0, mix(preZoom, FINAL_SCALE, cube(smootherstep(leaving))), intensity));
  float arriving = phase(SWAP_START, ZOOM_END, progress);
  float settled = mix(smootherstep(arriving), 1.0 - cube(1.0 - arriving), EASE_OUT);
  vec2 incoming = zoom(uv, mix(1.0, mix(ARRIVAL_SCALE, 1.0, settled), intensity));
  float swap = easedPhase(SWAP_START, SWAP_END, progress);
  float radius = 0.035 * intensity *
    mix(easedPhase(BLUR_START, SWAP_START, progress), 1.0 - easedPhase(SWAP_END, BLUR_END, progress), swap);
  if (radius < NEGLIGIBLE) return dissolvedMirrored(outgoing, incoming, swap);

  Average average = NO_TAPS;
  for (int y = -4; y <= 4; y++) {
    for (int x = -4; x <= 4; x++) {
      float tap = float(9 * y + x);
      vec2 jitter = vec2(tapJitter(tap), crossJitter(tap)) - 0.5;
      vec2 offset = (vec2(x, y) + 0.9 * jitter) * aspectVector() * radius / 4.0;
      addTap(average, dissolvedMirrored(outgoing + offset, incoming + offset, swap), gaussian(vec2(x, y), 2.4));
    }
  }
  return meanOf(average);
}`,
)

/** The effect builds up on the outgoing picture (x) and dies down on the incoming one (y). */
const STREAK_TIMING = /* glsl */ `
vec2 envelopes() {
  return vec2(easedPhase(0.0, 0.575, progress), 1.0 - easedPhase(0.425, 0.92, progress));
}
float swapAmount() { return phase(0.425, 0.575, progress); }`

/**
 * With a zoom amount of 2 at progress 0.5, `cross_zoom` shows both pictures at scale 2, while
 * `zoom_blur` has the outgoing at 2^0.5 = 1.41 and the incoming at 2^-0.5 = 0.71. Both incoming
 * exponents end at 0, so that picture lands at scale 1. The operator is spliced in as text and
 * sets whether incoming rays run to larger or smaller scales.
 */
const streakedZooms = defineFamily(
  {
    cross_zoom: { exponents: 'vec2(progress, 1.0 - progress) / 0.5', incomingStreak: '*' },
    zoom_blur: { exponents: 'vec2(progress, progress - 1.0)', incomingStreak: '/' },
  },
  [zoomAmount(2, [1, 8, 0.1]), STREAK_STRENGTH],
  ({ exponents, incomingStreak }) => /* glsl */ `${STREAK_TIMING}

vec4 between(vec2 uv) {
  vec2 streaks = uStreakStrength * envelopes();
  vec2 scales = pow(vec2(max(uZoomAmount, 1.001)), ${exponents});
  float swap = swapAmount();
  if (mix(streaks.x, streaks.y, swap) < NEGLIGIBLE) {
    return dissolvedMirrored(zoom(uv, scales.x), zoom(uv, scales.y), swap);
  }
  Average average = NO_TAPS;
  for (int i = 0; i < 31; i++) {
    float ray = rayPosition(i, 31);
    vec2 outgoing = zoom(uv, scales.x * (1.0 + streaks.x * ray));
    vec2 incoming = zoom(uv, scales.y ${incomingStreak} (1.0 + streaks.y * ray));
    addTap(average, dissolvedMirrored(outgoing, incoming, swap), streakWeight(ray));
  }
  return meanOf(average);
}`,
)

/**
 * The two pictures are smeared in opposite turning directions. The turn is done in units of
 * picture height, since equal steps in u and v are unequal lengths on a wide picture. The early
 * return weighs each envelope by its picture's share of the swap, so a streak on a picture that
 * doesn't show costs no taps.
 */
const radialBlur = defineTransition({
  id: 'radial_blur',
  properties: [rangedProperty('uSpinAmount', 'Spin Amount', 1, [0, 2, 0.01])],
  body: /* glsl */ `${STREAK_TIMING}

vec4 between(vec2 uv) {
  vec2 e = envelopes();
  float swap = swapAmount();
  float arc = 3.0 * uSpinAmount;
  if (arc < NEGLIGIBLE || max(e.x * (1.0 - swap), e.y * swap) < NEGLIGIBLE) return dissolved(uv, uv, swap);
  vec2 d = toHeights(uv);
  Average average = NO_TAPS;
  for (int i = 0; i < 31; i++) {
    float ray = rayPosition(i, 31);
    vec2 outgoing = fromHeights(turn(d, arc * e.x * ray));
    vec2 incoming = fromHeights(turn(d, -arc * e.y * ray));
    addTap(average, dissolvedMirrored(outgoing, incoming, swap), streakWeight(ray));
  }
  return meanOf(average);
}`,
})

/**
 * The scroll ends two whole picture heights away. Mirrored repetition has a period of 2, so 0.3 +
 * 2 reads the same row as 0.3 and the incoming picture arrives upright and in place. The bulge
 * grows with the squared distance from the centre, and `spread` separates the three positions
 * given to `fringed`. A picture whose swap share is 0 isn't sampled.
 */
const lenses = defineFamily(
  { lens_up: 1, lens_down: -1 },
  [zoomAmount(1.5, [1, 3, 0.1]), STREAK_STRENGTH],
  (sign) => /* glsl */ `${STREAK_TIMING}
const float SIGN = ${glslFloat(sign)};

vec4 throughLens(bool incoming, vec2 uv, float scale, float envelope, float scroll) {
  vec2 d = toHeights(uv);
  vec2 bulged = (uv - 0.5) * (1.0 + 1.2 * envelope * dot(d, d)) / scale;
  vec2 centre = vec2(0.5, 0.5 + scroll);
  float spread = 0.06 * envelope;
  return fringed(incoming,
    mirrorRepeat(centre + bulged / (1.0 + spread)),
    mirrorRepeat(centre + bulged),
    mirrorRepeat(centre + bulged / (1.0 - spread)));
}

vec4 between(vec2 uv) {
  vec2 e = envelopes();
  vec2 scales = pow(vec2(max(uZoomAmount, 1.0)), e);
  vec2 smears = SIGN * max(uStreakStrength, 0.0) * e * 0.25;
  float travel = SIGN * 2.0 * easeInOut(progress);
  float swap = swapAmount();
  Average average = NO_TAPS;
  for (int i = 0; i < 31; i++) {
    float ray = rayPosition(i, 31);
    vec4 colour = vec4(0.0);
    if (swap < 1.0) colour += (1.0 - swap) * throughLens(false, uv, scales.x, e.x, travel + smears.x * ray);
    if (swap > 0.0) colour += swap * throughLens(true, uv, scales.y, e.y, travel - smears.y * ray);
    addTap(average, colour, streakWeight(ray));
  }
  return meanOf(average);
}`,
)

/**
 * At 0.32 all three curves are 0, and at 0.8 `punch` and `flash` are back to 0 with `cut` at 1, so
 * `ends` meets the plain pictures. The cut runs from 0.56 to 0.62, around the flash's peak at
 * 0.585. Light grows with brightness: at that peak, with intensity 1, the centre gains 0.01 where
 * luma is 0 and 1.235 where it is 0.5.
 */
const zoomFlash = defineTransition({
  id: 'zoom_flash',
  properties: [
    rangedProperty('uZoomStrength', 'Zoom Strength', 0.35, [0, 1, 0.01]),
    rangedProperty('uFlashIntensity', 'Flash Intensity', 1, [0, 1.5, 0.01]),
  ],
  ends: [0.32, 0.8],
  body: /* glsl */ `
vec4 between(vec2 uv) {
  float punch = square(smoothstep(0.32, 0.6, progress)) * (1.0 - smoothstep(0.6, 0.8, progress));
  float flash = smoothstep(0.46, 0.585, progress) * power(1.0 - smoothstep(0.585, 0.78, progress), 1.35);
  float cut = easeInOut(smoothstep(0.56, 0.62, progress));
  vec2 base = zoom(uv, 1.0 + uZoomStrength * punch);
  float jitter = pixelJitter();
  float rotation = discRotation();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 91; i++) {
    vec2 q = base + discTap(i, 91, jitter, rotation) * 0.055 * flash * aspectVector();
    sum += dissolvedMirrored(q, q, cut);
  }
  vec4 colour = sum / 91.0;
  float falloff = 1.0 - 0.25 * smoothstep(0.3, 0.75, length(uv - 0.5));
  float luma = luminance(colour.rgb);
  float light = flash * uFlashIntensity * falloff * (0.01 + 0.95 * luma + 3.0 * luma * luma);
  return vec4(clamp(colour.rgb + light, 0.0, 1.0), colour.a);
}`,
})

/**
 * Velocity is the longer of the differences to the moments 0.008 before and after, so a turning
 * point in the wobble still gets a streak. Bright taps weigh more, 2.5 for white against 1 for
 * black, and the weighted mean keeps that from raising overall exposure.
 */
const trembleZoom = defineTransition({
  id: 'tremble_zoom',
  properties: [
    rangedProperty('uTrembleStrength', 'Tremble Strength', 1, [0, 2, 0.01]),
    zoomAmount(0.25, [0, 1, 0.01]),
  ],
  body: /* glsl */ `
vec2 tremble(float t) { return 0.025 * uTrembleStrength * swell(0.0, 0.2, 0.8, 1.0, t) * wobble(22.0 * t); }

vec4 between(vec2 uv) {
  float smear = 0.45 * uTrembleStrength * swell(0.2, 0.48, 0.52, 0.9, progress);
  float defocus = 0.05 * swell(0.15, 0.35, 0.45, 0.65, progress);
  float amount = smoothstep(0.44, 0.56, progress);
  vec2 now = tremble(progress);
  vec2 velocity = longer(tremble(progress + 0.008) - now, now - tremble(progress - 0.008)) / 0.008;
  vec2 streak = velocity * 0.05 + vec2(0.0, smear);
  vec2 base = zoom(uv, 1.0 + uZoomAmount * sin(PI * progress)) + now;
  float jitter = pixelJitter();
  float rotation = discRotation();
  Average average = NO_TAPS;
  for (int i = 0; i < 61; i++) {
    vec2 q = base + combPosition(i, 61, jitter) * streak + discTap(i, 61, jitter, rotation) * defocus;
    vec4 colour = dissolvedMirrored(q, q, amount);
    addTap(average, colour, 1.0 + 1.5 * square(luminance(colour.rgb)));
  }
  return meanOf(average);
}`,
})

/**
 * Families are spread because they hold one definition per key. Ids must stay unique, as lookups
 * take the first match.
 */
export const ZOOMS = [...blurZooms, ...streakedZooms, radialBlur, ...lenses, zoomFlash, trembleZoom]
