import type { Display, EditorDocument } from '@kavrix/editor-document'

import { fitCropToAspect, regionToCrop } from '../../../editor/framing/edits/index.ts'
import {
  type CropRegion,
  type LayoutFraming,
  layoutTemplateById,
  sourceAspectOnDisplay,
  stackedShots,
  withRegions,
} from '../../layouts/geometry/index.ts'
import { regionsForScene, type SceneSubject, type SourceSpan } from '../scenes/index.ts'
import { applyFramingToMainClips, type ClipFraming, transferFraming } from './clip-framing.ts'

const ROUNDING = 0.000001

function isValidRegion({ x, y, width, height }: CropRegion): boolean {
  return (
    Math.min(width, height) > 0 &&
    Math.min(x, y) >= -ROUNDING &&
    Math.max(x + width, y + height) <= 1 + ROUNDING
  )
}

/** Gives every cell without a usable region the one that suits the scene. */
export function completeFraming(
  framing: LayoutFraming,
  scene: SceneSubject,
  sourceAspect: number,
  display: Display,
): LayoutFraming {
  const aspect = sourceAspectOnDisplay(sourceAspect, display.width / display.height)
  const { regions } = regionsForScene(framing.layoutId, scene, aspect)
  const usable = Object.entries(framing.regions).filter(([, region]) => isValidRegion(region))
  return withRegions({ ...framing, regions }, Object.fromEntries(usable))
}

function framingFieldsOf(
  { layoutId, regions, splits }: LayoutFraming,
  sourceAspect: number,
  display: Display,
): ClipFraming {
  const template = layoutTemplateById(layoutId)
  if (!template) throw new Error(`Layout ${layoutId} is missing from the layout templates`)
  const [own, ...cells] = stackedShots(template, splits).map(({ id, destination }) => {
    const region = regions[id]
    if (!region) throw new Error(`Layout ${layoutId} placed no crop for cell ${id}`)
    const transform = {
      x: (destination.x + destination.width / 2) * display.width,
      y: (destination.y + destination.height / 2) * display.height,
      width: destination.width * display.width,
      height: destination.height * display.height,
    }
    const picture = { width: sourceAspect, height: 1 }
    const crop = fitCropToAspect(regionToCrop(region), transform.width / transform.height, picture)
    return { transform, crop }
  })
  const { backgroundBlur } = template
  return {
    ...own!,
    layout: { presetId: layoutId, cells },
    ...(backgroundBlur && { backdrop: { kind: 'blurredSelf', radius: backgroundBlur.radius } }),
  }
}

/** How a layout shows a scene that nobody has framed. */
export function usualFraming(
  layoutId: string,
  scene: SceneSubject,
  sourceAspect: number,
  display: Display,
): ClipFraming {
  const framing = completeFraming({ layoutId, regions: {} }, scene, sourceAspect, display)
  return framingFieldsOf(framing, sourceAspect, display)
}

/** A clip belongs to the scene that starts last among those that hold its start. */
function belongsTo(scene: SourceSpan, scenes: readonly SourceSpan[]) {
  return (seconds: number): boolean => {
    // Ends are sums of seconds, and may come out a hair past the next scene's start.
    const holds = ({ start, end }: SourceSpan) => seconds >= start && seconds < end - ROUNDING
    return holds(scene) && !scenes.some((other) => other.start > scene.start && holds(other))
  }
}

type SceneAmong = { scene: SourceSpan; scenes: readonly SourceSpan[] }

/** Frames the scene's clip, and a teaser taken from it. */
export function frameScene(
  document: EditorDocument,
  { scene, scenes }: SceneAmong,
  framing: LayoutFraming,
  sourceAspect: number,
): EditorDocument {
  const fields = framingFieldsOf(framing, sourceAspect, document.project.display)
  const belongs = belongsTo(scene, scenes)
  return applyFramingToMainClips(document, (seconds) => (belongs(seconds) ? fields : null))
}

/** Gives the scene exactly the framing that it has in an earlier version. */
export function restoreScene(
  document: EditorDocument,
  { scene, scenes }: SceneAmong,
  earlier: EditorDocument,
): EditorDocument {
  return transferFraming(document, earlier, belongsTo(scene, scenes))
}
