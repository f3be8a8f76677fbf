/*
 * Holds the shader sources for blurs that run along one direction per pass. The two Gaussian
 * fragment shaders get their sums from one generator and differ in reach, sigma and the way the
 * step between taps is given. The scene blur is a pair of its own: its vertex shader places five
 * taps and its fragment shader weighs them with fixed numbers.
 */
import { FRAGMENT_HEAD } from './quad-sources.ts'

const GAUSSIAN9_SIGMA = 2.6
export const GAUSSIAN9_REACH = 6
const GAUSSIAN25_SIGMA = 6
export const GAUSSIAN25_REACH = 12

/** The weighted taps along `tapStep`, written out so that no weight is computed per pixel. */
const gaussianSum = (reach: number, sigma: number): string => {
  // A reach of 6 gives the 13 offsets from -6 to 6.
  const offsets = Array.from({ length: 2 * reach + 1 }, (_, index) => index - reach)
  const weightAt = (offset: number): number => Math.exp(-(offset * offset) / (2 * sigma * sigma))
  const total = offsets.reduce((sum, offset) => sum + weightAt(offset), 0)
  const taps = offsets.map((offset) => {
    // Dividing by the total makes the weights add up to 1, so even areas keep their brightness.
    // toFixed also writes a decimal point, which GLSL ES needs because it does not turn integers
    // into floats by itself.
    const weight = (weightAt(offset) / total).toFixed(9)
    return `${weight} * texture(u_texture, v_uv + tapStep * ${offset.toFixed(1)})`
  })
  return taps.join('\n    + ')
}

export const GAUSSIAN9_FRAGMENT = `${FRAGMENT_HEAD}
uniform sampler2D u_texture;
uniform vec2 u_direction;

void main() {
  vec2 tapStep = u_direction;
  outColor = ${gaussianSum(GAUSSIAN9_REACH, GAUSSIAN9_SIGMA)};
}
`

/**
 * Dividing by the reach puts the outermost taps, at offset 12, uBlurRadius times inputSize.zw from
 * the centre; a radius of 6 spaces the taps by half of inputSize.zw.
 */
export const GAUSSIAN25_FRAGMENT = `${FRAGMENT_HEAD}
uniform sampler2D u_texture;
uniform vec4 inputSize;
uniform float uBlurRadius;
uniform vec2 uDirection;

void main() {
  vec2 tapStep = uDirection * inputSize.zw * uBlurRadius / ${GAUSSIAN25_REACH}.0;
  outColor = ${gaussianSum(GAUSSIAN25_REACH, GAUSSIAN25_SIGMA)};
}
`

export const SCENE_BLUR_VERTEX = `#version 300 es
precision highp float;
uniform mat3 u_projection;
uniform float u_strength;
uniform vec2 u_axis;
uniform vec4 u_inputSize;
uniform vec4 u_outputFrame;
out vec2 v_taps[5];

const vec2 CORNERS[4] = vec2[4](vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 1));
const int ORDER[6] = int[6](0, 1, 3, 3, 1, 2);

void main() {
  vec2 corner = CORNERS[ORDER[gl_VertexID]];
  vec2 place = u_outputFrame.xy + corner * max(u_outputFrame.zw, 0.0);
  gl_Position = vec4((u_projection * vec3(place, 1.0)).xy, 0.0, 1.0);
  vec2 base = corner * u_outputFrame.zw * u_inputSize.zw;
  for (int tap = 0; tap < 5; tap++) v_taps[tap] = base + float(tap - 2) * u_strength * u_axis;
}
`

/**
 * The outer weights count twice, so the sum is 0.999999 and brightness is kept.
 */
export const SCENE_BLUR_FRAGMENT = `#version 300 es
precision highp float;
uniform sampler2D u_texture;
in vec2 v_taps[5];
out vec4 outColor;

void main() {
  outColor = 0.153388 * (texture(u_texture, v_taps[0]) + texture(u_texture, v_taps[4]))
    + 0.221461 * (texture(u_texture, v_taps[1]) + texture(u_texture, v_taps[3]))
    + 0.250301 * texture(u_texture, v_taps[2]);
}
`
