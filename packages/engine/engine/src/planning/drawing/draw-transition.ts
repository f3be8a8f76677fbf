/*
 * Joins the two clips of a transition and lays the result on the surface. Each side that is needed
 * is first drawn alone into a borrowed texture; with a shader both are held at once while it joins
 * them, and without one the progress picks a single side. The picture then goes down with the
 * clips' own blends, and the item's cells are drawn last, over it.
 */
import { type BlendMode, type CompositorTexture, drawQuad } from '../../compositor/index.ts'
import { renderTransition } from '../../transitions/index.ts'
import type { PlannedClip, PlannedTransition } from '../plans/index.ts'
import { drawPlanItem } from './draw-clip.ts'
import { consume, type FrameDrawing, type Surface, surfaceOf, withComposite } from './surface.ts'

/** The picture blends in as the first clip does, and as the second does on top, faded in. */
function layDown(
  { compositor }: FrameDrawing,
  target: CompositorTexture,
  picture: CompositorTexture,
  { from, to, progress }: PlannedTransition,
): void {
  const lay = (onto: CompositorTexture, blend?: BlendMode): void =>
    drawQuad(compositor, picture, { target: onto, blend, flipY: true })
  const [first = 'normal', second = 'normal'] = [from.blend, to.blend]
  if (first === second) return lay(target, first)
  const drawSecond = (copy: CompositorTexture): void => {
    drawQuad(compositor, target, { target: copy, blend: false, flipY: true })
    lay(copy, second)
  }
  // The copy takes what lies below before the target changes, since its render runs ahead of the
  // callback that lays the first blend. Over an opaque target, a progress of 0.25 leaves three
  // quarters of the first blend and one quarter of the second.
  withComposite(compositor, target, drawSecond, (copy) => {
    lay(target, first)
    drawQuad(compositor, copy, { target, opacity: progress, flipY: true })
  })
}

export function drawTransition(
  drawing: FrameDrawing,
  surface: Surface,
  item: PlannedTransition,
): void {
  const { compositor } = drawing
  const { from, to, progress, shader } = item
  const { target, units } = surface
  // A side stands alone in its texture, with nothing below that it could blend with.
  const withSide = (side: PlannedClip, use: (picture: CompositorTexture) => void): void => {
    const render = (onto: CompositorTexture): void => {
      const alone = { ...surfaceOf(onto, units), isClear: true }
      drawPlanItem(drawing, alone, { ...side, blend: 'normal' })
    }
    withComposite(compositor, target, render, use)
  }
  if (shader) {
    const { type, parameters } = shader
    const { shaderCatalogue } = compositor
    const join = (first: CompositorTexture, second: CompositorTexture): CompositorTexture =>
      renderTransition(compositor, shaderCatalogue, first, second, type, progress, parameters)
    const show = (joined: CompositorTexture): void => layDown(drawing, target, joined, item)
    withSide(from, (first) =>
      withSide(to, (second) => consume(compositor, join(first, second), show)),
    )
  } else {
    // A progress of exactly 0.5 shows the second clip. The chosen side is passed on as both, so
    // layDown finds equal blends and draws once.
    const shown = progress < 0.5 ? from : to
    withSide(shown, (picture) =>
      layDown(drawing, target, picture, { ...item, from: shown, to: shown }),
    )
  }
  for (const cells of item.cells) drawPlanItem(drawing, surface, cells)
}
