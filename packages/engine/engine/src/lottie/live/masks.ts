import type { MaskManager, MaskOutline } from './player-internals.ts'

type Point = readonly [x: number, y: number]

/** Larger than any composition. */
const everything = (): Path2D => {
  const path = new Path2D()
  path.rect(-1e5, -1e5, 2e5, 2e5)
  return path
}

const areaOf = (points: readonly Point[]): number =>
  points.reduce((area, [x, y], index) => {
    const [nextX, nextY] = points[(index + 1) % points.length]!
    return area + x * nextY - nextX * y
  }, 0)

/** Adds an outline that winds as `everything` does, or the other way to cut it out. */
const wind = (path: Path2D, { v, i, o, _length: count }: MaskOutline, isCut: boolean): void => {
  const drawn = Array.from({ length: count }, (_, from) => {
    const to = (from + 1) % count
    return [v[from]!, o[from]!, i[to]!]
  }).flat()
  const isAsWanted = areaOf(drawn) < 0 === isCut
  const points = isAsWanted ? drawn : [drawn[0]!, ...drawn.slice(1).toReversed()]
  path.moveTo(...points[0]!)
  for (let at = 1; at < points.length; at += 3) {
    const end = points[(at + 2) % points.length]!
    path.bezierCurveTo(...points[at]!, ...points[at + 1]!, ...end)
  }
  path.closePath()
}

/**
 * The player's own adds up all masks, also those that cut a hole or leave only an overlap. Here
 * the clip is what several paths have in common, and an added mask joins each of them.
 */
export function clipToMasks(this: MaskManager): void {
  if (!this.hasMasks) return
  const { canvasContext: context, finalTransform, globalData } = this.element
  const paths: Path2D[] = []
  for (const [index, { mode, inv: isInverted = false }] of this.masksProperties.entries()) {
    const outline = this.viewData[index]!.v
    if (mode === 'n' || !outline.c) continue
    const isCut = (mode === 's') !== isInverted
    const isAdded = mode !== 's' && mode !== 'i'
    if (!isAdded || paths.length === 0) paths.push(new Path2D())
    for (const path of isAdded ? paths : paths.slice(-1)) {
      if (isCut) path.addPath(everything())
      wind(path, outline, isCut)
    }
  }
  globalData.renderer.save(true)
  const outer = context.getTransform()
  const { props } = finalTransform.mat
  context.transform(props[0]!, props[1]!, props[4]!, props[5]!, props[12]!, props[13]!)
  for (const path of paths) context.clip(path)
  context.setTransform(outer)
}
