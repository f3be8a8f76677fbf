import type { Size } from '../compositor/index.ts'

const FRAME_SAMPLE = /* glsl */ `
uniform vec2 u_filterZeroBorder;

vec4 filterFrameSample(sampler2D picture, vec2 uv) {
  vec2 coverage = mix(vec2(1.0), clamp((1.0 - uv) * inputSize.xy + 0.5, 0.0, 1.0), u_filterZeroBorder);
  return texture2D(picture, uv) * coverage.x * coverage.y;
}
`

/** Makes a filter's reads fade out past the right and bottom edges instead of repeating them. */
export const withZeroBorder = (filterText: string): string =>
  filterText
    .replaceAll('texture2D(', 'filterFrameSample(')
    .replace('void main(', `${FRAME_SAMPLE}\nvoid main(`)

/** For each axis, 1 where the edge fades: not on the display itself, nor on a power of two. */
export const zeroBorderOf = (input: Size, display: Size, scale: number): number[] => {
  const fillsDisplay =
    input.width === Math.round(display.width * scale) &&
    input.height === Math.round(display.height * scale)
  return [input.width, input.height].map((pixels) => {
    const units = Math.round(pixels / scale)
    return fillsDisplay || (units & (units - 1)) === 0 ? 0 : 1
  })
}
