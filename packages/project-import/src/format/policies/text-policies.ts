/*
 * Lists what the import accepts of a clip's text, motions and captions. Payloads under `C.` and
 * `D.` are shapes to which fields of clips, the library and the document delegate, and the owner
 * entries widen texts, captions, media and rows. Texts and captions stand in two tables, but both
 * take their style from the same group of fields.
 */
import { animationController, propertyAnimator } from '../records/animation.ts'
import {
  captionClipFields,
  captionClipKeys,
  librarySubtitles,
  subtitlesManager,
} from '../records/captions.ts'
import { textClipFields } from '../records/text-clips.ts'
import { clipTextStyleFields } from '../records/text-styles.ts'
import {
  boolean,
  dictionary,
  each,
  list,
  nonRendering,
  number,
  object,
  orNull,
  text,
} from '../shape.ts'
import { payloads, type PolicyTable } from './source-policy.ts'

/**
 * The shorthand makes the imported names part of the keys `C.animationController`,
 * `C.propertyAnimator` and `C.text`, so renaming an import here would change a key that clip
 * fields name.
 */
export const textPolicies: PolicyTable = [
  ...payloads(
    "A clip's text, motions and keyframes",
    { animationController, propertyAnimator, text },
    'C.',
  ),
  ['clip:CustomTextClip', { source: 'Runs and animators of a text', fields: textClipFields }],
  ['style:CustomTextClip', { source: 'The type and look of a text', fields: clipTextStyleFields }],
]

/**
 * The shape of one value in the `captions` dictionary of a medium.
 */
const transcription = object({
  ...each(text, 'transcriptionUrl', 'captionsUrl', 'taskId'),
  updatedAt: number,
})

/**
 * A dot in a name is plain text and not a path: `library.subtitles` becomes the key
 * `D.library.subtitles`, exactly as the library's `subtitles` field names it. `subtitlesUrl` is
 * accepted for videos and sounds, but only the one of a sound is wrapped in `nonRendering`.
 */
export const captionPolicies: PolicyTable = [
  ...payloads(
    'Built-in subtitles and the rows that hold captions',
    {
      subtitlesId: text,
      subtitlesOffset: number,
      subtitlesManager,
      'library.subtitles': list(librarySubtitles),
      captionLayerId: orNull(text),
      captionLayerIdsBySource: dictionary(text),
      'settings.subtitlesScaleOnResize': boolean,
      'settings.subtitlesAutoWrapOnResize': boolean,
    },
    'D.',
  ),
  [
    'document',
    { source: 'Sources left without captions', customData: { captionSourcesExcluded: list(text) } },
  ],
  [
    'media',
    { source: 'Transcriptions by language', customData: { captions: dictionary(transcription) } },
  ],
  [
    'layer',
    {
      source: 'Marks a row of captions',
      customData: { captionLayer: boolean, captionSourceLayerId: text },
    },
  ],
  ['clip:video', { source: "Where a video's words are", customData: { subtitlesUrl: text } }],
  [
    'clip:audio',
    { source: "Where a sound's words are", customData: nonRendering({ subtitlesUrl: text }) },
  ],
  [
    'clip:CaptionClip',
    {
      source: 'Words, style and owner of a caption',
      fields: captionClipFields,
      customData: captionClipKeys,
    },
  ],
  ['style:CaptionClip', { source: 'The type and look of a caption', fields: clipTextStyleFields }],
]
