import {
  clipOwnerOf,
  clipStyleShapeOf,
  layerOwner,
  type Owner,
  type ShapeDescriptor,
} from '../format/index.ts'
import { isFilledText, isRecord, type SavedRecord } from '../saved-values.ts'
import { checkSavedOwner, checkSavedShape } from './check-shape.ts'
import { type Reading, refuse, refusedSince } from './reading.ts'

export type RecordedClip = { clip: SavedRecord; path: string }

export type CheckedRows = {
  layerIds: Set<string>
  /** Every clip that is a record, omitted or not, in the order of the rows. */
  clips: RecordedClip[]
  /** The first clip of each id. */
  clipsById: Map<string, RecordedClip>
}

type ClipShapes = { owner: Owner; style: ShapeDescriptor }
type RowCheck = CheckedRows & { reading: Reading; shapesByType: Map<string, ClipShapes> }

/** These kinds keep stale links in their style after they were copied or given another medium. */
const FREE_MEDIA_LINK = new Set(['video', 'image', 'gif', 'lottie', 'CustomLottieClip'])
const FREE_CLIP_LINK = new Set([
  ...FREE_MEDIA_LINK,
  'CustomTextClip',
  'CaptionClip',
  'FrameClip',
  'GradientClip',
  'CustomGroupClip',
  'FaceClip',
])

export function checkRows(reading: Reading, layers: readonly unknown[]): CheckedRows {
  const rows: CheckedRows = { layerIds: new Set(), clips: [], clipsById: new Map() }
  const check: RowCheck = { ...rows, reading, shapesByType: new Map() }
  for (const [index, layer] of layers.entries()) {
    const path = `timeline.layers[${index}]`
    if (!checkLayer(check, layer, path)) reading.leftOut.push(path)
  }
  return rows
}

/** Answers whether the row stays. The clips of one that goes are checked and recorded all the same. */
function checkLayer(check: RowCheck, layer: unknown, path: string): boolean {
  const { reading, layerIds } = check
  checkSavedOwner(reading, layer, layerOwner, path)
  if (!isRecord(layer)) return false
  const { id, clips } = layer
  const hasOwnId = isFilledText(id) && !layerIds.has(id)
  if (hasOwnId) layerIds.add(id)
  else
    refuse(
      reading,
      `${path}.id`,
      'Invalid or duplicate layer ID; layer omitted from partial project',
    )
  if (!Array.isArray(clips)) {
    refuse(reading, `${path}.clips`, 'Expected saved clips')
    return false
  }
  for (const [index, clip] of clips.entries()) {
    const clipPath = `${path}.clips[${index}]`
    if (!checkClip(check, clip, clipPath)) reading.leftOut.push(clipPath)
  }
  return hasOwnId
}

/** Answers whether the clip stays. */
function checkClip(check: RowCheck, clip: unknown, path: string): boolean {
  const { reading, clipsById } = check
  const before = reading.issues.length
  const type = isRecord(clip) && typeof clip.type === 'string' ? clip.type : ''
  const shapes = shapesOf(check, type)
  checkSavedOwner(reading, clip, shapes.owner, path)
  if (!isRecord(clip)) return false

  const recorded = { clip, path }
  check.clips.push(recorded)
  if (isFilledText(clip.id) && !clipsById.has(clip.id)) clipsById.set(clip.id, recorded)
  else
    refuse(reading, `${path}.id`, 'Invalid or duplicate clip ID; clip omitted from partial project')

  if (clip.style !== undefined && !(clip.style === null && type === 'audio')) {
    checkSavedShape(reading, clip.style, shapes.style, `${path}.style`)
    for (const link of conflictingLinksOf(clip, type)) {
      refuse(reading, `${path}.style.${link}`, 'Conflicting saved style linkage')
    }
  }
  if (type === 'FaceClip') {
    const message = 'FaceClip is not main playback authoring'
    reading.issues.push({ code: 'template-authoring-project', path, message })
  }
  return !refusedSince(reading, before, [`${path}.customData`, `${path}.groupClips`])
}

function shapesOf({ shapesByType, reading }: RowCheck, type: string): ClipShapes {
  const shapes = shapesByType.get(type) ?? {
    owner: clipOwnerOf(type),
    style: clipStyleShapeOf(type, reading.registry),
  }
  shapesByType.set(type, shapes)
  return shapes
}

function conflictingLinksOf({ id, mediaDataId, style }: SavedRecord, type: string): string[] {
  if (!isRecord(style)) return []
  const links: string[] = []
  if (!FREE_CLIP_LINK.has(type) && style.clipId !== undefined && style.clipId !== id)
    links.push('clipId')
  const namesOtherMedia =
    style.mediaDataId !== undefined && style.mediaDataId !== (mediaDataId ?? '')
  if (!FREE_MEDIA_LINK.has(type) && namesOtherMedia) links.push('mediaDataId')
  return links
}
