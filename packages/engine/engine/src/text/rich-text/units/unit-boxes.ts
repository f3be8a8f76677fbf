import { Container, type DisplayObject } from '../../../scene-graph/index.ts'
import { type Point, type Rect, unionOfRects } from '../../backgrounds/index.ts'
import { textureOvershootOf } from '../metrics/text-metrics.ts'
import { fontSizeOf } from '../style/rich-text-style.ts'
import { TextPiece } from './text-piece.ts'
import type { TextUnit } from './text-unit.ts'

/** The metric box of a piece around a point at which its anchor lies. */
export function metricBoxOf(piece: TextPiece, at: Point = piece.position): Rect {
  const width = piece.metricWidth ?? piece.getLocalBounds().width
  const height = piece.metricHeight ?? piece.getLocalBounds().height
  return { x: at.x - width * piece.anchor.x, y: at.y - height * piece.anchor.y, width, height }
}

/** The metric boxes of all pieces below a container, in its own coordinates. */
export function metricBoundsOf(
  container: Container,
  placeOf: (node: DisplayObject) => Point = ({ position }) => position,
): Rect | undefined {
  const boxes = container.children.flatMap((node) => {
    const { x, y } = placeOf(node)
    if (node instanceof TextPiece) return metricBoxOf(node, { x, y })
    const box = node instanceof Container ? metricBoundsOf(node, placeOf) : undefined
    return box ? { ...box, x: box.x + x - node.pivot.x, y: box.y + y - node.pivot.y } : []
  })
  return unionOfRects(boxes)
}

/** The upright metric box of a piece where it stands now, in the coordinates of an ancestor. */
export function glyphBoxIn(ancestor: Container, piece: TextPiece): Rect {
  let origin: Point = { x: piece.x, y: piece.y }
  for (let node = piece.parent; node && node !== ancestor; node = node.parent) {
    node.transform.updateLocalTransform()
    origin = node.localTransform.apply(origin)
  }
  return metricBoxOf(piece, { x: origin.x - piece.shadowComp, y: origin.y - piece.shadowComp })
}

/** Lets a unit turn and scale about a point of its box, without moving what it shows. */
export function setUnitOrigin(unit: TextUnit, anchor: Point): void {
  if (!(unit instanceof TextPiece)) {
    const box = metricBoundsOf(unit) ?? unit.getLocalBounds()
    unit.pivot.set(box.x + box.width * anchor.x, box.y + box.height * anchor.y)
    unit.position.set(unit.x + unit.pivot.x, unit.y + unit.pivot.y)
    return
  }
  const { width, height } = metricBoxOf(unit)
  unit.style = unit.style.with({ padding: canvasPaddingOf(unit) })
  unit.shadowComp = unit.style.dropShadow ? unit.style.dropShadowDistance / 2 : 0
  unit.anchor.copyFrom(anchor)
  unit.x += width * anchor.x + unit.shadowComp
  unit.y += height * anchor.y + unit.shadowComp
}

/** Room for all that reaches beyond the measured box, and no more: every glyph has a canvas. */
export function canvasPaddingOf({ text, style }: TextPiece): number {
  const size = fontSizeOf(style)
  const isBold =
    String(style.fontWeight).startsWith('bold') || Number.parseInt(style.fontWeight) >= 600
  return (
    (style.fontStyle === 'italic' ? Math.max(30, size * 0.3) : 0) +
    (style.dropShadow
      ? Math.abs(style.dropShadowDistance) + 2 * Math.max(0, style.dropShadowBlur)
      : 0) +
    Math.max(0, style.strokeThickness) +
    Math.ceil(size * 0.1) * (isBold ? 2 : 1) +
    (text ? Math.ceil(textureOvershootOf(text, style)) : 0)
  )
}
