/*
 * Turns a few GLSL statements into a complete scene filter by putting a shared set of helpers in
 * front and wrapping the statements in `main`. The helpers convert between frame and texture
 * coordinates, switch between premultiplied and straight colour, and supply blur and noise.
 */
import type { ShaderProperty } from '../../shader-properties/index.ts'
import { defineFilter, FILTER_HEAD, type ShaderFilter } from './shader-filter.ts'

/**
 * `sampleTex` clamps to `inputClamp`, so a read beyond the picture repeats its edge. A frame 100
 * wide in a texture 128 wide puts the frame position 1.0 at 0.78 of the texture, hence
 * `toTexture`. `hash` depends on its argument alone, so the same time gives the same picture
 * again.
 */
const SCENE_FILTER_PRELUDE = /* glsl */ `${FILTER_HEAD}
const float TAU = 6.28318530718;

vec2 toTexture(vec2 f) { return f * outputFrame.zw / inputSize.xy; }
vec3 straight(vec4 colour) { return colour.a > 0.0 ? colour.rgb / colour.a : colour.rgb; }
vec4 premultiplied(vec3 rgb, float alpha) { return vec4(rgb * alpha, alpha); }
vec4 source() { return texture2D(uSampler, vTextureCoord); }
vec4 sampleTex(vec2 t) { return texture2D(uSampler, clamp(t, inputClamp.xy, inputClamp.zw)); }
vec4 sampleFrame(vec2 f) { return sampleTex(toTexture(f)); }

// Offsets from the centre are measured in frame heights, so that circles are round.
vec2 centred() { return (toFrame(vTextureCoord) - 0.5) * vec2(aspect(), 1.0); }
vec4 sampleCentred(vec2 offset) { return sampleFrame(offset / vec2(aspect(), 1.0) + 0.5); }
// 0 at the centre, 1 in the corners.
float normalRadius() { return length(centred()) / length(vec2(0.5 * aspect(), 0.5)); }

vec2 heading(float angle) { return vec2(cos(angle), sin(angle)); }
vec2 rotated(vec2 d, float angle) {
  vec2 h = heading(angle);
  return vec2(d.x * h.x - d.y * h.y, d.x * h.y + d.y * h.x);
}

// Reads are added up premultiplied and made straight afterwards: empty texels would count as
// black and darken the rim of a cut-out. The radius is in display units.
vec4 ringMean(float radius) {
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 8; i++) {
    sum += sampleTex(vTextureCoord + heading(TAU * float(i) / 8.0) * inputSize.zw * radius);
  }
  return sum / 8.0;
}

float hash(vec2 q) { return fract(sin(dot(q, vec2(12.9898, 78.233))) * 43758.5453); }
float valueNoise(vec2 q) {
  vec2 cell = floor(q);
  vec2 o = fract(q);
  vec2 w = o * o * (3.0 - 2.0 * o);
  return mix(
    mix(hash(cell), hash(cell + vec2(1.0, 0.0)), w.x),
    mix(hash(cell + vec2(0.0, 1.0)), hash(cell + vec2(1.0, 1.0)), w.x),
    w.y);
}
`

/**
 * The statements must set `gl_FragColor` themselves. The line break before the closing brace keeps
 * a final `//` comment from swallowing it.
 */
export const sceneFilter = (
  id: string,
  name: string,
  properties: readonly ShaderProperty[],
  statements: string,
): ShaderFilter =>
  defineFilter(SCENE_FILTER_PRELUDE, [id, name], properties, `void main() {${statements}\n}\n`)
