import {
  type CaptionWord,
  type EditorDocument,
  secondsToTicks,
  withDeletedWords,
} from '@kavrix/editor-document'

import {
  mapVideoClips,
  withDeletionsKept,
  withTranscript,
  withWordsNear,
} from '../../../editor/captions/settings/index.ts'
import type { TimedWord } from '../../words/index.ts'
import {
  contentEndOf,
  type KeptRange,
  mainVideoAssetId,
  storedMainTranscript,
} from '../ranges/index.ts'

const storedWordOf = ({ text, startTime, endTime }: TimedWord): CaptionWord => ({
  text,
  startTicks: secondsToTicks(startTime),
  endTicks: secondsToTicks(endTime),
})

const contentSpanOf = ({ startTime, endTime }: KeptRange) => ({
  fromTicks: secondsToTicks(startTime),
  toTicks: secondsToTicks(endTime),
})

/** The document with what is said in and around the window of the main video. */
export function withMainWordsNear(
  document: EditorDocument,
  window: KeptRange,
  words: readonly TimedWord[],
): EditorDocument {
  const assetId = mainVideoAssetId(document)
  if (assetId === null) return document
  const known = withDeletionsKept(document.project)
  const project = withWordsNear(known, assetId, contentSpanOf(window), words.map(storedWordOf))
  return { ...document, project }
}

/** Also in the words that the editor gave a clip of its own, which hide the transcript's. */
export function replaceTranscriptRange(
  document: EditorDocument,
  range: KeptRange,
  words: readonly TimedWord[],
): EditorDocument {
  const assetId = mainVideoAssetId(document)
  if (assetId === null || !document.project.captions) return document
  const { fromTicks: from, toTicks: to } = contentSpanOf(range)

  function replaceIn(old: readonly CaptionWord[]): CaptionWord[] {
    const phrase = old.find(({ startTicks }) => startTicks >= from && startTicks < to)?.phrase
    return withDeletedWords(old, [
      ...old.filter(({ startTicks }) => startTicks < from),
      ...words.map((word) => ({ ...storedWordOf(word), ...(phrase !== undefined && { phrase }) })),
      ...old.filter(({ startTicks }) => startTicks >= to),
    ])
  }

  const transcript = replaceIn(storedMainTranscript(document) ?? [])
  const fixed = withTranscript(document.project, assetId, transcript)
  const project = mapVideoClips(fixed, (clip) => {
    const { captioned, video } = clip
    if (!captioned?.words || video.assetId !== assetId) return clip
    if (clip.contentInTicks >= to || contentEndOf(clip) <= from) return clip
    return { ...clip, captioned: { ...captioned, words: replaceIn(captioned.words) } }
  })
  return { ...document, project }
}
