import {
  type CompositionTimeline,
  type EditorDocument,
  frameDurationTicks,
  type Layer,
  mapLayers,
  reconcileTransitions,
  type Tick,
} from '@kavrix/editor-document'

export const frameTicksOf = ({ project }: EditorDocument): Tick =>
  frameDurationTicks(project.timeline.fps)

export const snapToFrame = (ticks: Tick, frame: Tick): Tick => Math.round(ticks / frame) * frame
export const floorToFrame = (ticks: Tick, frame: Tick): Tick => Math.floor(ticks / frame) * frame

export function withTimeline(
  document: EditorDocument,
  fields: Partial<CompositionTimeline>,
): EditorDocument {
  const { project } = document
  return { ...document, project: { ...project, timeline: { ...project.timeline, ...fields } } }
}

/** Changes the rows below and above the captions alike. */
export function mapRows(document: EditorDocument, change: (row: Layer) => Layer): EditorDocument {
  return { ...document, project: mapLayers(document.project, change) }
}

/** Shortens or drops the transitions that their clips no longer have room for. */
export function withFittingTransitions(document: EditorDocument): EditorDocument {
  return mapRows(document, (row) => ({ ...row, clips: reconcileTransitions(row.clips, []) }))
}

export function truncateRowAt(row: Layer, endTicks: Tick): Layer {
  const clips = row.clips
    .filter(({ startTicks }) => startTicks < endTicks)
    .map((clip) =>
      clip.durationTicks !== undefined && clip.startTicks + clip.durationTicks > endTicks
        ? { ...clip, durationTicks: endTicks - clip.startTicks }
        : clip,
    )
  return { ...row, clips }
}
