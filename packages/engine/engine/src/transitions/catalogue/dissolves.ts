/*
 * Builds the transitions that mix the two pictures in place, from the hard cut to blurred, glowing
 * and warped dissolves. Their bodies derive a mixing amount from progress and, apart from the
 * plainest, a blur or warp that swells and fades with it. Both pictures are read at matching
 * places, so the blur softens the mixture as a whole.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import { defineTransition } from './definition.ts'

/**
 * Takes 9 by 9 taps, each reading both pictures while the amount is between 0 and 1. `radius` is
 * the distance to the outermost tap along an axis, in picture heights, whereas `sigma` counts tap
 * steps: with 2.4, a corner tap weighs exp(-32 / 11.52), about 0.06.
 */
const GAUSSIAN_DISSOLVE = /* glsl */ `
vec4 gaussianDissolve(vec2 uv, float amount, float radius, float sigma) {
  Average average = NO_TAPS;
  for (int y = -4; y <= 4; y++) {
    for (int x = -4; x <= 4; x++) {
      vec2 k = safeUv(uv + vec2(x, y) * aspectVector() * radius / 4.0);
      addTap(average, dissolved(k, k, amount), gaussian(vec2(x, y), sigma));
    }
  }
  return meanOf(average);
}`

/**
 * Progress 0.5 itself already shows the incoming picture.
 */
const cut = defineTransition({
  id: 'none',
  body: 'vec4 between(vec2 uv) { return pictureColor(progress >= 0.5, uv); }',
})

const crossDissolve = defineTransition({
  id: 'cross_dissolve',
  body: 'vec4 between(vec2 uv) { return dissolved(uv, uv, progress); }',
})

/**
 * Highlights and a ghost of the outgoing picture are added to a screen blend, in which 0.5 and 0.5
 * give 1 - 0.5 * 0.5 = 0.75. The additions can pass 1, so the result is clamped. An overlay
 * opacity of 0 leaves the plain dissolve, and from 0.84 on the incoming picture takes over
 * whatever the opacity. The five weights in `softened` add up to 1, which keeps brightness
 * unchanged.
 */
const additiveDissolve = defineTransition({
  id: 'additive_dissolve',
  properties: [
    rangedProperty('uOverlayOpacity', 'Overlay Opacity', 0.9, [0, 1, 0.01]),
    rangedProperty('uGhostOffset', 'Ghost Offset', 0.012, [0, 0.12, 0.001]),
  ],
  ends: 'none',
  body: /* glsl */ `
vec4 softened(bool incoming, vec2 q, float radius, float amount) {
  vec2 across = vec2(radius * aspectVector().x, 0.0);
  vec2 down = vec2(0.0, radius);
  vec4 sharp = pictureColor(incoming, q);
  vec4 soft = 0.4 * sharp + 0.15 * (
    pictureColor(incoming, safeUv(q + across)) + pictureColor(incoming, safeUv(q - across)) +
    pictureColor(incoming, safeUv(q + down)) + pictureColor(incoming, safeUv(q - down)));
  return mix(sharp, soft, amount);
}

vec4 between(vec2 uv) {
  float reveal = smoothstep(0.04, 0.58, progress);
  float hold = 1.0 - smoothstep(0.58, 1.0, progress);
  float ghost = 1.0 - smoothstep(0.42, 0.98, progress);
  float overlap = swell(0.05, 0.28, 0.74, 1.0, progress);
  float glow = power(sin(PI * progress), 1.35);
  vec2 drift = vec2(progress - 0.5, sin(PI * progress) * 0.18) * uGhostOffset;
  float softness = glow * (0.003 + 0.18 * uGhostOffset);
  vec4 outgoing = softened(false, safeUv(zoom(uv + 0.32 * drift, 1.0 + 0.018 * glow)), softness, 0.22 * glow);
  vec4 incoming = softened(true, safeUv(zoom(uv - 0.22 * drift, 1.0 + 0.01 * (1.0 - progress))), softness, 0.14 * glow);

  vec3 exposure = 1.0 - (1.0 - outgoing.rgb * hold) * (1.0 - incoming.rgb * reveal);
  exposure += incoming.rgb * smoothstep(0.35, 0.85, luminance(incoming.rgb)) * glow * uOverlayOpacity * 0.18;
  exposure += outgoing.rgb * ghost * overlap * uOverlayOpacity * 0.12;
  vec4 plain = mix(outgoing, incoming, easeInOut(progress));
  vec3 rgb = mix(mix(plain.rgb, exposure, uOverlayOpacity), incoming.rgb, smoothstep(0.84, 1.0, progress));
  return vec4(clamp(rgb, 0.0, 1.0), plain.a);
}`,
})

/**
 * The outgoing picture stays sharp until 0.5, then the blur starts at its full radius of 0.02 and
 * shrinks: at progress 0.75 the radius is 0.01 and the mixture even. Below `NEGLIGIBLE` the 81
 * taps would land on practically the same place, so one is enough.
 */
const blur = defineTransition({
  id: 'blur',
  ends: [0.5, 1],
  body: /* glsl */ `${GAUSSIAN_DISSOLVE}

vec4 between(vec2 uv) {
  float secondHalf = phase(0.5, 1.0, progress);
  float radius = 0.02 * (1.0 - secondHalf);
  if (radius < NEGLIGIBLE) return dissolved(uv, uv, easeInOut(secondHalf));
  return gaussianDissolve(uv, easeInOut(secondHalf), radius, 2.4);
}`,
})

/**
 * The radius peaks at the full strength halfway and is 0 at both ends; at progress 0.25 it is
 * about 0.63 of the strength.
 */
const blurDissolve = defineTransition({
  id: 'blur_dissolve',
  properties: [rangedProperty('uBlurStrength', 'Blur Strength', 0.035, [0, 0.08, 0.001])],
  body: /* glsl */ `${GAUSSIAN_DISSOLVE}

vec4 between(vec2 uv) {
  return gaussianDissolve(uv, easeInOut(progress), uBlurStrength * power(sin(PI * progress), 1.35), 2.2);
}`,
})

/**
 * Noise looked up at places bent by other noise gives the flow, and `ratio` keeps its cells square
 * on screen. Strength scales both the warp and the disc of taps, so both vanish at the ends. The
 * dissolve runs from 0.42 to 0.58, while the warp is strong enough to cover it. Three octaves sum
 * to less than 0.875, so the flow leans slightly to the negative side.
 */
const liquid = defineTransition({
  id: 'liquid_distorsion',
  properties: [rangedProperty('uDistortionStrength', 'Distortion Strength', 1, [0, 2, 0.01])],
  body: /* glsl */ `
float valueNoise(vec2 x) {
  vec2 cell = floor(x);
  vec2 f = vec2(easeInOut(fract(x.x)), easeInOut(fract(x.y)));
  return mix(
    mix(hash(cell), hash(cell + vec2(1.0, 0.0)), f.x),
    mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0, 1.0)), f.x),
    f.y);
}

float fbm(vec2 x) {
  float sum = 0.0;
  float amplitude = 0.5;
  for (int octave = 0; octave < 3; octave++) {
    sum += amplitude * valueNoise(x);
    x = 2.03 * x + vec2(17.3, 9.1);
    amplitude *= 0.5;
  }
  return sum;
}

vec4 between(vec2 uv) {
  float strength = uDistortionStrength * power(sin(PI * progress), 1.6);
  float amount = smoothstep(0.42, 0.58, progress);
  float t = 1.5 * progress;
  vec2 base = 3.0 * vec2(ratio * uv.x, uv.y);
  vec2 bent = base + 2.0 * vec2(fbm(base + vec2(0.0, t)), fbm(base + vec2(5.2, t + 1.3)));
  vec2 flow = vec2(fbm(bent + vec2(1.7, 9.2)), fbm(bent + vec2(8.3, 2.8)));
  vec2 warped = uv + 0.35 * strength * (flow - 0.5) * 2.0;
  float jitter = pixelJitter();
  float rotation = discRotation();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 91; i++) {
    vec2 q = warped + discTap(i, 91, jitter, rotation) * 0.09 * strength;
    sum += dissolvedMirrored(q, q, amount);
  }
  return sum / 91.0;
}`,
})

export const DISSOLVES = [cut, crossDissolve, additiveDissolve, blur, blurDissolve, liquid]
