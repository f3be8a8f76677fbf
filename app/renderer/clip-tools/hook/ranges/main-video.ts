import {
  type CaptionWord,
  type EditorDocument,
  mainRowOf,
  type Tick,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import type { TimedWord } from '../../words/index.ts'
import { cutMaterialOf } from './rows.ts'

export { isSameSourceClip, mainRowOf } from '@kavrix/editor-document'

/** Seconds of the main video's content, played at its own speed unless another one is given. */
export type KeptRange = { startTime: number; endTime: number; speed?: number }

/** All material of the opening hook has ids that begin so. */
export const hookIdPrefix = 'collection-hook'
const isHookId = (id: string): boolean => id.startsWith(hookIdPrefix)

export function mainVideoClips(document: EditorDocument): VideoClip[] {
  const clips = mainRowOf(document)?.clips ?? []
  return clips.filter((clip): clip is VideoClip => clip.kind === 'video' && !isHookId(clip.id))
}

/** The first video of the row, or of those that have a transcript: an intro before it has none. */
export function mainVideoAssetId(document: EditorDocument): string | null {
  const transcripts = document.project.captions?.transcripts ?? {}
  const assetIds = mainVideoClips(document).map(({ video }) => video.assetId)
  return assetIds.find((id) => Object.hasOwn(transcripts, id)) ?? assetIds[0] ?? null
}

/** The cuts of the main video, without an intro, an outro or other videos beside them. */
export function mainAssetClips(document: EditorDocument): VideoClip[] {
  return mainVideoClips(document).filter(isOfMainVideo(document))
}

export function isOfMainVideo(document: EditorDocument): (clip: VideoClip) => boolean {
  const assetId = mainVideoAssetId(document)
  return ({ video }) => video.assetId === assetId
}

export function contentEndOf({ contentInTicks, durationTicks, speed = 1 }: VideoClip): Tick {
  return contentInTicks + durationTicks * speed
}

export function clipCovering(clips: readonly VideoClip[], contentTicks: Tick) {
  return clips.find(
    (clip) => clip.contentInTicks <= contentTicks && contentTicks < contentEndOf(clip),
  )
}

export function keptRangeOf(clip: VideoClip): KeptRange {
  return {
    startTime: ticksToSeconds(clip.contentInTicks),
    endTime: ticksToSeconds(contentEndOf(clip)),
    ...(clip.speed && clip.speed !== 1 && { speed: clip.speed }),
  }
}

export function keptRanges(document: EditorDocument): KeptRange[] {
  return mainAssetClips(document).map(keptRangeOf)
}

/** What cuts took out of the clip and a return would bring back as it was. */
export const cutClips = (document: EditorDocument): VideoClip[] =>
  cutMaterialOf(document)
    .scenes.map(({ clip }) => clip)
    .filter(isOfMainVideo(document))

/** Where each kept range starts in the clip, in seconds. */
export function keptRangeStarts(document: EditorDocument): number[] {
  return mainAssetClips(document).map(({ startTicks }) => ticksToSeconds(startTicks))
}

export function mainVideoStartSeconds(document: EditorDocument): number {
  return keptRangeStarts(document)[0] ?? 0
}

export function storedMainTranscript(document: EditorDocument): CaptionWord[] | undefined {
  const assetId = mainVideoAssetId(document)
  const transcripts = document.project.captions?.transcripts ?? {}
  return assetId !== null && Object.hasOwn(transcripts, assetId) ? transcripts[assetId] : undefined
}

const NO_WORDS: TimedWord[] = []
const timedWords = new WeakMap<CaptionWord[], TimedWord[]>()

/** The same list for as long as the stored words are the same. */
export function mainTranscript(document: EditorDocument): TimedWord[] {
  const stored = storedMainTranscript(document)
  if (!stored) return NO_WORDS
  const words =
    timedWords.get(stored) ??
    stored.map(({ text, startTicks, endTicks }) => ({
      text,
      startTime: ticksToSeconds(startTicks),
      endTime: ticksToSeconds(endTicks),
    }))
  timedWords.set(stored, words)
  return words
}
