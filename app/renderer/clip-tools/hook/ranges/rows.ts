/*
 * Small helpers that read and replace parts of a document's timeline without changing the document
 * they are given. Updates copy the document, project and timeline on the way down, so untouched
 * parts stay shared with the old one. Frame rounding takes its unit from the timeline's frame
 * rate.
 */
import {
  type CompositionTimeline,
  type CutMaterial,
  type EditorDocument,
  frameDurationTicks,
  type Layer,
  mapLayers,
  reconcileTransitions,
  type Tick,
} from '@kavrix/editor-document'

export const frameTicksOf = ({ project }: EditorDocument): Tick =>
  frameDurationTicks(project.timeline.fps)

/**
 * With a frame of 100 ticks, 160 snaps to 200 but floors to 100.
 */
export const snapToFrame = (ticks: Tick, frame: Tick): Tick => Math.round(ticks / frame) * frame
export const floorToFrame = (ticks: Tick, frame: Tick): Tick => Math.floor(ticks / frame) * frame

/**
 * The merge is shallow: a list of rows in the fields replaces the old list as a whole.
 */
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

const NOTHING_CUT: CutMaterial = { scenes: [], layers: [], ends: [], moments: [] }

export const cutMaterialOf = ({ project }: EditorDocument): CutMaterial =>
  project.timeline.cutMaterial ?? NOTHING_CUT

export function withCutMaterial(
  document: EditorDocument,
  fields: Partial<CutMaterial>,
): EditorDocument {
  // The old entry is taken out first, as spreading the timeline would otherwise bring it back when
  // nothing is cut any more.
  const { cutMaterial: _before, ...timeline } = document.project.timeline
  const cutMaterial = { ...cutMaterialOf(document), ...fields }
  // Without any cut the key is left out, so a film restored in full equals one that was never cut.
  const isEmpty = Object.values(cutMaterial).every((list) => list.length === 0)
  const project = {
    ...document.project,
    timeline: { ...timeline, ...(!isEmpty && { cutMaterial }) },
  }
  return { ...document, project }
}
