import {
  type Composition,
  type FieldsOf,
  findClip,
  isFramedClip,
  type LayoutCell,
  setClipFraming,
  setItemTransform,
  setLayoutCell,
  type Transform,
  type VisualClip,
} from '@kavrix/editor-document'

import { layoutCellTransform } from '../../../canvas/geometry/index.ts'

/** A clip, or one further cell of its layout, which has a place and a frame of its own. */
export type ClipPart = { id: string; cell?: number }

const UNFRAMED = { crop: undefined, zoom: undefined, cornerRadius: undefined, stroke: undefined }

/** The clip as that part of it is placed and framed. */
export function shownPartOf<Clip extends VisualClip>(clip: Clip, cell: number | undefined): Clip {
  const own = cell !== undefined && isFramedClip(clip) && clip.layout?.cells[cell]
  return own ? { ...clip, ...UNFRAMED, ...own } : clip
}

export function framePart(
  project: Composition,
  { id, cell }: ClipPart,
  fields: FieldsOf<LayoutCell>,
): Composition {
  return cell === undefined
    ? setClipFraming(project, id, fields)
    : setLayoutCell(project, id, cell, fields)
}

export function placePart(
  project: Composition,
  { id, cell }: ClipPart,
  fields: Partial<Transform>,
): Composition {
  const clip = findClip(project, id)
  if (cell === undefined || !clip) return setItemTransform(project, id, fields)
  const transform = { ...layoutCellTransform(clip, cell), ...fields }
  return setLayoutCell(project, id, cell, { transform })
}
