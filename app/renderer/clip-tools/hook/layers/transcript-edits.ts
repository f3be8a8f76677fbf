import {
  type CaptionWord,
  type EditorDocument,
  secondsToTicks,
  ticksToSeconds,
  type TimelineItem,
  type VideoClip,
  withDeletedWords,
  withNearbyWords,
} from '@kavrix/editor-document'

import type { TimedWord } from '../../words/index.ts'
import {
  contentEndOf,
  cutMaterialOf,
  type KeptRange,
  mainVideoAssetId,
  mapRows,
  storedMainTranscript,
  withClips,
  withCutMaterial,
} from '../ranges/index.ts'

const WINDOW_MARGIN_SECS = 2

const storedWordOf = ({ text, startTime, endTime }: TimedWord): CaptionWord => ({
  text,
  startTicks: secondsToTicks(startTime),
  endTicks: secondsToTicks(endTime),
})

function withMainTranscript(
  document: EditorDocument,
  words: readonly CaptionWord[],
): EditorDocument {
  const assetId = mainVideoAssetId(document)
  const { project } = document
  if (assetId === null || !project.captions) return document
  const transcripts = { ...project.captions.transcripts, [assetId]: [...words] }
  return { ...document, project: { ...project, captions: { ...project.captions, transcripts } } }
}

const wordsNear = (window: KeptRange, words: readonly TimedWord[]) =>
  words.filter(
    ({ startTime, endTime }) =>
      endTime > window.startTime - WINDOW_MARGIN_SECS &&
      startTime < window.endTime + WINDOW_MARGIN_SECS,
  )

const middleOf = ({ startTicks, endTicks }: CaptionWord) => (startTicks + endTicks) / 2

/**
 * The known words with those before and behind them, up to the window. No gap may stay between them
 * and the window: within a list, nothing is looked for again.
 */
function reachingTo(
  window: KeptRange,
  known: readonly CaptionWord[],
  words: readonly TimedWord[],
): readonly CaptionWord[] {
  const [first, last] = [known[0], known.at(-1)]
  if (!first || !last) return wordsNear(window, words).map(storedWordOf)
  const reach = {
    startTime: Math.min(window.startTime, ticksToSeconds(first.startTicks)),
    endTime: Math.max(window.endTime, ticksToSeconds(last.endTicks)),
  }
  const reached = wordsNear(reach, words).map(storedWordOf)
  const before = reached.filter((word) => middleOf(word) < first.startTicks)
  const after = reached.filter((word) => middleOf(word) > last.endTicks)
  return before.length + after.length > 0 ? [...before, ...known, ...after] : known
}

/**
 * Adds the words near the window that lie before and behind the known ones, also to those that the
 * editor gave a clip of its own, which hide the transcript's.
 */
export function withWordsNear(
  document: EditorDocument,
  window: KeptRange,
  words: readonly TimedWord[],
): EditorDocument {
  const known = storedMainTranscript(document) ?? []
  const reaching = reachingTo(window, known, words)
  const widened = reaching === known ? document : withMainTranscript(document, reaching)
  return mapMainClips(widened, (clip) => {
    const own = clip.captioned?.words
    if (!own) return clip
    // Documents of earlier versions lack what was deleted.
    const heard = known.filter(
      ({ startTicks }) => clip.contentInTicks <= startTicks && startTicks < contentEndOf(clip),
    )
    const wider = [...reachingTo(window, withDeletedWords(heard, own), words)]
    return withNearbyWords({ ...clip, captioned: { ...clip.captioned, words: wider } })
  })
}

/** Changes the clips of the main video, on every row and among what was cut. */
function mapMainClips(
  document: EditorDocument,
  change: (clip: VideoClip) => VideoClip,
): EditorDocument {
  const assetId = mainVideoAssetId(document)
  const isMain = (item: TimelineItem): item is VideoClip =>
    item.kind === 'video' && item.video.assetId === assetId
  const changeMain = (clip: VideoClip) => (isMain(clip) ? change(clip) : clip)
  const scenes = cutMaterialOf(document).scenes.map((scene) => withClips(scene, changeMain))
  return mapRows(withCutMaterial(document, { scenes }), (row) => ({
    ...row,
    clips: row.clips.map((item) => (isMain(item) ? change(item) : item)),
  }))
}

/** Also in the words that the editor gave a clip of its own, which hide the transcript's. */
export function replaceTranscriptRange(
  document: EditorDocument,
  range: KeptRange,
  words: readonly TimedWord[],
): EditorDocument {
  const assetId = mainVideoAssetId(document)
  if (assetId === null || !document.project.captions) return document
  const [from, to] = [secondsToTicks(range.startTime), secondsToTicks(range.endTime)]

  function replaceIn(old: readonly CaptionWord[]): CaptionWord[] {
    const phrase = old.find(({ startTicks }) => startTicks >= from && startTicks < to)?.phrase
    return withDeletedWords(old, [
      ...old.filter(({ startTicks }) => startTicks < from),
      ...words.map((word) => ({ ...storedWordOf(word), ...(phrase !== undefined && { phrase }) })),
      ...old.filter(({ startTicks }) => startTicks >= to),
    ])
  }

  const fixed = withMainTranscript(document, replaceIn(storedMainTranscript(document) ?? []))
  return mapMainClips(fixed, (clip) => {
    const { captioned } = clip
    if (!captioned?.words || clip.contentInTicks >= to || contentEndOf(clip) <= from) return clip
    return { ...clip, captioned: { ...captioned, words: replaceIn(captioned.words) } }
  })
}
