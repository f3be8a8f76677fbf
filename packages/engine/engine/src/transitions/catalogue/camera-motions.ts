/*
 * Builds the transitions in which a camera shakes, pans, swings or spins over the pictures. The
 * GLSL bodies work out where a pixel looks at a given progress, derive the camera's speed from
 * neighbouring moments or a formula, and average taps along that path as motion blur. One picture
 * gives way to the other around progress 0.5, while the camera moves fast. Turns are made in
 * picture heights, since turning raw positions would shear a picture that isn't square.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import {
  defineFamily,
  defineTransition,
  glslFloat,
  STREAK_STRENGTH,
  zoomAmount,
} from './definition.ts'

/**
 * `ends` repeats the 0.36 and 0.84 of the body's phases, so change them together. Both the offset
 * and the punch are 0 there, which lets the motion join the untouched pictures without a jump. The
 * whip crosses zero at x = 0.29, which is progress 0.36 + 0.29 * 0.48 = 0.4992, in the middle of
 * the dissolve from 0.47 to 0.53. Velocity is a central difference over 0.008 of progress and sets
 * both the blur's span and a little extra zoom.
 */
const shake = defineTransition({
  id: 'shake',
  properties: [
    rangedProperty('uShakeStrength', 'Shake Strength', 0.055, [0, 0.16, 0.001]),
    rangedProperty('uFrequency', 'Frequency', 32, [4, 70, 1]),
  ],
  ends: [0.36, 0.84],
  body: /* glsl */ `
vec2 cameraOffset(float t) {
  float x = phase(0.36, 0.84, t);
  float damping = exp(-1.7 * x);
  float lift = -sin(1.35 * PI * x) * damping * 0.5;
  float whip = sin(3.0 * PI * (x - 0.29)) * damping;
  float noiseTime = x * uFrequency * 0.28;
  vec2 tremor = (vec2(smoothNoise(noiseTime, 3.1), smoothNoise(noiseTime, 7.7)) - 0.5) * 0.14 * sin(PI * x);
  vec2 offset = normalize(vec2(1.0, -0.48)) * whip + vec2(0.12 * whip, lift) + tremor;
  return offset * swell(0.0, 0.24, 0.72, 1.0, x) * uShakeStrength * 7.5;
}

vec4 between(vec2 uv) {
  vec2 velocity = (cameraOffset(progress + 0.004) - cameraOffset(progress - 0.004)) / 0.008;
  float punch = 2.4 * square(sin(PI * min(1.35 * phase(0.36, 0.84, progress), 1.0)));
  float scale = 1.0 + uShakeStrength * (punch + 0.06 * length(velocity));
  vec2 base = zoom(uv, scale) + cameraOffset(progress) * aspectVector();
  vec2 span = velocity * 0.042 * aspectVector();
  float cut = easeInOut(smoothstep(0.47, 0.53, progress));
  float jitter = pixelJitter();
  Average average = NO_TAPS;
  for (int i = 0; i < 51; i++) {
    float c = combPosition(i, 51, jitter);
    vec2 q = base + c * span;
    addTap(average, dissolvedMirrored(q, q, cut), shutterWeight(c, 1.0));
  }
  return meanOf(average);
}`,
})

/**
 * A camera that races over both pictures. The body gives `placeAt`, where a pixel looks at a
 * moment, in picture heights; `back` is 1 for the incoming picture, which ends at its own place.
 */
const whipPan = (placeAt: string): string => /* glsl */ `
float travelAt(float moment, float back, float reach, float exponent) {
  float t = clamp01(moment);
  float travel = t < 0.5 ? power(t / 0.5, exponent) : 2.0 - power((1.0 - t) / 0.5, exponent);
  return reach * (travel - 2.0 * back);
}
${placeAt}

vec2 streakAt(vec2 uv, float back, vec2 now) {
  vec2 stride = longer(placeAt(uv, progress + 0.01, back) - now, now - placeAt(uv, progress - 0.01, back));
  return stride / 0.01 * 0.08 * uStreakStrength;
}

vec4 panned(vec2 uv, float scale, float amount) {
  vec2 outgoing = placeAt(uv, progress, 0.0);
  vec2 incoming = placeAt(uv, progress, 1.0);
  vec2 outgoingStreak = streakAt(uv, 0.0, outgoing);
  vec2 incomingStreak = streakAt(uv, 1.0, incoming);
  float jitter = pixelJitter();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 31; i++) {
    float c = combPosition(i, 31, jitter);
    sum += dissolvedMirrored(
      fromHeights((outgoing + c * outgoingStreak) / scale),
      fromHeights((incoming + c * incomingStreak) / scale),
      amount);
  }
  return sum / 31.0;
}`

/**
 * Travel runs from 0 to 2 reaches, here 3.2 picture heights, and the incoming picture stays
 * exactly that far behind, so it lands at 0 when progress is 1. Mirrored copies fill the gap
 * between them. The hand-held pan fades out by 1, or the landing would be off. At strength 1 the
 * brightness peaks at 1.18 at progress 0.3 and dips to 0.7 at 0.5; saturation peaks at 1.5 at 0.6.
 */
const sceneFlash = defineTransition({
  id: 'scene_flash',
  properties: [
    STREAK_STRENGTH,
    rangedProperty('uFlashStrength', 'Flash Strength', 1, [0, 2, 0.01]),
  ],
  body: /* glsl */ `${whipPan(/* glsl */ `
vec2 placeAt(vec2 uv, float t, float back) {
  vec2 pan = 0.05 * swell(0.6, 0.75, 0.92, 1.0, t) * wobble(14.0 * t);
  return toHeights(uv) + vec2(travelAt(t, back, 1.6, 2.2), 0.0) - pan;
}`)}

vec4 between(vec2 uv) {
  vec4 colour = panned(uv, 1.0, smoothstep(0.46, 0.54, progress));
  float lift = 0.18 * swell(0.05, 0.3, 0.3, 0.48, progress);
  float dip = 0.3 * swell(0.42, 0.5, 0.5, 0.58, progress);
  float boost = 0.5 * swell(0.5, 0.6, 0.6, 0.95, progress);
  vec3 rgb = mix(vec3(luminance(colour.rgb)), colour.rgb, 1.0 + boost * uFlashStrength);
  return vec4(rgb * (1.0 + (lift - dip) * uFlashStrength), colour.a);
}`,
})

/**
 * Tilt depends on the distance to the nearer end, so it is 0 at both ends and 15 + 7 = 22 degrees
 * halfway, the same for both pictures. The shift's direction has length 1, which keeps the reach
 * of 1.4 in true picture heights. `SIGN` flips shift and tilt together, making the two members
 * half-turn images of each other's motion.
 */
const swings = defineFamily(
  { swing_left: -1, swing_right: 1 },
  [STREAK_STRENGTH, zoomAmount(0.15, [0, 1, 0.01])],
  (sign) => /* glsl */ `const float SIGN = ${glslFloat(sign)};
${whipPan(/* glsl */ `
vec2 placeAt(vec2 uv, float t, float back) {
  float fromEnd = min(t, 1.0 - t);
  float tilt = 15.0 * smoothstep(0.0, 0.15, fromEnd) + 7.0 * fromEnd / 0.5;
  vec2 shift = SIGN * travelAt(t, back, 1.4, 2.6) * vec2(-0.927, -0.375);
  return turn(toHeights(uv) - shift, -SIGN * tilt * DEGREE);
}`)}

vec4 between(vec2 uv) {
  return panned(uv, 1.0 + uZoomAmount * sin(PI * progress), smoothstep(0.425, 0.575, progress));
}`,
)

/**
 * The angle covers one full turn, so both pictures stand upright at their own end and the switch
 * comes at the half turn. The arc follows the slope of `turned`, which peaks at 0.7 + 0.3 * 1.5 =
 * 1.15; dividing by that makes the longest arc 0.35 radians times the streak strength.
 */
const spins = defineFamily(
  { spin_clockwise: 1, spin_counter_clockwise: -1 },
  [STREAK_STRENGTH, zoomAmount(0.4, [0, 1, 0.01])],
  (sign) => /* glsl */ `const float SIGN = ${glslFloat(sign)};

vec4 between(vec2 uv) {
  float turned = mix(progress, easeInOut(progress), 0.3);
  float arc = 0.35 * uStreakStrength * mix(1.0, easeSpeed(progress), 0.3) / 1.15;
  vec2 d = toHeights(uv) / (1.0 + uZoomAmount * sin(PI * progress));
  float jitter = pixelJitter();
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 31; i++) {
    float angle = SIGN * (TAU * turned + combPosition(i, 31, jitter) * arc);
    sum += pictureColor(progress >= 0.5, mirrorRepeat(fromHeights(turn(d, angle))));
  }
  return sum / 31.0;
}`,
)

/**
 * The second half replays the first backwards, so the angle is 540 degrees on both sides of the
 * switch at 0.5. A central difference would read zero speed there, hence the larger of two
 * one-sided ones. `TOP_SPEED` is the slope of the last piece at its end, 570 * 2 / 0.32, and must
 * follow any change to that piece. The picture shrinks to 1 - 0.88 = 0.12 of its size halfway,
 * with black around it; a zoom amount of 1 would divide by zero, so its range stops at 0.95.
 */
const spinMotion = defineTransition({
  id: 'spin_motion',
  properties: [STREAK_STRENGTH, zoomAmount(0.88, [0, 0.95, 0.01])],
  body: /* glsl */ `
const float TOP_SPEED = 3562.5;

float degreesAt(float t) {
  float fromEnd = min(clamp01(t), 1.0 - clamp01(t));
  if (fromEnd <= 0.05) return mix(0.0, -7.0, easeInOut(fromEnd / 0.05));
  if (fromEnd <= 0.11) return mix(-7.0, 15.0, easeInOut((fromEnd - 0.05) / 0.06));
  if (fromEnd <= 0.18) return mix(15.0, -30.0, easeInOut((fromEnd - 0.11) / 0.07));
  return mix(-30.0, 540.0, square((fromEnd - 0.18) / 0.32));
}

vec4 between(vec2 uv) {
  float now = degreesAt(progress);
  float speed = max(abs(now - degreesAt(progress - 0.004)), abs(degreesAt(progress + 0.004) - now)) / 0.004;
  float arc = 7.0 * uStreakStrength * square(speed / TOP_SPEED);
  float hump = sin(PI * progress);
  vec2 d = toHeights(uv) / (1.0 - uZoomAmount * cube(hump) * square(hump));
  float jitter = pixelJitter();
  vec3 sum = vec3(0.0);
  for (int i = 0; i < 31; i++) {
    vec2 k = fromHeights(turn(d, now * DEGREE + combPosition(i, 31, jitter) * arc));
    float inFrame = swell(0.0, 0.004, 0.996, 1.0, k.x) * swell(0.0, 0.004, 0.996, 1.0, k.y);
    sum += pictureColor(progress >= 0.5, k).rgb * inFrame;
  }
  return vec4(sum / 31.0, 1.0);
}`,
})

export const CAMERA_MOTIONS = [shake, sceneFlash, ...swings, ...spins, spinMotion]
