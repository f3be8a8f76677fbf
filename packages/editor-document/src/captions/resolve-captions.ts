import type { Tick } from '../time.ts'
import type {
  CaptionOverride,
  CaptionSettings,
  CaptionStyle,
  CaptionWord,
} from './caption-style.ts'
import { writtenWords } from './deleted-words.ts'

export type ResolvedCaptions = {
  settings: CaptionSettings
  words: CaptionWord[]
  fromTicks: Tick
  toTicks: Tick
  hidden: boolean
}

type CaptionedClip = {
  captioned?: CaptionOverride
  video: { assetId: string }
  contentInTicks: Tick
  durationTicks: Tick
  speed?: number
}

/** The captions in force for a clip: each setting of the clip replaces the project's whole. */
export function resolveClipCaptions(captions: CaptionStyle, clip: CaptionedClip): ResolvedCaptions {
  const { transcripts, ...settings } = captions
  const { words: _words, fromTicks: _from, toTicks: _to, ...overrides } = clip.captioned ?? {}
  const set = Object.entries(overrides).filter(([, value]) => value !== undefined)
  return {
    settings: { ...settings, ...Object.fromEntries(set) },
    words: writtenWords(storedWordsOf(transcripts, clip)),
    ...captionSpanOf(captions, clip),
  }
}

const NO_WORDS: CaptionWord[] = []

/** With those that somebody has deleted. */
export const storedWordsOf = (
  transcripts: CaptionStyle['transcripts'],
  { captioned, video }: Pick<CaptionedClip, 'captioned' | 'video'>,
): CaptionWord[] => captioned?.words ?? transcriptOf(transcripts, video.assetId) ?? NO_WORDS

/** The source span that is captioned, without the cost of resolving every setting. */
export function captionSpanOf(
  captions: Pick<CaptionStyle, 'hidden'>,
  { captioned = {}, contentInTicks, durationTicks, speed = 1 }: CaptionedClip,
): Pick<ResolvedCaptions, 'fromTicks' | 'toTicks' | 'hidden'> {
  return {
    fromTicks: captioned.fromTicks ?? contentInTicks,
    toTicks: captioned.toTicks ?? contentInTicks + durationTicks * speed,
    hidden: (captioned.hidden ?? captions.hidden) === true,
  }
}

/** Asset ids are free texts, so a name that every object inherits must not pass for a transcript. */
export function transcriptOf(
  transcripts: CaptionStyle['transcripts'],
  assetId: string,
): CaptionWord[] | undefined {
  return Object.hasOwn(transcripts, assetId) ? transcripts[assetId] : undefined
}
