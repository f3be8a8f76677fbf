import {
  acquireFilledTexture,
  type Compositor,
  type CompositorTexture,
  drawQuad,
  shaderProgramFor,
} from '../compositor/index.ts'
import { toGlslEs3 } from '../shader-dialect/index.ts'

// A table is 8 x 8 tiles of 64 x 64 texels: blue picks the tile, red the column, green the row.
const LOOKUP_TEXT = /* glsl */ `
varying vec2 vTextureCoord;
uniform sampler2D uSampler;
uniform sampler2D lookup;
uniform float intensity;

vec3 lookedUp(vec2 redAndGreen, float blueLevel) {
  vec2 tile = vec2(mod(blueLevel, 8.0), floor(blueLevel / 8.0)) * 0.125;
  return texture2D(lookup, tile + 0.5 / 512.0 + (0.125 - 1.0 / 512.0) * redAndGreen).rgb;
}

void main() {
  vec4 src = texture2D(uSampler, vTextureCoord);
  vec3 colour = src.a > 0.0 ? clamp(src.rgb / src.a, 0.0, 1.0) : vec3(0.0);
  float blue = colour.b * 63.0;
  vec3 mapped = mix(lookedUp(colour.rg, floor(blue)), lookedUp(colour.rg, ceil(blue)), fract(blue));
  gl_FragColor = vec4(clamp(mix(colour, mapped, intensity), 0.0, 1.0) * src.a, src.a);
}`

export const LOOKUP_PROGRAM = { id: 'lut', fragment: toGlslEs3(LOOKUP_TEXT, 'highp') }

/** Keeps the row order. The caller gives the result back to the pool. */
export const applyColourLookup = (
  compositor: Compositor,
  input: CompositorTexture,
  table: CompositorTexture,
  intensity: number,
): CompositorTexture => {
  const { id, fragment } = LOOKUP_PROGRAM
  const shader = shaderProgramFor(compositor, compositor.shaderCatalogue, id, () => fragment)
  return acquireFilledTexture(compositor.texturePool, input.width, input.height, (target) =>
    drawQuad(compositor, input, {
      shader,
      target,
      clear: true,
      blend: false,
      flipY: true,
      uniforms: { intensity },
      textures: { lookup: table },
    }),
  )
}
