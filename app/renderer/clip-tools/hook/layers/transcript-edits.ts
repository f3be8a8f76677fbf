import {
  type CaptionWord,
  type EditorDocument,
  secondsToTicks,
  type TimelineItem,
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

function withMainTranscript(document: EditorDocument, words: CaptionWord[]): EditorDocument {
  const assetId = mainVideoAssetId(document)
  const { project } = document
  if (assetId === null || !project.captions) return document
  const transcripts = { ...project.captions.transcripts, [assetId]: words }
  return { ...document, project: { ...project, captions: { ...project.captions, transcripts } } }
}

/** The main video's transcript becomes those of the words that lie near the window. */
export function refitTranscript(
  document: EditorDocument,
  window: KeptRange,
  words: readonly TimedWord[],
): EditorDocument {
  const near = words.filter(
    ({ startTime, endTime }) =>
      endTime > window.startTime - WINDOW_MARGIN_SECS &&
      startTime < window.endTime + WINDOW_MARGIN_SECS,
  )
  return withMainTranscript(document, near.map(storedWordOf))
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
    return [
      ...old.filter(({ startTicks }) => startTicks < from),
      ...words.map((word) => ({ ...storedWordOf(word), ...(phrase !== undefined && { phrase }) })),
      ...old.filter(({ startTicks }) => startTicks >= to),
    ]
  }

  function fixOwnWords<Item extends TimelineItem>(clip: Item): Item {
    if (clip.kind !== 'video' || clip.video.assetId !== assetId) return clip
    if (!clip.captioned?.words || clip.contentInTicks >= to || contentEndOf(clip) <= from) {
      return clip
    }
    return { ...clip, captioned: { ...clip.captioned, words: replaceIn(clip.captioned.words) } }
  }

  const fixed = withMainTranscript(document, replaceIn(storedMainTranscript(document) ?? []))
  const scenes = cutMaterialOf(fixed).scenes.map((scene) => withClips(scene, fixOwnWords))
  const whole = withCutMaterial(fixed, { scenes })
  return mapRows(whole, (row) => ({ ...row, clips: row.clips.map(fixOwnWords) }))
}
