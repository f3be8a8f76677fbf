export {
  buildAvcDescription,
  nalUnitsOfSample,
  parseAvcDescription,
  splitNalUnits,
} from './avc-configuration.ts'
export type { AvcConfiguration } from './avc-configuration.ts'
export { decoderHoldFromSps, H264SpsError, parseH264Sps } from './sps.ts'
