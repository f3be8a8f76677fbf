/*
 * Turns a project assembled from saved values into one the decoder accepts, at the cost of the
 * parts it refuses. decodeAndRepair parses, takes the first issue, and lets removeFailedPart
 * follow that issue's path down through rows, groups and items to the smallest part it may drop.
 * The removals mutate `project` itself, and each pass parses it afresh, so no path outlives the
 * change it led to. Every removal is reported, and undefined comes back when the path leads to
 * nothing removable or the passes run out.
 */
import {
  allLayers,
  type Composition,
  type Layer,
  safeParseComposition,
  type SchemaIssue,
  type TimelineItem,
  walkItems,
} from '@kavrix/editor-document'

import type { ReportIssue } from '../issues/index.ts'

/**
 * Also the limit on removals: the pass after the 64th still decodes, but only to choose the
 * closing message.
 */
const MAX_DECODES = 64

/** What a clip can lose and still be the clip it was. */
const OPTIONAL_FIELDS = new Set([
  'backdrop',
  'transitionOut',
  'captioned',
  'layout',
  'effects',
  'animation',
  'lut',
  'colorAdjustments',
])

/** What was taken out of the project. */
type Repair = {
  /** The failure's own path, unless another is given. */
  path?: string
  /** Its name in the message. */
  omitted: string
  details: { part: string; layerId?: string; clipId?: string; type?: string }
}

/**
 * Decodes a project that was assembled from saved values. Where that fails, the one part that the
 * first failure names is removed from `project`, in place, and the decode is tried again.
 */
export function decodeAndRepair(
  project: Composition,
  report: ReportIssue,
): Composition | undefined {
  const fail = (path: string, message: string, details = {}) =>
    report({ code: 'importer-failure', path, message, details: { stage: 'decode', ...details } })

  for (let decodes = 1; ; decodes++) {
    const decoded = safeParseComposition(project)
    const failure = decoded.success ? undefined : decoded.issues[0]
    // With 63 bad clips, pass 64 succeeds and returns. With 64, pass 65 succeeds too late and
    // reports no convergence; with 65, pass 65 still fails and reports the decoder's message.
    const exhausted = decodes > MAX_DECODES
    if (decoded.success && !exhausted) return decoded.project
    if (!failure) {
      fail('', 'Decoder repair did not converge')
      return undefined
    }
    const { message } = failure
    // Indexes count in the project as it now stands: if clips 0 and 1 are bad and 0 is removed
    // first, the second is also reported at index 0.
    const path = failure.path.join('.')
    const repair = exhausted ? undefined : removeFailedPart(project, failure)
    if (!repair) {
      fail(path, `Imported project does not decode: ${message}`)
      return undefined
    }
    fail(repair.path ?? path, `${message}; ${repair.omitted} omitted`, {
      decoder: message,
      ...repair.details,
    })
  }
}

function removeFailedPart(
  project: Composition,
  { code, path, message }: SchemaIssue,
): Repair | undefined {
  const { timeline } = project
  const [root, member, ...inMember] = path
  const inTimeline = root === 'timeline' ? member : undefined
  // Tested before the rows, because a failure recognised by its message may carry a path into
  // `layers`, which would cost a clip instead of the role.
  if (
    inTimeline === 'mainLayerId' ||
    (code === 'custom' && message.startsWith('Main-track clip'))
  ) {
    delete timeline.mainLayerId
    return {
      path: 'timeline.mainLayerId',
      omitted: 'native main role',
      details: { part: 'mainLayerId' },
    }
  }
  if (inTimeline === 'layers' || inTimeline === 'layersAboveCaptions') {
    return removeFromRows(timeline[inTimeline] ?? [], inMember)
  }
  if (root === 'captions') {
    delete project.captions
    // The clips' own `captioned` fields go together with the captions, in rows of both kinds.
    for (const { clips } of allLayers(project)) removeFieldThroughout(clips, 'captioned')
    return { omitted: 'captions', details: { part: 'captions' } }
  }
  if (inTimeline === 'backdrop') {
    delete timeline.backdrop
    return { path: 'timeline.backdrop', omitted: 'project backdrop', details: { part: 'backdrop' } }
  }
  if (root === 'palette') {
    delete project.palette
    return { path: 'palette', omitted: 'project palette', details: { part: 'palette' } }
  }
  return undefined
}

function removeFromRows(
  layers: Layer[],
  [index, field, ...inClips]: SchemaIssue['path'],
): Repair | undefined {
  const layer = layers[Number(index)]
  if (!layer) return undefined
  if (field === 'clips') return removeFromItems(layer.clips, inClips)
  layers.splice(Number(index), 1)
  return { omitted: 'layer', details: { part: 'layer', layerId: layer.id } }
}

function removeFromItems(
  items: TimelineItem[],
  [index, next, ...inField]: SchemaIssue['path'],
): Repair | undefined {
  const item = items[Number(index)]
  if (!item) return undefined
  const field = String(next)
  // Only a numeric index leads further down; a failure of the `children` list as a whole costs the
  // group.
  if (item.kind === 'group' && field === 'children' && typeof inField[0] === 'number') {
    return removeFromItems(item.children, inField)
  }
  // The document names the outermost group for a layout or backdrop of anything inside it.
  const removesField =
    item.kind === 'group'
      ? field === 'layout' || field === 'backdrop'
      : item.kind !== 'effect' && OPTIONAL_FIELDS.has(field)
  if (removesField) {
    // For a group this also clears the field from everything nested in it, so one removal can
    // settle several faults.
    removeFieldThroughout([item], field)
    return { omitted: field, details: { part: field, clipId: item.id } }
  }
  items.splice(Number(index), 1)
  return { omitted: item.kind, details: { part: 'item', clipId: item.id, type: item.kind } }
}

function removeFieldThroughout(items: readonly TimelineItem[], field: string): void {
  for (const { item } of walkItems(items)) Reflect.deleteProperty(item, field)
}
