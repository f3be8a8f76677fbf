/*
 * Runs one effect over a texture as a sequence of passes. The uniforms common to the passes are
 * built once, then the passes are folded over the input, each drawing into a newly acquired
 * texture of the input's size. An intermediate goes back to the pool as soon as the next pass has
 * read it, which leaves just the result on loan.
 */
import {
  acquireFilledTexture,
  type Compositor,
  type CompositorTexture,
  drawQuad,
  type Rectangle,
  releaseTexture,
  type ShaderCatalogue,
  shaderProgramFor,
  type Size,
} from '../compositor/index.ts'
import { activeUniformsOf, type UniformValues } from '../shader-properties/index.ts'
import { type EffectPass, effectPasses, type EffectValues } from './effect-passes.ts'
import { zeroBorderOf } from './zero-border.ts'

const frameUniformsOf = (
  { width, height }: Size,
  frame: Rectangle,
  scale: number,
): UniformValues => {
  // Sizes reach the shaders in display units, so an effect looks alike at any scale: 960 pixels at
  // scale 0.5 are passed as 1920, with 0.5 / 960 = 1 / 1920 as the inverse.
  const inputSize = [width / scale, height / scale, scale / width, scale / height]
  return {
    inputSize,
    inputPixel: inputSize,
    outputFrame: [frame.x / scale, frame.y / scale, frame.width / scale, frame.height / scale],
    filterArea: [width / scale, height / scale, frame.x / scale, frame.y / scale],
    inputClamp: [
      0.5 / width,
      0.5 / height,
      (frame.width - 0.5) / width,
      (frame.height - 0.5) / height,
    ],
  }
}

/**
 * The input and the result hold their top row first. The input stays with the caller, who also
 * gives the result back to the pool. `frame` is in the input's pixels, `display` in display units.
 */
export const applyEffectChain = (
  compositor: Compositor,
  catalogue: ShaderCatalogue,
  input: CompositorTexture,
  type: string,
  values: EffectValues,
  seconds: number,
  display: Size,
  frame: Rectangle = { x: 0, y: 0, width: input.width, height: input.height },
  scale = 1,
  fadesAtEdges = true,
): CompositorTexture => {
  const { texturePool } = compositor
  const common = {
    ...frameUniformsOf(input, frame, scale),
    uTime: seconds,
    u_filterZeroBorder: fadesAtEdges ? zeroBorderOf(input, display, scale) : [0, 0],
  }
  const drawPass = (previous: CompositorTexture, pass: EffectPass): CompositorTexture => {
    try {
      const shader = shaderProgramFor(compositor, catalogue, pass.id, () => pass.fragment)
      return acquireFilledTexture(texturePool, input.width, input.height, (target) =>
        drawQuad(compositor, pass.source === 'original' ? input : previous, {
          shader,
          target,
          clear: true,
          blend: false,
          flipY: true,
          uniforms: activeUniformsOf({ ...common, ...pass.uniforms }, shader.parameters),
          textures: Object.fromEntries(
            Object.keys(pass.textures ?? {}).map((name) => [name, previous]),
          ),
        }),
      )
    } finally {
      // Runs after a failed pass too, so an error leaves no intermediate on loan. The input
      // belongs to the caller and must stay out of the pool here.
      if (previous !== input) releaseTexture(texturePool, previous)
    }
  }
  // An unknown type throws in this expansion, before a texture has been acquired.
  return effectPasses(
    type,
    values,
    seconds,
    input.width / scale,
    input.height / scale,
    scale,
  ).reduce(drawPass, input)
}
