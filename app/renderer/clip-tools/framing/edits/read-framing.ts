import {
  allLayers,
  type Display,
  type EditorDocument,
  type LayoutCell,
  secondsToTicks,
  type Transform,
} from '@kavrix/editor-document'

import { cropToRegion } from '../../../editor/framing/edits/index.ts'
import {
  cheapestOf,
  type CropRegion,
  LAYOUT_TEMPLATES_BY_WEIGHT,
  type LayoutFraming,
  type LayoutTemplate,
  layoutTemplateById,
  stackedSplitsOf,
} from '../../layouts/geometry/index.ts'
import { type SceneFraming, type SourceSpan, UNSEEN } from '../scenes/index.ts'
import { cellCopiesOf, mainClipAtTicks } from './clip-framing.ts'

/** A box in which a clip shows its picture, in fractions of the display. */
type Placement = { box: CropRegion; crop: LayoutCell['crop'] }

function normalizedRegionOf({ x, y, width, height }: Transform, display: Display): CropRegion {
  return {
    x: (x - width / 2) / display.width,
    y: (y - height / 2) / display.height,
    width: width / display.width,
    height: height / display.height,
  }
}

function regionDistance(a: CropRegion, b: CropRegion): number {
  const fields = ['x', 'y', 'width', 'height'] as const
  return fields.reduce((sum, field) => sum + Math.abs(a[field] - b[field]), 0)
}

/** Each cell in turn takes the nearest placement that is left. */
function matchCrops({ shots }: LayoutTemplate, placements: readonly Placement[]) {
  const pool = new Set(placements)
  let cost = 0
  const matches = shots.map(({ destination }) => {
    const nearest = cheapestOf([...pool], ({ box }) => regionDistance(box, destination))
    cost += nearest ? regionDistance(nearest.box, destination) : Infinity
    if (nearest) pool.delete(nearest)
    return nearest
  })
  return { matches, cost }
}

function matchLayout(placements: readonly Placement[]): LayoutTemplate | undefined {
  const templates = LAYOUT_TEMPLATES_BY_WEIGHT.filter(
    ({ shots }) => shots.length === placements.length,
  )
  return cheapestOf(templates, (template) => matchCrops(template, placements).cost)
}

/** The editor gives a clip its largest cell and this tool its first, so cells go by their place. */
function framingIn(template: LayoutTemplate, placements: readonly Placement[]): LayoutFraming {
  const splits = stackedSplitsOf(
    template,
    placements.map(({ box }) => box),
  )
  const ordered = splits
    ? placements.toSorted((a, b) => a.box.y - b.box.y)
    : matchCrops(template, placements).matches
  const regions = template.shots.flatMap(({ id }, index) => {
    const crop = ordered[index]?.crop
    return crop ? [[id, cropToRegion(crop)] as const] : []
  })
  return { layoutId: template.id, regions: Object.fromEntries(regions), ...(splits && { splits }) }
}

/** How a document frames a moment of the source; nothing where that resembles no layout. */
export function framingFromDocument(
  document: EditorDocument,
  sourceSeconds: number,
): LayoutFraming | undefined {
  const clip = mainClipAtTicks(document, secondsToTicks(sourceSeconds))
  if (!clip) return undefined
  const { project } = document
  const preset = layoutTemplateById(clip.layout?.presetId)
  const copies = preset ? [] : cellCopiesOf(allLayers(project), clip)
  const placements = [clip, ...(clip.layout?.cells ?? []), ...copies].map(
    ({ transform, crop }) => ({ box: normalizedRegionOf(transform, project.display), crop }),
  )
  const template = preset ?? matchLayout(placements)
  return template && framingIn(template, placements)
}

/** Without detections, every cell of a split screen is taken to show a person. */
export function peopleScenesFromDocument(
  document: EditorDocument,
  spans: readonly SourceSpan[],
): SceneFraming[] {
  return spans.map((span) => {
    const faces = Object.values(framingFromDocument(document, span.start)?.regions ?? {})
    return faces.length < 2 ? { ...span, ...UNSEEN } : { ...span, kind: 'people', faces }
  })
}
