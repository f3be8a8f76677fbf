import {
  allLayers,
  type AudioClip,
  type EditorDocument,
  itemDurationTicks,
  type MediaReference,
  type TextClip,
  type Tick,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'

import { contentEndOf, hookIdPrefix, type KeptRange, mainRowOf } from '../ranges/index.ts'

export const hookTextId = `${hookIdPrefix}-text`
const hookRecordingId = `${hookIdPrefix}-recording`
const hookVoiceOverId = `${hookIdPrefix}-voice-over`
export const hookTeaserId = `${hookIdPrefix}-teaser`
export const hookTextLayerId = `${hookIdPrefix}-text-layer`
export const hookVoiceLayerId = `${hookIdPrefix}-voice-layer`

export type HookTeaser = KeptRange & { transition: 'cut' | 'flash' }
type HookTake = { clip: VideoClip | AudioClip; media: MediaReference }

/** Only the teaser is made here. The other parts come from the editor and are carried as they are. */
export type CollectionHook = {
  text: TextClip | null
  teaser: HookTeaser | null
  recording: HookTake | null
  voiceOver: HookTake | null
}

const allClips = ({ project }: EditorDocument) => allLayers(project).flatMap(({ clips }) => clips)

function findClipById(document: EditorDocument, id: string) {
  return allClips(document).find((clip) => clip.id === id)
}

export type HookLead = { startTicks: Tick; durationTicks: Tick }

/** What the recording and the teaser take of the main row. People may put pictures before them. */
export function hookLeadOf(document: EditorDocument): HookLead {
  const clips = (mainRowOf(document)?.clips ?? []).filter(
    ({ id }) => id === hookTeaserId || id === hookRecordingId,
  )
  const durationTicks = clips.reduce((sum, clip) => sum + itemDurationTicks(clip), 0)
  return { startTicks: clips[0]?.startTicks ?? 0, durationTicks }
}

export function readCollectionHook(document: EditorDocument): CollectionHook {
  const text = allClips(document).find(
    (clip): clip is TextClip => clip.kind === 'text' && clip.id.startsWith(hookTextId),
  )
  return {
    text: text ?? null,
    teaser: teaserOf(document),
    recording: hookClipMedia(document, hookRecordingId),
    voiceOver: hookClipMedia(document, hookVoiceOverId),
  }
}

function teaserOf(document: EditorDocument): HookTeaser | null {
  const clip = findClipById(document, hookTeaserId)
  if (clip?.kind !== 'video') return null
  return {
    startTime: ticksToSeconds(clip.contentInTicks),
    endTime: ticksToSeconds(contentEndOf(clip)),
    transition: clip.transitionOut ? 'flash' : 'cut',
  }
}

function hookClipMedia(document: EditorDocument, id: string): HookTake | null {
  const clip = findClipById(document, id)
  if (clip?.kind !== 'video' && clip?.kind !== 'audio') return null
  const { assetId } = clip.kind === 'video' ? clip.video : clip.audio
  const media = document.media.find((reference) => reference.id === assetId)
  return media ? { clip, media } : null
}
