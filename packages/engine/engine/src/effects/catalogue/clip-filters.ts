/*
 * Defines four filters, each as an id, a label, a list of adjustable properties and the GLSL that
 * uses them, put together by `defineFilter`. The GLSL reads its uniforms by the property names
 * without declaring them, so a name has to change in both places at once. The two filters that run
 * over time take their start and end from `timeSpan` and read them through `TIME_PROGRESS`. The
 * other two depend on their properties and the picture alone.
 */
import { rangedProperty, type ShaderProperty } from '../../shader-properties/index.ts'
import { defineFilter, FILTER_HEAD, type ShaderFilter } from './shader-filter.ts'

/**
 * Carries no range, unlike the properties made by `rangedProperty`.
 */
const vector = (name: string, label: string, defaultValue: number[]): ShaderProperty => ({
  name,
  label,
  type: 'vector2',
  defaultValue,
})

/**
 * Belongs with `TIME_PROGRESS`, which reads both uniforms; a filter that includes one needs the
 * other. The values are on the same clock as `uTime`.
 */
const timeSpan = (endSeconds: number): ShaderProperty[] => [
  { name: 'uStartTime', label: 'Start Time', type: 'number', defaultValue: 0 },
  { name: 'uEndTime', label: 'End Time', type: 'number', defaultValue: endSeconds },
]

/**
 * From 0 to 2, a time of 0.5 gives 0.25. If the end is not after the start, the result jumps from
 * 0 to 1 at the start, which avoids a division by zero.
 */
const TIME_PROGRESS = /* glsl */ `
float timeProgress() {
  if (uEndTime <= uStartTime) return step(uStartTime, uTime);
  return clamp((uTime - uStartTime) / (uEndTime - uStartTime), 0.0, 1.0);
}`

/**
 * Paints what lies outside a rounded rectangle inset by the stroke's width, and only where the
 * clip has alpha, so the stroke never grows past the clip. `uStyle` is a float compared halfway
 * between whole numbers: 0 draws nothing, 1 a solid line, 2 to 4 dashes. A thickness of 10 is
 * drawn 15 wide; style 2 then repeats every 82.5 with a dash of 60. Corner radii shrink by the
 * inset, so the inner edge runs parallel to the outer. `TINY` keeps the divisions from meeting
 * zero.
 */
const clipStroke = defineFilter(
  FILTER_HEAD,
  ['clip_stroke', 'Clip Stroke'],
  [
    { name: 'uColor', label: 'Color', type: 'rgb', defaultValue: [0, 0, 0] },
    vector('uScale', 'Render Scale', [1, 1]),
    vector('uCornerRadiusTL', 'Top-left Corner Radius', [0, 0]),
    vector('uCornerRadiusTR', 'Top-right Corner Radius', [0, 0]),
    vector('uCornerRadiusBR', 'Bottom-right Corner Radius', [0, 0]),
    vector('uCornerRadiusBL', 'Bottom-left Corner Radius', [0, 0]),
    rangedProperty('uThickness', 'Thickness', 0, [0, 50, 1]),
    rangedProperty('uStyle', 'Style', 0, [0, 4, 1]),
  ],
  /* glsl */ `
const float TINY = 0.000001;

float roundedRectMask(vec2 point, vec2 size, float inset) {
  vec2 reach = max(size - 2.0 * inset, 0.0) * 0.5;
  vec2 centre = size * 0.5;
  vec2 corner = point.y < centre.y
    ? (point.x < centre.x ? uCornerRadiusTL : uCornerRadiusTR)
    : (point.x < centre.x ? uCornerRadiusBL : uCornerRadiusBR);
  vec2 radius = min(max(corner - inset, 0.0), reach);
  vec2 away = abs(point - centre);
  vec2 over = max(away - (reach - radius), 0.0);
  vec2 unit = over / max(radius, TINY);
  float inEllipse = 1.0 - step(1.0, dot(unit, unit));
  float square = 1.0 - step(TINY, max(over.x, over.y));
  vec2 inBox = step(0.0, reach - away);
  return inBox.x * inBox.y * mix(square, inEllipse, step(TINY, min(radius.x, radius.y)));
}

float strokePattern(float along, float thickness) {
  if (uStyle < 1.5) return 1.0;
  vec2 periodAndDash = uStyle < 2.5 ? vec2(5.5, 4.0) : uStyle < 3.5 ? vec2(3.5, 2.0) : vec2(2.0, 0.5);
  vec2 lengths = periodAndDash * max(thickness, 1.0);
  return mod(along, lengths.x) < lengths.y ? 1.0 : 0.0;
}

void main() {
  vec4 src = texture2D(uSampler, vTextureCoord);
  vec2 local = clamp((vTextureCoord - inputClamp.xy) / max(inputClamp.zw - inputClamp.xy, TINY), 0.0, 1.0);
  vec2 size = outputFrame.zw * max(abs(uScale), TINY);
  vec2 point = local * size;
  vec2 toEdge = min(point, size - point);
  float along = toEdge.x < toEdge.y ? point.y : point.x;
  float thickness = max(uThickness, 0.0) * 1.5;
  float enabled = step(0.5, uStyle) * step(0.001, uThickness);
  float mask = (1.0 - roundedRectMask(point, size, thickness)) * strokePattern(along, thickness) * enabled * src.a;
  gl_FragColor = vec4(mix(src.rgb, uColor * src.a, mask), src.a);
}`,
)

/**
 * Blurs along the line from a point on the left edge, with x scaled by the aspect so that
 * distances are round. The 25 taps weigh from 1 in the middle to 1/13 at the ends; each adds 1.0
 * as its fourth component, so `sum.a` gathers the total weight, 13, and dividing by it keeps the
 * brightness. The added 0.001 keeps `normalize` from getting a zero vector at the origin. The
 * vector stands left of the sepia matrix, so each group of three numbers makes one output channel.
 */
const sepiaFlash = defineFilter(
  FILTER_HEAD,
  ['sepia_flash_effect', 'Sepia Flash'],
  [
    rangedProperty('uIntensity', 'Intensity', 1, [0, 2, 0.01]),
    rangedProperty('uBlurStrength', 'Blur Strength', 30, [0, 80, 1]),
    ...timeSpan(2),
  ],
  /* glsl */ `${TIME_PROGRESS}

void main() {
  vec4 src = texture2D(uSampler, vTextureCoord);
  float t = timeProgress();
  vec2 fromOrigin = (toFrame(vTextureCoord) - vec2(0.0, 0.8)) * vec2(aspect(), 1.0);
  float away = length(fromOrigin);
  float envelope = ramp(0.0, 0.25, t) * ramp(1.0, 0.5, t) * uIntensity;
  float strength = ramp(2.2 * t, 2.2 * t - 0.4, away) * envelope;
  vec2 stride = normalize(fromOrigin + 0.001) * inputSize.zw * strength * uBlurStrength;
  vec4 sum = vec4(0.0);
  for (int i = -12; i <= 12; i++) {
    float weight = 1.0 - abs(float(i)) / 13.0;
    sum += vec4(texture2D(uSampler, vTextureCoord + stride * float(i)).rgb, 1.0) * weight;
  }
  vec3 blurred = sum.rgb / sum.a;
  vec3 sepia = blurred * mat3(0.393, 0.769, 0.189, 0.349, 0.686, 0.168, 0.272, 0.534, 0.131);
  vec3 warm = mix(blurred, sepia, 0.7) + vec3(0.12, 0.08, 0.0) * strength;
  vec3 rgb = mix(src.rgb, warm, strength) + vec3(1.0, 0.92, 0.55) * exp(-2.5 * away) * strength * 0.5;
  gl_FragColor = vec4(rgb * src.a, src.a);
}`,
)

/**
 * Distance is measured in frame heights, which keeps the circle round in a wide frame. The factor
 * outside it moves from 1 towards `uDarkness` as `timeProgress` goes from 0 to 1; at a darkness of
 * 1 that factor stays 1.
 */
const halo = defineFilter(
  FILTER_HEAD,
  ['halo_effect', 'Halo Effect'],
  [
    vector('uCenter', 'Center', [0.5, 0.5]),
    rangedProperty('uRadius', 'Radius', 0.25, [0, 1, 0.01]),
    rangedProperty('uSmooth', 'Smoothness', 0.05, [0, 0.5, 0.01]),
    rangedProperty('uDarkness', 'Darkness', 0.5, [0, 1, 0.01]),
    ...timeSpan(3),
  ],
  /* glsl */ `${TIME_PROGRESS}

void main() {
  vec4 src = texture2D(uSampler, vTextureCoord);
  float away = length((toFrame(vTextureCoord) - uCenter) * vec2(aspect(), 1.0));
  // Written as a rising edge, so that the inside stays lit when the edge has no width.
  float circle = 1.0 - ramp(uRadius - uSmooth, uRadius, away);
  float darkness = mix(1.0, uDarkness, ramp(0.0, 1.0, timeProgress()));
  gl_FragColor = vec4(mix(src.rgb * darkness * src.a, src.rgb, circle), src.a);
}`,
)

/**
 * Blurs along one direction only: the default smears horizontally, and an even blur takes a second
 * pass with [0, 1]. A radius of 30 spaces the taps 2.5 units apart, 12 to each side. The outermost
 * weigh exp(-2), about 0.14 of the middle one. At radius 0 all taps read the same texel and the
 * picture is unchanged.
 */
const backgroundBlur = defineFilter(
  FILTER_HEAD,
  ['background_blur', 'Background Blur'],
  [
    rangedProperty('uBlurRadius', 'Blur Radius', 30, [0, 100, 1]),
    vector('uDirection', 'Direction', [1, 0]),
  ],
  /* glsl */ `
void main() {
  vec2 stride = uDirection * inputSize.zw * uBlurRadius / 12.0;
  vec4 sum = vec4(0.0);
  float total = 0.0;
  for (int i = -12; i <= 12; i++) {
    float weight = exp(-float(i * i) / 72.0);
    sum += texture2D(uSampler, vTextureCoord + stride * float(i)) * weight;
    total += weight;
  }
  gl_FragColor = sum / total;
}`,
)

export const CLIP_FILTERS: readonly ShaderFilter[] = [clipStroke, sepiaFlash, halo, backgroundBlur]
