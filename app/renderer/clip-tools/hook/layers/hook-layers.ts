import {
  type AudioClip,
  type EditorDocument,
  type Layer,
  secondsToTicks,
  type Tick,
  type VideoClip,
} from '@kavrix/editor-document'

import { PARKED_BROLL_ROW_ID } from '../../../editor/media/b-roll-clips.ts'
import {
  clipCovering,
  frameTicksOf,
  isHookId,
  mainAssetClips,
  mainRowOf,
  mapRows,
  snapToFrame,
  withFittingTransitions,
  withTimeline,
} from '../ranges/index.ts'
import {
  type CollectionHook,
  hookLeadTicks,
  type HookTeaser,
  hookTeaserId,
  hookTextLayerId,
  hookVoiceLayerId,
} from './collection-hook.ts'

const FLASH_FRAMES = 4

const withoutHookIds = <Item extends { id: string }>(items: readonly Item[]) =>
  items.filter(({ id }) => !isHookId(id))

function shiftRowsBy(document: EditorDocument, ticks: Tick): EditorDocument {
  if (ticks === 0) return document
  return mapRows(document, (row) => {
    if (row.id === PARKED_BROLL_ROW_ID) return row
    const clips = row.clips.map((clip) => ({
      ...clip,
      startTicks: Math.max(0, clip.startTicks + ticks),
    }))
    return { ...row, clips }
  })
}

export function stripHookLayers(document: EditorDocument): EditorDocument {
  const strip = (rows: readonly Layer[]) =>
    withoutHookIds(rows).map((row) => ({ ...row, clips: withoutHookIds(row.clips) }))
  const { layers, layersAboveCaptions } = document.project.timeline
  const stripped = withTimeline(
    { ...document, media: withoutHookIds(document.media) },
    {
      layers: strip(layers),
      ...(layersAboveCaptions && { layersAboveCaptions: strip(layersAboveCaptions) }),
    },
  )
  return shiftRowsBy(stripped, -hookLeadTicks(document))
}

/** Framed like the scene that it is taken from: another scene's crop would miss the faces. */
function teaserClipOf(document: EditorDocument, teaser: HookTeaser): VideoClip | undefined {
  const frame = frameTicksOf(document)
  const snap = (seconds: number) => snapToFrame(secondsToTicks(seconds), frame)
  const scenes = mainAssetClips(document)
  const middle = secondsToTicks((teaser.startTime + teaser.endTime) / 2)
  const scene = clipCovering(scenes, middle) ?? scenes[0]
  if (!scene) return undefined
  const { transitionOut: _transition, captioned: _captions, ...clip } = scene
  return {
    ...clip,
    id: hookTeaserId,
    contentInTicks: snap(teaser.startTime),
    durationTicks: snap(teaser.endTime - teaser.startTime),
    ...(teaser.transition === 'flash' && {
      transitionOut: {
        shader: { type: 'scene_flash', streak_strength: 0, flash_strength: 1 },
        beforeTicks: FLASH_FRAMES * frame,
        afterTicks: FLASH_FRAMES * frame,
      },
    }),
  }
}

function hookLeadClips(document: EditorDocument, { recording, teaser }: CollectionHook) {
  const clips: (VideoClip | AudioClip)[] = []
  let leadTicks = 0
  for (const clip of [recording?.clip, teaser && teaserClipOf(document, teaser)]) {
    if (!clip || clip.durationTicks <= 0) continue
    clips.push({ ...clip, startTicks: leadTicks })
    leadTicks += clip.durationTicks
  }
  return { clips, leadTicks }
}

/** The document with exactly this hook. */
export function applyHookLayers(document: EditorDocument, hook: CollectionHook): EditorDocument {
  const { text, recording, voiceOver } = hook
  const stripped = stripHookLayers(document)
  const { clips, leadTicks } = hookLeadClips(stripped, hook)
  const shifted = shiftRowsBy(stripped, leadTicks)
  const mainRow = mainRowOf(shifted)
  const { timeline } = shifted.project

  const layers = timeline.layers.map((row) =>
    row === mainRow ? { ...row, clips: [...clips, ...row.clips] } : row,
  )
  if (voiceOver) {
    layers.push({ id: hookVoiceLayerId, clips: [{ ...voiceOver.clip, startTicks: leadTicks }] })
  }
  const layersAboveCaptions = [...(timeline.layersAboveCaptions ?? [])]
  if (text) layersAboveCaptions.push({ id: hookTextLayerId, clips: [{ ...text, startTicks: 0 }] })

  const takes = [recording?.media, voiceOver?.media].filter((take) => take !== undefined)
  const media = [...new Set([...shifted.media, ...takes])]
  return withFittingTransitions(
    withTimeline({ ...shifted, media }, { layers, layersAboveCaptions }),
  )
}
