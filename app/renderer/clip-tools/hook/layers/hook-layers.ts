import {
  type AudioClip,
  type EditorDocument,
  itemDurationTicks,
  type Layer,
  secondsToTicks,
  type Tick,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

import { PARKED_BROLL_ROW_ID } from '../../../editor/media/b-roll-clips.ts'
import {
  clipCovering,
  cutMaterialOf,
  endRowsWithFilm,
  frameTicksOf,
  hookIdPrefix,
  mainAssetClips,
  mainRowOf,
  mapRows,
  snapToFrame,
  withCutMaterial,
  withOwnEnds,
  withTimeline,
} from '../ranges/index.ts'
import {
  type CollectionHook,
  type HookLead,
  hookLeadOf,
  type HookTeaser,
  hookTeaserId,
  hookTextId,
  hookTextLayerId,
  hookVoiceLayerId,
} from './collection-hook.ts'

const FLASH_FRAMES = 4

/** Takes out the media and clips whose ids begin so, and such rows unless more was put on them. */
function withoutIds(document: EditorDocument, prefix: string): EditorDocument {
  const others = <Item extends { id: string }>(items: readonly Item[]) =>
    items.filter(({ id }) => !id.startsWith(prefix))
  const strip = (rows: readonly Layer[]) =>
    rows
      .map((row) => ({ ...row, clips: others(row.clips) }))
      .filter(({ id, clips }) => clips.length > 0 || !id.startsWith(prefix))
  const { layers, layersAboveCaptions } = document.project.timeline
  const stripped = withTimeline(
    { ...document, media: others(document.media) },
    {
      layers: strip(layers),
      ...(layersAboveCaptions && { layersAboveCaptions: strip(layersAboveCaptions) }),
    },
  )
  return withCutMaterial(stripped, { layers: strip(cutMaterialOf(document).layers) })
}

/** A line of the editor's own that the clip opens with. */
export const withoutHookText = (document: EditorDocument): EditorDocument =>
  withoutIds(document, hookTextId)

/** What stands before the lead or begins over it stays there, and the rest follows its end. */
function followLead(document: EditorDocument, before: HookLead, leadTicks: Tick): EditorDocument {
  const startOf = ({ startTicks }: TimelineItem): Tick => {
    const untilEnd = before.startTicks + before.durationTicks - startTicks
    if (startTicks < before.startTicks) return startTicks
    if (untilEnd <= 0) return startTicks - before.durationTicks + leadTicks
    return Math.min(startTicks, before.startTicks + leadTicks)
  }
  const move = (row: Layer): Layer =>
    row.id === PARKED_BROLL_ROW_ID
      ? row
      : { ...row, clips: row.clips.map((clip) => ({ ...clip, startTicks: startOf(clip) })) }
  const layers = cutMaterialOf(document).layers.map(move)
  return withCutMaterial(mapRows(document, move), { layers })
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
    durationTicks: snap((teaser.endTime - teaser.startTime) / (clip.speed ?? 1)),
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
  return [recording?.clip, teaser && teaserClipOf(document, teaser)].filter(
    (clip): clip is VideoClip | AudioClip => (clip?.durationTicks ?? 0) > 0,
  )
}

/** The main row has no gaps. */
function laidEndToEnd(clips: readonly TimelineItem[]): TimelineItem[] {
  let startTicks = 0
  return clips.map((clip) => {
    const laid = { ...clip, startTicks }
    startTicks += itemDurationTicks(clip)
    return laid
  })
}

function withClipOn(rows: readonly Layer[], id: string, clip: TimelineItem): Layer[] {
  const row = rows.find((each) => each.id === id)
  const filled = { ...row, id, clips: [clip, ...(row?.clips ?? [])] }
  return row ? rows.map((each) => (each === row ? filled : each)) : [...rows, filled]
}

/** The document with exactly this hook. */
export function applyHookLayers(document: EditorDocument, hook: CollectionHook): EditorDocument {
  const { text, recording, voiceOver } = hook
  const before = hookLeadOf(document)
  const stripped = withoutIds(withOwnEnds(document), hookIdPrefix)
  const lead = hookLeadClips(stripped, hook)
  const leadTicks = lead.reduce((sum, { durationTicks }) => sum + durationTicks, 0)
  const opening = (mainRowOf(stripped)?.clips ?? []).filter(
    ({ startTicks }) => startTicks < before.startTicks,
  ).length
  const shifted = followLead(stripped, before, leadTicks)
  const mainRow = mainRowOf(shifted)
  const { timeline } = shifted.project

  const below = timeline.layers.map((row) =>
    row === mainRow
      ? { ...row, clips: laidEndToEnd(row.clips.toSpliced(opening, 0, ...lead)) }
      : row,
  )
  const above = timeline.layersAboveCaptions ?? []
  const spoken = voiceOver && { ...voiceOver.clip, startTicks: before.startTicks + leadTicks }
  const layers = spoken ? withClipOn(below, hookVoiceLayerId, spoken) : below
  const layersAboveCaptions = text
    ? withClipOn(above, hookTextLayerId, { ...text, startTicks: 0 })
    : above

  const takes = [recording?.media, voiceOver?.media].filter((take) => take !== undefined)
  const media = [...new Set([...shifted.media, ...takes])]
  const hooked = withTimeline({ ...shifted, media }, { layers, layersAboveCaptions })
  return endRowsWithFilm(document, hooked)
}
