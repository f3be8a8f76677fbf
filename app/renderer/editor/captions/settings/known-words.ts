import {
  type CaptionWord,
  type Composition,
  mapLayers,
  secondsToTicks,
  type Tick,
  transcriptOf,
  type VideoClip,
  withDeletedWords,
  withNearbyWords,
} from '@kavrix/editor-document'

import { captionedVideoClips } from './captioned-clips.ts'

/** Of a video's content */
type ContentSpan = { fromTicks: Tick; toTicks: Tick }

type Words = readonly CaptionWord[]

const MARGIN_TICKS = secondsToTicks(2)

export const contentSpanOf = ({
  contentInTicks,
  durationTicks,
  speed = 1,
}: VideoClip): ContentSpan => ({
  fromTicks: contentInTicks,
  toTicks: contentInTicks + durationTicks * speed,
})

/** Those that begin in the span: a clip captions no others. */
const wordsFrom = ({ fromTicks, toTicks }: ContentSpan, words: Words): Words =>
  words.filter(({ startTicks }) => fromTicks <= startTicks && startTicks < toTicks)

const middleOf = ({ startTicks, endTicks }: CaptionWord) => (startTicks + endTicks) / 2

/** The words before and behind the known ones: within a list, nothing is looked for again. */
function wordsAround(known: Words, words: Words): { before: Words; after: Words } {
  const [first, last] = [known[0], known.at(-1)]
  if (!first || !last) return { before: [], after: words }
  return {
    before: words.filter((word) => middleOf(word) < first.startTicks),
    after: words.filter((word) => middleOf(word) > last.endTicks),
  }
}

/** The known words up to the span. No gap may stay between them and it, as nobody would fill it. */
function reachingTo({ fromTicks, toTicks }: ContentSpan, known: Words, words: Words): Words {
  const from = Math.min(fromTicks, known[0]?.startTicks ?? Infinity) - MARGIN_TICKS
  const to = Math.max(toTicks, known.at(-1)?.endTicks ?? -Infinity) + MARGIN_TICKS
  const near = words.filter(({ startTicks, endTicks }) => endTicks > from && startTicks < to)
  const { before, after } = wordsAround(known, near)
  return before.length + after.length > 0 ? [...before, ...known, ...after] : known
}

function isWithin({ fromTicks, toTicks }: ContentSpan, known: Words): boolean {
  const [first, last] = [known[0], known.at(-1)]
  return first !== undefined && first.startTicks <= fromTicks && toTicks <= last!.endTicks
}

/** Whether a word begins in the span that the known ones don't reach. */
function isSaidBeyond(span: ContentSpan, known: Words, words: Words): boolean {
  if (isWithin(span, known)) return false
  const { before, after } = wordsAround(known, wordsFrom(span, words))
  return before.length + after.length > 0
}

const NO_WORDS: Words = []

const knownWordsOf = ({ captions }: Composition, assetId: string): Words =>
  (captions && transcriptOf(captions.transcripts, assetId)) ?? NO_WORDS

/**
 * Adds the words near the span that lie before and behind the known ones, also to those that a clip
 * has of its own, which hide the transcript's.
 */
export function withWordsNear(
  project: Composition,
  assetId: string,
  span: ContentSpan,
  words: Words,
): Composition {
  const known = knownWordsOf(project, assetId)
  const reaching = reachingTo(span, known, words)
  const widened = reaching === known ? project : withTranscript(project, assetId, reaching)
  return mapVideoClips(widened, (clip) => {
    const own = clip.captioned?.words
    if (!own || clip.video.assetId !== assetId) return clip
    const wider = reachingTo(span, own, reaching)
    return wider === own ? clip : withNearbyWords(withOwnWords(clip, wider))
  })
}

/**
 * Adds what captioned clips lack of the heard words, as after an edge was pulled out. What somebody
 * corrected or deleted stays as it is.
 */
export function withMissingWords(
  project: Composition,
  heardIn: (assetId: string) => Words,
): Composition {
  return captionedVideoClips(project).reduce((changed, { clip }) => {
    const { assetId } = clip.video
    const span = contentSpanOf(clip)
    const [known, heard] = [knownWordsOf(changed, assetId), heardIn(assetId)]
    const shown = clip.captioned?.words ?? known
    const isLacking = isSaidBeyond(span, shown, heard) || isSaidBeyond(span, shown, known)
    return isLacking ? withWordsNear(changed, assetId, span, heard) : changed
  }, project)
}

/** The videos with captioned clips that reach beyond their words. */
export function assetsBeyondWords(project: Composition): ReadonlySet<string> {
  const assetIds = captionedVideoClips(project).flatMap(({ clip }) => {
    const { assetId } = clip.video
    const shown = clip.captioned?.words ?? knownWordsOf(project, assetId)
    return isWithin(contentSpanOf(clip), shown) ? [] : [assetId]
  })
  return new Set(assetIds)
}

/** Documents of earlier versions lack what was deleted of a clip's own words. */
export function withDeletionsKept(project: Composition): Composition {
  return mapVideoClips(project, (clip) => {
    const own = clip.captioned?.words
    if (!own) return clip
    const heard = wordsFrom(contentSpanOf(clip), knownWordsOf(project, clip.video.assetId))
    const kept = withDeletedWords(heard, own)
    return kept.length === own.length ? clip : withOwnWords(clip, kept)
  })
}

export function withTranscript(project: Composition, assetId: string, words: Words): Composition {
  const { captions } = project
  if (!captions) return project
  const transcripts = { ...captions.transcripts, [assetId]: [...words] }
  return { ...project, captions: { ...captions, transcripts } }
}

const withOwnWords = (clip: VideoClip, words: Words): VideoClip => ({
  ...clip,
  captioned: { ...clip.captioned, words: [...words] },
})

/** Changes the videos that stand on a row themselves, and those among what was cut. */
export function mapVideoClips(
  project: Composition,
  change: (clip: VideoClip) => VideoClip,
): Composition {
  const changed = mapLayers(project, (row) => ({
    ...row,
    clips: row.clips.map((item) => (item.kind === 'video' ? change(item) : item)),
  }))
  const { cutMaterial } = project.timeline
  if (!cutMaterial) return changed
  const scenes = cutMaterial.scenes.map((scene) => ({
    ...scene,
    clip: change(scene.clip),
    copies: scene.copies.map((copy) => ({ ...copy, clip: change(copy.clip) })),
  }))
  return {
    ...changed,
    timeline: { ...changed.timeline, cutMaterial: { ...cutMaterial, scenes } },
  }
}
