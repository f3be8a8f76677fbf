/*
 * Defines the filters for whole scenes as short GLSL bodies with their slider ranges, grouped by
 * kind and joined into one list at the end. Colour arithmetic is done on straight values and
 * multiplied by alpha again at the end, so that half-transparent pixels are treated like opaque
 * ones. Warps and movements work backwards: for each output pixel they compute where in the source
 * to read. Movement comes from `uTime` alone, with no state between frames, so a frame can be
 * drawn in any order.
 */
import { rangedProperty } from '../../shader-properties/index.ts'
import { sceneFilter } from './scene-filter.ts'
import type { ShaderFilter } from './shader-filter.ts'

type Range = [min: number, max: number, step: number]

/**
 * Binds one uniform, so a filter can use it once. Its meaning and unit differ by filter: a mix
 * from 0 to 1, display units for the focus blur, degrees for the swing. Callers with another unit
 * pass their own range.
 */
const amount = (value: number, range: Range = [0, 1, 0.01]) =>
  rangedProperty('uAmount', 'Amount', value, range)
const speed = (value: number, range: Range) => rangedProperty('uSpeed', 'Speed', value, range)

/**
 * Solarize decides for each channel: at threshold 0.5, a red of 0.8 becomes 0.2 while a green of
 * 0.3 stays. Posterize with 6 levels takes 0.4 to floor(2.9) / 6, about 0.33. Sharpen adds its
 * four neighbours without dividing by four, because `straight` divides by their summed alpha,
 * which already makes it a mean. Irreal swings the hue back and forth with time and adds the
 * blurred light last; it needs the clamp before that step, since the stronger saturation can leave
 * the range from 0 to 1.
 */
const COLOUR_FILTERS = [
  sceneFilter('scene_identity', 'None', [], 'gl_FragColor = source();'),
  sceneFilter(
    'scene_invert',
    'Invert Colors',
    [amount(1)],
    /* glsl */ `
    vec4 src = source();
    vec3 rgb = straight(src);
    gl_FragColor = premultiplied(mix(rgb, 1.0 - rgb, uAmount), src.a);`,
  ),
  sceneFilter(
    'scene_solarize',
    'Solarize',
    [rangedProperty('uThreshold', 'Threshold', 0.5, [0, 1, 0.01]), amount(1)],
    /* glsl */ `
    vec4 src = source();
    vec3 rgb = straight(src);
    vec3 solarized = mix(rgb, 1.0 - rgb, step(uThreshold, rgb));
    gl_FragColor = premultiplied(mix(rgb, solarized, uAmount), src.a);`,
  ),
  sceneFilter(
    'scene_posterize',
    'Posterize',
    [rangedProperty('uLevels', 'Levels', 6, [2, 16, 1]), amount(1)],
    /* glsl */ `
    vec4 src = source();
    vec3 rgb = straight(src);
    float levels = max(2.0, floor(uLevels));
    gl_FragColor = premultiplied(mix(rgb, floor(rgb * levels + 0.5) / levels, uAmount), src.a);`,
  ),
  sceneFilter(
    'scene_sharpen',
    'Sharpen',
    [amount(1, [0, 4, 0.05])],
    /* glsl */ `
    vec4 src = source();
    vec3 rgb = straight(src);
    vec2 across = vec2(inputSize.z, 0.0);
    vec2 down = vec2(0.0, inputSize.w);
    vec3 blurred = straight(
      sampleTex(vTextureCoord + across) + sampleTex(vTextureCoord - across) +
      sampleTex(vTextureCoord + down) + sampleTex(vTextureCoord - down));
    gl_FragColor = premultiplied(clamp(rgb + (rgb - blurred) * uAmount, 0.0, 1.0), src.a);`,
  ),
  sceneFilter(
    'scene_vignette',
    'Vignette',
    [amount(0.6), rangedProperty('uSoftness', 'Softness', 0.7, [0.05, 1, 0.01])],
    /* glsl */ `
    vec4 src = source();
    float falloff = 1.0 - ramp(max(0.0, 1.0 - uSoftness), 1.0, normalRadius());
    gl_FragColor = premultiplied(straight(src) * mix(1.0, falloff, uAmount), src.a);`,
  ),
  sceneFilter(
    'scene_irreal',
    'Irreal',
    [amount(0.6), speed(0.6, [0, 3, 0.05])],
    /* glsl */ `
    vec4 src = source();
    vec3 rgb = straight(src);
    vec3 grey = vec3(0.57735);
    vec2 hue = heading(uAmount * sin(uTime * uSpeed) * 3.14159265);
    rgb = rgb * hue.x + cross(grey, rgb) * hue.y + grey * dot(grey, rgb) * (1.0 - hue.x);
    vec3 luma = vec3(dot(rgb, vec3(0.299, 0.587, 0.114)));
    rgb = clamp(mix(luma, rgb, 1.0 + uAmount * 1.5), 0.0, 1.0);
    rgb = 1.0 - (1.0 - rgb) * (1.0 - straight(ringMean(12.0)) * uAmount * 0.45);
    gl_FragColor = premultiplied(clamp(rgb, 0.0, 1.0), src.a);`,
  ),
]

/**
 * The focus blur adds two rings, at half and full radius, before making them straight, so empty
 * texels carry no weight. With full weight and an amount of 14 they lie 7 and 14 units out. The
 * radial blur chooses its taps by arc length: 12 degrees at half a frame height from the centre,
 * in a frame 1080 high, is about 113 units and takes 37 taps. They spread evenly to both sides of
 * the pixel, so the picture does not turn. Both keep the source's alpha, which leaves cut-out
 * edges sharp.
 */
const BLUR_FILTERS = [
  sceneFilter(
    'scene_focus_blur',
    'Focus Blur',
    [
      amount(14, [0, 40, 0.5]),
      rangedProperty('uRadius', 'Focus Size', 0.35, [0, 1, 0.01]),
      rangedProperty('uSoftness', 'Softness', 0.35, [0.01, 1, 0.01]),
    ],
    /* glsl */ `
    vec4 src = source();
    float weight = ramp(uRadius, uRadius + uSoftness, normalRadius());
    vec3 blurred = straight(ringMean(uAmount * weight * 0.5) + ringMean(uAmount * weight));
    gl_FragColor = premultiplied(mix(straight(src), blurred, weight), src.a);`,
  ),
  sceneFilter(
    'scene_radial_blur',
    'Radial Blur',
    [
      rangedProperty('uAngle', 'Amount', 12, [0, 60, 0.5]),
      rangedProperty('uInner', 'Inner Radius', 0.1, [0, 1, 0.01]),
    ],
    /* glsl */ `
    vec2 d = centred();
    float arc = radians(uAngle) * ramp(uInner, 1.0, normalRadius());
    // Copies much more than three units apart would show as such.
    int taps = clamp(int(abs(arc) * length(d) * outputFrame.w / 3.0), 12, 64);
    vec4 sum = vec4(0.0);
    for (int i = 0; i < taps; i++) {
      sum += sampleCentred(rotated(d, ((float(i) + 0.5) / float(taps) - 0.5) * arc));
    }
    gl_FragColor = premultiplied(straight(sum), source().a);`,
  ),
]

/**
 * Since these choose where to read, a positive lens amount reads further out and shrinks the
 * middle's surroundings inwards. At distance 0.5 with the defaults, green reads at 1.1 times the
 * distance, red at 1.106 and blue at 1.094, which makes the coloured fringes. The kaleidoscope
 * with 6 segments folds each 60-degree wedge on its middle: 10 and 50 degrees both read at 20. The
 * centre has no angle or direction, so kaleidoscope and ripple handle it apart. Noise in the
 * liquid filter is shifted by 0.5 and doubled, so it moves by at most `uAmount` either way.
 */
const WARP_FILTERS = [
  sceneFilter(
    'scene_twirl',
    'Twirl',
    [
      rangedProperty('uAngle', 'Angle', 90, [-360, 360, 1]),
      rangedProperty('uRadius', 'Radius', 0.6, [0.05, 1.5, 0.01]),
    ],
    /* glsl */ `
    float twist = radians(uAngle) * (1.0 - ramp(0.0, uRadius, normalRadius()));
    gl_FragColor = sampleCentred(rotated(centred(), twist));`,
  ),
  sceneFilter(
    'scene_lens',
    'Lens',
    [amount(0.4, [-1, 1, 0.01]), rangedProperty('uChromatic', 'Fringing', 0.3, [0, 1, 0.01])],
    /* glsl */ `
    vec2 d = centred();
    vec3 warp = 1.0 + (uAmount + vec3(0.08, 0.0, -0.08) * uChromatic) * dot(d, d);
    vec4 red = sampleCentred(d * warp.r);
    vec4 green = sampleCentred(d * warp.g);
    vec4 blue = sampleCentred(d * warp.b);
    gl_FragColor = premultiplied(vec3(straight(red).r, straight(green).g, straight(blue).b), green.a);`,
  ),
  sceneFilter(
    'scene_kaleidoscope',
    'Kaleidoscope',
    [
      rangedProperty('uSegments', 'Segments', 6, [2, 16, 1]),
      rangedProperty('uRotation', 'Rotation', 0, [0, 360, 1]),
    ],
    /* glsl */ `
    vec2 d = centred();
    float radius = length(d);
    float angle = (radius > 0.0 ? atan(d.y, d.x) : 0.0) + radians(uRotation);
    float wedge = TAU / max(2.0, floor(uSegments));
    gl_FragColor = sampleCentred(heading(abs(mod(angle, wedge) - wedge * 0.5)) * radius);`,
  ),
  sceneFilter(
    'scene_ripple',
    'Ripple',
    [
      rangedProperty('uAmplitude', 'Amplitude', 0.012, [0, 0.06, 0.001]),
      rangedProperty('uFrequency', 'Frequency', 28, [2, 80, 1]),
      speed(3, [0, 12, 0.1]),
    ],
    /* glsl */ `
    vec2 d = centred();
    float radius = length(d);
    vec2 outwards = radius > 0.0001 ? d / radius : vec2(0.0);
    gl_FragColor = sampleCentred(d + outwards * sin(radius * uFrequency - uTime * uSpeed) * uAmplitude);`,
  ),
  sceneFilter(
    'scene_wave',
    'Wave',
    [
      rangedProperty('uAmplitude', 'Amplitude', 0.02, [0, 0.1, 0.001]),
      rangedProperty('uFrequency', 'Frequency', 12, [1, 40, 0.5]),
      speed(2, [0, 12, 0.1]),
    ],
    /* glsl */ `
    vec2 f = toFrame(vTextureCoord);
    gl_FragColor = sampleFrame(f + vec2(sin(f.y * uFrequency + uTime * uSpeed) * uAmplitude, 0.0));`,
  ),
  sceneFilter(
    'scene_liquid',
    'Liquid Distortion',
    [
      amount(0.03, [0, 0.12, 0.001]),
      rangedProperty('uScale', 'Scale', 4, [1, 16, 0.5]),
      speed(0.6, [0, 4, 0.05]),
    ],
    /* glsl */ `
    vec2 f = toFrame(vTextureCoord);
    float t = uTime * uSpeed;
    vec2 flow = vec2(valueNoise(f * uScale + vec2(t, 0.0)), valueNoise(f * uScale + vec2(0.0, t) + 13.7));
    gl_FragColor = sampleFrame(f + (flow - 0.5) * uAmount * 2.0);`,
  ),
]

/**
 * `floor` of the scaled time makes steps during which the hashes hold still, giving jerks instead
 * of a blur of noise. In the shake, a smooth part of up to 0.6 and a jerky one of up to 0.4 add up
 * to `uAmount` at most on each axis. The pulse zooms between 1 and 1 + `uAmount`, never below 1,
 * so it does not read past the frame. The glitch at amount 0.5 tears the bands, out of 24, whose
 * hash reaches 0.725, and shifts them by at most 0.04 of the width.
 */
const MOTION_FILTERS = [
  sceneFilter(
    'scene_shake',
    'Shake',
    [amount(0.015, [0, 0.08, 0.001]), speed(1, [0.1, 4, 0.05])],
    /* glsl */ `
    float t = uTime * uSpeed;
    float tick = floor(t * 18.0);
    vec2 sway = sin(t * vec2(12.9, 17.3)) * 0.6;
    vec2 jolt = (vec2(hash(vec2(tick, 1.0)), hash(vec2(tick, 2.0))) - 0.5) * 0.8;
    gl_FragColor = sampleFrame(toFrame(vTextureCoord) + (sway + jolt) * uAmount);`,
  ),
  sceneFilter(
    'scene_swinging',
    'Swinging',
    [amount(6, [0, 30, 0.5]), speed(2, [0.1, 8, 0.05])],
    /* glsl */ `
    gl_FragColor = sampleCentred(rotated(centred(), radians(uAmount) * sin(uTime * uSpeed)));`,
  ),
  sceneFilter(
    'scene_pulse',
    'Pulse',
    [amount(0.12, [0, 0.5, 0.01]), speed(4, [0.1, 16, 0.1])],
    /* glsl */ `
    float zoom = 1.0 + uAmount * (0.5 + 0.5 * sin(uTime * uSpeed));
    gl_FragColor = sampleFrame((toFrame(vTextureCoord) - 0.5) / zoom + 0.5);`,
  ),
  sceneFilter(
    'scene_glitch',
    'Glitch',
    [amount(0.5), speed(1, [0.1, 4, 0.05])],
    /* glsl */ `
    vec2 f = toFrame(vTextureCoord);
    float tick = floor(uTime * uSpeed * 12.0);
    float band = floor(f.y * 24.0);
    float torn = step(1.0 - uAmount * 0.55, hash(vec2(band, tick)));
    f.x += (hash(vec2(band, tick + 1.0)) - 0.5) * 0.16 * uAmount * torn;
    vec2 fringe = vec2(0.004 * uAmount * (1.0 + torn * 2.0), 0.0);
    vec4 green = sampleFrame(f);
    vec3 rgb = vec3(straight(sampleFrame(f + fringe)).r, straight(green).g, straight(sampleFrame(f - fringe)).b);
    rgb += torn * uAmount * 0.12 * hash(vec2(tick, band + 7.0));
    gl_FragColor = premultiplied(clamp(rgb, 0.0, 1.0), green.a);`,
  ),
  sceneFilter(
    'scene_flip_horizontal',
    'Horizontal Flip',
    [],
    /* glsl */ `
    vec2 f = toFrame(vTextureCoord);
    gl_FragColor = sampleFrame(vec2(1.0 - f.x, f.y));`,
  ),
  sceneFilter(
    'scene_flip_vertical',
    'Vertical Flip',
    [],
    /* glsl */ `
    vec2 f = toFrame(vTextureCoord);
    gl_FragColor = sampleFrame(vec2(f.x, 1.0 - f.y));`,
  ),
]

/**
 * Presets look filters up here by id and take the first match, so ids must be unique across the
 * groups, and renaming one means changing the preset that names it.
 */
export const SCENE_FILTERS: readonly ShaderFilter[] = [
  ...COLOUR_FILTERS,
  ...BLUR_FILTERS,
  ...WARP_FILTERS,
  ...MOTION_FILTERS,
]
