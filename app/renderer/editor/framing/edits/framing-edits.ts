/*
 * Builds and applies framings, which say where a clip's picture and its extra cells stand on the
 * display and which part of the picture each shows. A layout is scaled to the display and its
 * crops are fitted to the picture; the result goes through one setter that writes the framing
 * first and the backdrop after it. The exported commands return edits for the caller to apply.
 * Cropping one shot can carry over to other clips of the main row that use the same layout.
 */
import {
  type Backdrop,
  type ClipLayout,
  type Composition,
  type Crop,
  deepEqual,
  findClipOnLayers,
  type FramedClip,
  type ProjectEdit,
  setClipBackdrop,
  setClipFramingLayout,
  type Transform,
} from '@kavrix/editor-document'

import type { PictureSize } from '../../canvas/views/index.ts'
import { editOf, type EditorHost } from '../../host/index.ts'
import { type FramingLayout, LAYOUT_CANVAS } from '../layouts/index.ts'
import { fitCropToAspect, regionToCrop } from './crop-regions.ts'
import { framingPictureOf, mainRowFramedClips, openedPictureOf } from './framed-clips.ts'
import { orderShotsByArea, placementsOf, setPlacementCrop } from './placements.ts'

export type Framing = {
  transform: Transform
  crop?: Crop
  layout?: ClipLayout
  backdrop?: Backdrop
}

/** Every crop takes the shape of its box, so no picture is stretched. */
export function buildFramingLayout(
  layout: FramingLayout,
  display: PictureSize,
  picture: PictureSize,
): Framing {
  // Boxes are given in units of the layout canvas, so both axes are scaled on their own to the
  // project's display.
  const across = display.width / LAYOUT_CANVAS.width
  const down = display.height / LAYOUT_CANVAS.height
  // The first shot in this order becomes the clip's own framing and the rest become its cells. A
  // layout therefore needs at least one shot.
  const [own, ...cells] = orderShotsByArea(layout).map((index) => {
    const { box, region: [x, y, width, height] = [0, 0, 1, 1] } = layout.shots[index]!
    // A box starts at its top left corner, but a transform is placed by its centre. On a display
    // twice as wide as the canvas, a box from 0 with width 500 gets x 500 and width 1000.
    const transform = {
      x: (box[0] + box[2] / 2) * across,
      y: (box[1] + box[3] / 2) * down,
      width: box[2] * across,
      height: box[3] * down,
    }
    const crop = regionToCrop({ x, y, width, height })
    // A full region of a 1920 by 1080 picture in a box of 1080 by 960 keeps its height and about
    // 0.633 of its width. That is 1215 by 1080 pixels, the same 1.125 shape as the box.
    return { transform, crop: fitCropToAspect(crop, transform.width / transform.height, picture) }
  })
  const radius = layout.backgroundBlur
  return {
    ...own!,
    layout: { presetId: layout.id, cells },
    ...(radius !== undefined && { backdrop: { kind: 'blurredSelf', radius } }),
  }
}

function setFraming(project: Composition, clipId: string, framing: Framing): Composition {
  const framed = setClipFramingLayout(project, clipId, framing, framing.layout)
  const { backdrop } = findClipOnLayers(framed, clipId)!.item as FramedClip
  // Setting a backdrop validates the whole project, which adds up over all clips of a row.
  return deepEqual(backdrop, framing.backdrop)
    ? framed
    : setClipBackdrop(framed, clipId, framing.backdrop)
}

export function applyFramingLayout(
  host: EditorHost,
  layout: FramingLayout,
  clip: FramedClip,
): ProjectEdit {
  const framing = buildFramingLayout(layout, host.project.display, framingPictureOf(host, clip))
  // A blurred backdrop may stem from an earlier layout, so it is not carried over. Other backdrops
  // stay.
  const kept = clip.backdrop?.kind === 'blurredSelf' ? undefined : clip.backdrop
  // The order of the spread matters: a layout with a blur overrides the kept backdrop. One without
  // a blur has no `backdrop` key at all, so the kept one survives.
  return editOf((project) => setFraming(project, clip.id, { backdrop: kept, ...framing }))
}

/** With the size of the target's picture, the crops are refitted where it has another shape. */
export function copyFraming(
  source: FramedClip,
  targetId: string,
  picture?: PictureSize,
): ProjectEdit {
  const fitted = <Shown extends Pick<Framing, 'transform' | 'crop'>>(shown: Shown): Shown => {
    const { width, height } = shown.transform
    // Without a picture there is nothing to fit to, and a box without a positive size has no
    // usable shape. The crop is then copied as it is.
    if (!picture || !(width > 0 && height > 0)) return shown
    return { ...shown, crop: fitCropToAspect(shown.crop, width / height, picture) }
  }
  const { transform, crop, backdrop } = source
  const layout = source.layout && { ...source.layout, cells: source.layout.cells.map(fitted) }
  // The source's backdrop is passed even when undefined, so the target does not keep its own.
  return editOf((project) =>
    setFraming(project, targetId, fitted({ transform, crop, layout, backdrop })),
  )
}

/** With "apply to all" on, the same shot follows in every clip of the same layout. */
export function setFramingCrop(
  host: EditorHost,
  clipId: string,
  placement: number,
  crop: Crop,
): ProjectEdit {
  return editOf((project) => {
    let changed = setPlacementCrop(project, clipId, placement, crop)
    // With the switch off the list is empty, so no layout id is found and only the one crop
    // changes. A clip without a layout ends the same way.
    const clips = host.applyToAllFramings ? mainRowFramedClips(project) : []
    const layoutId = clips.find(({ id }) => id === clipId)?.layout?.presetId
    if (layoutId === undefined) return changed
    for (const clip of clips) {
      if (clip.id === clipId || clip.layout?.presetId !== layoutId) continue
      const box = placementsOf(clip)[placement]?.transform
      const picture = openedPictureOf(host, clip)
      // Clips that lack this shot, or whose media is not open, keep their crop, since no fit can
      // be worked out for them.
      if (!box || box.height <= 0 || !picture) continue
      // The crop was made for another picture, so it is fitted again to this clip's own box and
      // picture.
      const fitted = fitCropToAspect(crop, box.width / box.height, picture)
      // Each step builds on `changed`, not on `project`, or the crops set before it would be lost.
      changed = setPlacementCrop(changed, clip.id, placement, fitted)
    }
    return changed
  })
}
