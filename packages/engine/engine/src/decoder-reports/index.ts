export {
  MediumError,
  VideoDecoderCreationError,
  VideoDecoderStallError,
  VideoWaitStalledError,
} from './decoder-errors.ts'
export { videoTrace } from './video-trace.ts'
