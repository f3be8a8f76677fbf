export {
  buildAvcDescription,
  nalUnitsOfSample,
  parseAvcDescription,
  splitNalUnits,
} from './avc-configuration.ts'
export type { AvcConfiguration } from './avc-configuration.ts'
export { decoderHoldFromSps } from './sps.ts'
