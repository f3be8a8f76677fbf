/** Effects and colour look-ups as passes over a texture, and the programs that a frame needs. */

export { applyColourLookup } from './colour-lookup.ts'
export { applyEffectChain } from './effect-chain.ts'
export { effectPadding, type EffectValues } from './effect-passes.ts'
export {
  buildEffectPrograms,
  listShaderFailures,
  type ShaderFailure,
  type ShaderNeeds,
} from './shader-needs.ts'
