/*
 * Describes the saved engine settings as one object with two sorts of members. Ordinary members
 * carry a direct shape, while members made by `governedBy` name a policy and the neutral value
 * that passes without it. The neutral output values and the default resolution are exported, so
 * other modules can use the same values that the descriptor compares with.
 */
import { boolean, delegated, each, list, number, object, oneOf } from '../shape.ts'

/**
 * Changing this pair also changes the neutral value of `m3u8MaxResolution`.
 */
export const DEFAULT_M3U8_RESOLUTION = [1920, 1080]

/**
 * Constrains the decoder's preference only; the encoder's preference is delegated to table B, with
 * `prefer-hardware` as its neutral value.
 */
export const acceleration = oneOf('prefer-hardware', 'prefer-software', 'no-preference')

/** Settings that a policy of this table governs, each with its neutral value. */
function governedBy(table: string, neutralValues: Record<string, unknown>) {
  // With table `D` and `{ subtitlesScaleOnResize: false }` this makes a member of that name whose
  // policy is `D.settings.subtitlesScaleOnResize` and whose neutral list is `[false]`. An array
  // counts as one neutral value: `[1920, 1080]` is stored as `[[1920, 1080]]`.
  const fields = Object.entries(neutralValues).map(
    ([name, neutral]) => [name, delegated(`${table}.settings.${name}`, neutral)] as const,
  )
  return Object.fromEntries(fields)
}

/**
 * Spread into the table B settings below, so an edit here also changes which encoder values pass
 * without a policy.
 */
export const NEUTRAL_OUTPUT_SETTINGS = {
  encoderCodec: 'h264',
  encoderUseAlpha: false,
  encoderBitrate: 5_000_000,
  encoderBitrateMode: 'constant',
  encoderCrf: 23,
  encoderForcedCodecRFCString: '',
  encoderKeyframeInterval: 150,
}

/** The older editor's engine settings; none of them is converted. */
export const settings = object({
  ...each(boolean, 'clipAudioStoreSamples', 'clipAudioSampleForceMono'),
  clipAudioSampleRate: number,
  clipAudioMonoMixType: oneOf(
    'average',
    'absolute-average',
    'peak-min',
    'peak-max',
    'absolute-max',
    'absolute-min',
  ),
  clipAudioMonoChannelsWeight: list(number),
  ...each(boolean, 'clipVideoStoreSamples', 'clipVideoStoreFilmstrip'),
  ...each(number, 'clipVideoFilmstripInterval', 'clipVideoFilmstripMaxFrames'),
  ...each(number, 'clipVideoFilmstripMaxHeight', 'clipVideoFilmstripMaxWidth'),
  clipVideoFilmstripMaxWorkers: number,
  ...each(
    boolean,
    'clipVideoFilmstripKeyframesOnly',
    'clipImageLoadOnInit',
    'clipVideoDynamicLoad',
  ),
  clipVideoDynamicLoadTime: number,
  ...each(boolean, 'renderShowPreview', 'renderAudioUseWorker', 'renderVideoUseDirectFrames'),
  ...each(boolean, 'renderUseChunkedOutput', 'renderFixAntialiasDiagonal'),
  ...each(number, 'renderMaxQueueSize', 'renderThrottleFactor', 'renderCancelFailTimeout'),
  renderChunkedOutputMaxSize: number,
  ...each(boolean, 'decoderUseWebCodecs', 'decoderUseSeparateWorker', 'decoderUseSubImage'),
  decoderPreferredAcceleration: acceleration,
  mediaHashAlgorithm: oneOf('SHA256', 'XXHash128', 'XXHash64'),
  ...governedBy('B', {
    m3u8MaxResolution: DEFAULT_M3U8_RESOLUTION,
    useInternalTranscoder: true,
    clipAudioSeekThreshold: 0.1,
    clipVideoSeekThreshold: 0,
    encoderUseWebCodecs: true,
    encoderPerformanceMode: 'quality',
    encoderDeadline: 10_000,
    encoderPreferredAcceleration: 'prefer-hardware',
    ...NEUTRAL_OUTPUT_SETTINGS,
  }),
  ...governedBy('D', { subtitlesScaleOnResize: false, subtitlesAutoWrapOnResize: false }),
  ...governedBy('H', { viewAutoLayoutOnResize: 'none' }),
})
