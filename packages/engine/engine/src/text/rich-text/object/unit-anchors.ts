import type { Container, DisplayObject } from '../../../scene-graph/index.ts'
import type { Pair, Point } from '../../backgrounds/index.ts'
import { restPositionOf, type TextUnit, type UnitGroup } from '../units/text-unit.ts'
import { metricBoundsOf } from '../units/unit-boxes.ts'

/** Any grouping but a word and a line means the whole text. */
export type AnchorGrouping = 'word' | 'line' | 'all' | 'character'

/**
 * The point, in the coordinates of a char's word, about which its group turns. The nudge is in
 * percent of half the group's size.
 */
export type AnchorResolver = (
  char: TextUnit,
  grouping: AnchorGrouping,
  nudge?: Pair,
) => Point | undefined

export type LinearTransform = readonly [a: number, b: number, c: number, d: number]

type Size = { width: number; height: number }

/** The resolver remembers sizes, so it must not be kept across a split. */
export function anchorResolverOf(text: Container, lines: readonly UnitGroup[]): AnchorResolver {
  const sizes = new Map<Container, Size>()
  const sizeOf = (group: Container): Size => {
    if (!sizes.has(group)) sizes.set(group, measure(group))
    return sizes.get(group)!
  }
  const measure = (group: Container): Size => {
    // As it stands now, a group would be as wide as the poses of this frame have spread it.
    if (group !== text) return metricBoundsOf(group, restPositionOf) ?? { width: 0, height: 0 }
    const rows = lines.map(sizeOf)
    return {
      width: rows.reduce((most, row) => Math.max(most, row.width), 0),
      height: rows.reduce((sum, row) => sum + row.height, 0),
    }
  }

  return (char, grouping, [nudgeX, nudgeY] = [0, 0]) => {
    const word: UnitGroup | null = char.parent
    const line: UnitGroup | undefined = word?.parent
    if (!word || (!line && grouping !== 'word')) return undefined
    const group = grouping === 'word' ? word : grouping === 'line' ? line! : text
    let point: Point = { x: group.pivot.x, y: group.pivot.y }
    if (group === text) point = intoRestingUnit(line!, point)
    if (group !== word) point = intoRestingUnit(word, point)
    if (nudgeX === 0 && nudgeY === 0) return point
    const { width, height } = sizeOf(group)
    return { x: point.x + (nudgeX * width) / 200, y: point.y + (nudgeY * height) / 200 }
  }
}

export function linearTransformOf({ rotation, skew, scale }: DisplayObject): LinearTransform {
  return [
    Math.cos(rotation + skew.y) * scale.x,
    Math.sin(rotation + skew.y) * scale.x,
    -Math.sin(rotation - skew.x) * scale.y,
    Math.cos(rotation - skew.x) * scale.y,
  ]
}

/** Moves a unit so that what it has turned and scaled since `before` did so about a point. */
export function orbitSince(unit: TextUnit, before: LinearTransform, about: Point): void {
  const rest = restPositionOf(unit)
  const [x, y] = [rest.x - about.x, rest.y - about.y]
  const [a, b, c, d] = linearTransformOf(unit)
  unit.x += (a - before[0]) * x + (c - before[2]) * y
  unit.y += (b - before[1]) * x + (d - before[3]) * y
}

function intoRestingUnit(unit: UnitGroup, point: Point): Point {
  const rest = restPositionOf(unit)
  return { x: point.x - rest.x + unit.pivot.x, y: point.y - rest.y + unit.pivot.y }
}
