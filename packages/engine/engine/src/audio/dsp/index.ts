export { mixChannels } from './mix-channels.ts'
export { createResampler, resampleAudio } from './resampler.ts'
export type { Resampler } from './resampler.ts'
export {
  emptyChannels,
  endOf,
  joinChannels,
  MOST_OUTPUT_FRAMES,
  runToEnd,
} from './source-frames.ts'
export type { Channels } from './source-frames.ts'
export { createStretcher, stretchAudio } from './stretcher.ts'
export type { Stretcher } from './stretcher.ts'
