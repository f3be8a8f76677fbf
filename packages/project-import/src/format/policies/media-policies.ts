/*
 * Lists what the import accepts of sounds, recordings, media sources, and the settings of playback
 * and export. Owner entries add members to rows, clips and media, while payloads hold shapes under
 * `B.` keys. Some payloads delegate once more: a setting under `B.settings.` can point to
 * `B.output.` or `B.sourceSelection.`, and inline media data can point to `G.media.data`, which
 * the registry adds.
 */
import { mediaSourceFields } from '../records/document.ts'
import {
  acceleration,
  DEFAULT_M3U8_RESOLUTION,
  NEUTRAL_OUTPUT_SETTINGS,
} from '../records/settings.ts'
import {
  boolean,
  delegated,
  each,
  nonRendering,
  number,
  oneOf,
  pair,
  text,
  union,
} from '../shape.ts'
import { payloads, type PolicyTable } from './source-policy.ts'

const MAX_VOLUME_PERCENT = 200

/**
 * The list holds the 201 whole numbers from 0 to 200, hence the `+ 1`; a fraction such as 62.5 is
 * not among them.
 */
const volumePercent = oneOf(
  ...Array.from({ length: MAX_VOLUME_PERCENT + 1 }, (_, percent) => percent),
)

/**
 * Each neutral output setting becomes a link under the settings, with its neutral value as the
 * second argument. The key is built from the name alone, so a name added to the neutral settings
 * needs a payload under `B.output.` as well.
 */
const outputLinks = Object.fromEntries(
  Object.entries(NEUTRAL_OUTPUT_SETTINGS).map(([name, neutral]) => [
    name,
    delegated<unknown>(`B.output.${name}`, neutral),
  ]),
)

/**
 * The owners `layer`, `media`, `clip:video` and `clip:audio` also have entries in other tables.
 * The merge joins their custom data, and the later table wins a name that both use.
 */
export const mediaSettingsPolicies: PolicyTable = [
  ['layer', { source: 'Marks a row of sounds', customData: { audioLayer: boolean } }],
  [
    'clip:video',
    {
      source: 'What a video remembers of its recording',
      customData: nonRendering({
        realAssetSize: pair,
        voiceOver: boolean,
        voiceOverSource: oneOf('camera'),
      }),
    },
  ],
  [
    'clip:audio',
    { source: 'Marks a voice-over', customData: nonRendering({ voiceOver: boolean }) },
  ],
  [
    'media',
    {
      source: "Where a medium's bytes are, and what the library knows of it",
      fields: mediaSourceFields,
      customData: {
        initialVolume: volumePercent,
        ...each(boolean, 'isAsset', 'audioAsset', 'creativeOpsAsset', 'videoPreview'),
        // The format itself misspells these two.
        ...each(boolean, 'thumnailPreview', 'skipeable'),
        ...nonRendering(
          each(boolean, 'smartTemplate', 'smartTemplateThumbnail', 'smartTemplateVideoPreview'),
        ),
      },
    },
  ],
  ...payloads('The frame that a video holds', { 'B.freezeTime': number }),
  ...payloads('A medium stored inline', { 'B.media.data': union(text, delegated('G.media.data')) }),
  ...payloads(
    'Settings of playback and encoding',
    {
      ...each(boolean, 'useInternalTranscoder', 'encoderUseWebCodecs'),
      ...each(number, 'clipAudioSeekThreshold', 'clipVideoSeekThreshold', 'encoderDeadline'),
      encoderPreferredAcceleration: acceleration,
      encoderPerformanceMode: oneOf('quality', 'realtime'),
      m3u8MaxResolution: delegated<unknown>(
        'B.sourceSelection.m3u8MaxResolution',
        DEFAULT_M3U8_RESOLUTION,
      ),
      ...outputLinks,
    },
    'B.settings.',
  ),
  ...payloads('The largest rendition of a stream', { 'B.sourceSelection.m3u8MaxResolution': pair }),
  ...payloads(
    'Properties of the exported file',
    {
      encoderCodec: oneOf('h264', 'vp8', 'vp9'),
      encoderUseAlpha: boolean,
      ...each(number, 'encoderBitrate', 'encoderCrf', 'encoderKeyframeInterval'),
      encoderBitrateMode: oneOf('constant', 'variable'),
      encoderForcedCodecRFCString: text,
    },
    'B.output.',
  ),
]
