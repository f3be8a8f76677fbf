export {
  buildAvcDescription,
  bytesOfSource,
  nalUnitsOfSample,
  parseAvcDescription,
  splitNalUnits,
} from './avc-configuration.ts'
export type { AvcConfiguration } from './avc-configuration.ts'
export { stateReorderDepth } from './reorder-depth.ts'
export { decoderHoldFromSps } from './sps.ts'
