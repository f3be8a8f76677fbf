/*
 * Holds fragment shader sources under the names by which they are looked up. Each one is the
 * shared head followed by its own uniforms and a `main` that reads `uSampler` and writes
 * `gl_FragColor`. Colours are premultiplied by alpha, so a program that changes them has to scale
 * or clamp with alpha in mind. `sampleAt` converts an offset in display units by `inputSize.zw`;
 * `gaussian-11` and `kawase` add their uniforms to the texture coordinate directly, so their
 * callers must pass texture units.
 */
import { FILTER_HEAD } from './catalogue/index.ts'

// Offsets and sizes are display units. No program leaves a colour above its alpha.
const HEAD = /* glsl */ `${FILTER_HEAD}
vec4 sampleAt(vec2 offset) { return texture2D(uSampler, vTextureCoord + offset * inputSize.zw); }
`

/**
 * The uniform names are the contract with whoever sets them. In `bloom-extract`, an opaque
 * lightness of 0.9 with threshold 0.55 keeps 0.35 / 0.9, about 39% of the colour.
 * `directional_blur` takes 24 taps for a velocity 24 long and 64 for one of 200. `mosaic` with
 * blocks of 12 sends point 17 to the block centre at 18, an offset of 1. The grain in `noise` lies
 * from -0.5 up to just below 0.5, so it brightens and darkens alike. `rgb_split` raises alpha to
 * the shifted red and blue, which may land where green's pixel is empty.
 */
export const BUILTIN_PROGRAMS = {
  'gaussian-11': /* glsl */ `${HEAD}
uniform vec2 direction;
const float SIGMA = 2.0;

void main() {
  vec4 sum = vec4(0.0);
  float total = 0.0;
  for (int i = -5; i <= 5; i++) {
    float weight = exp(-float(i * i) / (2.0 * SIGMA * SIGMA));
    sum += texture2D(uSampler, vTextureCoord + direction * float(i)) * weight;
    total += weight;
  }
  gl_FragColor = sum / total;
}`,

  'bloom-extract': /* glsl */ `${HEAD}
uniform float threshold;

void main() {
  vec4 src = sampleAt(vec2(0.0));
  float lightness = 0.5 * (max(src.r, max(src.g, src.b)) + min(src.r, min(src.g, src.b)));
  // Only the light above the threshold: all of it would turn a bright scene white.
  float excess = max(lightness - threshold * src.a, 0.0);
  gl_FragColor = src * min(excess / max(lightness, 0.0001), 1.0);
}`,

  kawase: /* glsl */ `${HEAD}
uniform vec2 uOffset;

void main() {
  vec2 mirrored = vec2(uOffset.x, -uOffset.y);
  gl_FragColor = 0.25 * (
    texture2D(uSampler, vTextureCoord + uOffset) + texture2D(uSampler, vTextureCoord - uOffset) +
    texture2D(uSampler, vTextureCoord + mirrored) + texture2D(uSampler, vTextureCoord - mirrored));
}`,

  'bloom-composite': /* glsl */ `${HEAD}
uniform sampler2D bloomTexture;
uniform float bloomScale;
uniform float brightness;

void main() {
  vec4 src = sampleAt(vec2(0.0));
  vec3 rgb = clamp(src.rgb * brightness + texture2D(bloomTexture, vTextureCoord).rgb * bloomScale, 0.0, 1.0);
  // Light that spills past a cut-out covers only as much as it needs to show.
  gl_FragColor = vec4(rgb, max(src.a, max(rgb.r, max(rgb.g, rgb.b))));
}`,

  directional_blur: /* glsl */ `${HEAD}
uniform vec2 uVelocity;
uniform float uOffset;
uniform int uKernelSize;

void main() {
  if (uKernelSize == 0) {
    gl_FragColor = sampleAt(vec2(0.0));
    return;
  }
  // About a tap a unit: copies further apart would show as such.
  int taps = clamp(int(length(uVelocity) + 0.5), uKernelSize, 64);
  vec2 start = -0.5 * uVelocity - normalize(uVelocity) * uOffset;
  vec4 sum = vec4(0.0);
  for (int i = 0; i < taps; i++) sum += sampleAt(start + uVelocity * (float(i) + 0.5) / float(taps));
  gl_FragColor = sum / float(taps);
}`,

  rgb_split: /* glsl */ `${HEAD}
uniform vec2 red;
uniform vec2 green;
uniform vec2 blue;

void main() {
  vec4 r = sampleAt(red);
  vec4 g = sampleAt(green);
  vec4 b = sampleAt(blue);
  gl_FragColor = vec4(r.r, g.g, b.b, max(g.a, max(r.r, b.b)));
}`,

  emboss: /* glsl */ `${HEAD}
uniform float strength;

void main() {
  float slope = dot(sampleAt(vec2(1.0)).rgb - sampleAt(vec2(-1.0)).rgb, vec3(1.0 / 3.0));
  float alpha = sampleAt(vec2(0.0)).a;
  gl_FragColor = vec4(vec3(clamp(0.5 + slope * strength, 0.0, 1.0) * alpha), alpha);
}`,

  mosaic: /* glsl */ `${HEAD}
uniform vec2 size;
uniform vec4 filterArea;

void main() {
  // The grid hangs on the frame's origin, so padding around a clip does not move it.
  vec2 point = vTextureCoord * filterArea.xy + filterArea.zw;
  vec2 block = max(size, 0.001);
  gl_FragColor = sampleAt((floor(point / block) + 0.5) * block - point);
}`,

  noise: /* glsl */ `${HEAD}
uniform float uNoise;
uniform float uSeed;

// An integer hash: the same grain on every graphics card, without a pattern at any size.
float grain() {
  highp uvec2 pixel = uvec2(gl_FragCoord.xy);
  highp uint state = pixel.x * 374761393u + pixel.y * 668265263u + uint(uSeed * 16777216.0) * 2246822519u;
  state = (state ^ (state >> 15)) * 2246822519u;
  state = (state ^ (state >> 13)) * 3266489917u;
  return float(state >> 8) / 16777216.0 - 0.5;
}

void main() {
  vec4 src = sampleAt(vec2(0.0));
  gl_FragColor = vec4(clamp(src.rgb + grain() * uNoise * src.a, 0.0, src.a), src.a);
}`,
}
