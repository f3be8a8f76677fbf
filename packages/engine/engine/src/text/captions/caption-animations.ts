/*
 * Moves the parts of a laid-out caption for one moment of playback. An entry hides the words or
 * lines whose time has not come and animates the active one, while a loop runs over the units of
 * the whole block. Both split the sprite into units, ask evaluateTextAnimator for a pose per unit
 * and hand it to poseUnit, which finds the point to turn about. The key function uses the same
 * timing, so that it changes along with the poses.
 */
import {
  animationProgressKey,
  type AnimationResult,
  type CaptionAnimation,
  evaluateTextAnimator,
  type TextSplit,
} from '@kavrix/editor-document'

import { Point } from '../../scene-graph/index.ts'
import { travelsPerEm, unitXOf } from '../clips/index.ts'
import type { TextLayout } from '../raster/index.ts'
import { applyUnitPose, type TextUnit } from '../rich-text/index.ts'
import type { CaptionMoment } from './caption-moment.ts'
import type { CaptionTextObject } from './caption-text-object.ts'

type Layout = TextLayout<CaptionTextObject>
type Entry = Extract<CaptionAnimation, { phase: 'in' }>
type Loop = Extract<CaptionAnimation, { phase: 'loop' }>

/** What moves as one: a line, a word, or the layers of one glyph. */
type Unit = { parts: readonly TextUnit[]; line: TextUnit; word?: TextUnit; x?: number }

/** For loops that travel along the text: where this block begins in the widest one, and the em. */
export type Travel = { start: number; em: number }

const WAITING_SCALE = 0.85

/**
 * An entry runs on the clock of the word or line that triggers it. A loop follows the block clock
 * or the time since the span start, and has no end: its duration and the start of its exit are
 * infinite.
 */
function timingOf(animation: CaptionAnimation, moment: CaptionMoment) {
  const { contentTicks } = moment
  const isEntry = animation.phase === 'in'
  const loopElapsed =
    !isEntry && animation.clock === 'line' ? moment.blockClock.elapsed : moment.sinceSpanStart
  return {
    time: isEntry
      ? {
          elapsedTicks: moment[animation.trigger].clock.elapsed,
          durationTicks: animation.durationTicks,
          contentTicks,
        }
      : { elapsedTicks: loopElapsed, durationTicks: Infinity, contentTicks },
    windows: { inEnd: isEntry ? animation.durationTicks : 0, outStart: Infinity, scale: 1 },
  }
}

export function animationKeyOf(animation: CaptionAnimation, moment: CaptionMoment): unknown {
  const { time, windows } = timingOf(animation, moment)
  const progress = animationProgressKey(animation, time, windows)
  if (animation.phase === 'loop') return progress
  const { spans, active } = moment[animation.trigger]
  // Counts the elements that are still hidden: with starts at 0, 10 and 20 and the content at tick
  // 5 this is 2. The key therefore changes when the next one appears, even if no progress does.
  const waiting = spans.filter(({ startTicks }) => startTicks > moment.contentTicks).length
  // With no active element the progress has no effect on the picture, so it is left out of the
  // key.
  return [waiting, active < 0 ? undefined : progress]
}

/** Poses a layout that stands at rest: first the entries, then the loops. */
export function applyCaptionAnimations(
  layout: Layout,
  animations: readonly CaptionAnimation[],
  moment: CaptionMoment,
  travel: Travel,
): void {
  for (const animation of animations)
    if (animation.phase === 'in') applyEntry(layout, animation, moment)
  const loops = animations.filter((animation) => animation.phase === 'loop')
  // Measured after the entries and before the first loop, so that every loop turns about the same
  // point and none shifts the centre of the next.
  const centre = loops.some(({ split }) => pivotOf(split) === 'all')
    ? glyphCentreOf(layout)
    : undefined
  for (const loop of loops) applyLoop(layout, loop, moment, travel, centre)
}

function applyEntry(layout: Layout, animation: Entry, moment: CaptionMoment): void {
  const { sprite } = layout
  const { trigger, split } = animation
  const { spans, active } = moment[trigger]
  const elements: readonly TextUnit[] = trigger === 'word' ? sprite.words : sprite.lines
  for (const [index, element] of elements.entries()) {
    // Elements and spans are matched by index, so the moment must have a span for each word or
    // line of the sprite. An element is shown from its start tick on.
    if (spans[index]!.startTicks <= moment.contentTicks) continue
    element.alpha = 0
    element.scale.set(WAITING_SCALE)
  }
  const element = elements[active]
  // An active index of -1 finds no element, which leaves just the hiding above.
  if (!element) return

  // A split by whole or by line falls back to the trigger: a word entry then moves the active word
  // as one piece.
  const by = split.by === 'char' ? 'char' : split.by === 'word' ? 'word' : trigger
  // Indexes and totals below count within the active element, not within the block.
  const units = unitsOf(sprite, by).filter((unit) => unit[trigger] === element)
  const { time, windows } = timingOf(animation, moment)
  for (const [index, unit] of units.entries()) {
    const place = { index, total: units.length }
    const result = evaluateTextAnimator(animation, time, place, windows, 'tween')
    if (result) poseUnit(layout, unit, place, result, split, sprite.pivot)
  }
}

function applyLoop(
  layout: Layout,
  animation: Loop,
  moment: CaptionMoment,
  travel: Travel,
  centre?: Point,
): void {
  const { split } = animation
  const units = unitsOf(layout.sprite, split.by === 'whole' ? 'line' : split.by)
  const { time, windows } = timingOf(animation, moment)
  for (const [index, unit] of units.entries()) {
    const place = { index, total: units.length }
    // The block start is added so that narrower blocks keep in step with the widest. With a start
    // of 100, a unit at 20 and an em of 40, the distance is 3 em.
    const x = travelsPerEm(split) ? travel.start + (unit.x ?? unitXOf(layout, unit.parts[0]!)) : 0
    // For a whole split the units are lines, but each is evaluated as the sole element, so all
    // lines get the same pose and move together.
    const element =
      split.by === 'whole' ? { index: 0, total: 1 } : { ...place, distanceEm: x / travel.em }
    const result = evaluateTextAnimator(animation, time, element, windows)
    if (result) poseUnit(layout, unit, place, result, split, centre)
  }
}

function unitsOf(sprite: CaptionTextObject, by: 'char' | 'word' | 'line'): Unit[] {
  if (by === 'line') return sprite.lines.map((line) => ({ parts: [line], line }))
  if (by === 'word') return sprite.words.map((word) => ({ parts: [word], word, line: word.parent }))
  return sprite.glyphColumns.map((column) => ({ ...column, line: column.word.parent }))
}

function poseUnit(
  layout: Layout,
  unit: Unit,
  place: { index: number; total: number },
  { pose, weight }: AnimationResult,
  split: TextSplit,
  centre: { x: number; y: number } | undefined,
): void {
  const { sprite } = layout
  const pivot = pivotOf(split)
  // A unit that is its own pivot gets no group and no anchor. Otherwise the group is the sprite,
  // or the word or line that holds the glyph.
  const group = pivot === 'self' ? undefined : pivot === 'all' ? sprite : unit[pivot]
  const point = pivot === 'all' ? centre : group?.pivot
  const lines = { lineIndex: sprite.lines.indexOf(unit.line), lineTotal: sprite.lines.length }
  for (const element of unit.parts) {
    // The point is given in the coordinates of the group, while the pose needs it in those of the
    // element's parent.
    const anchor = point && element.parent.toLocal(point, group)
    applyUnitPose(layout, { element, ...place, ...lines, anchor }, pose, weight, split)
  }
}

/**
 * A pivot is honoured for single glyphs only; words and lines turn about themselves.
 */
const pivotOf = (split: TextSplit) => (split.by === 'char' ? split.pivot : 'self')

function glyphCentreOf({ sprite }: Layout): Point | undefined {
  const points = sprite.glyphColumns.map(({ parts }) =>
    sprite.toLocal(parts[0]!.position, parts[0]!.parent),
  )
  // Without glyphs the minimum and maximum are opposite infinities, whose sum is NaN.
  if (points.length === 0) return undefined
  // Takes the middle of the extremes, not the mean: 0, 10 and 100 give 50.
  const middleOf = (values: number[]) => (Math.min(...values) + Math.max(...values)) / 2
  return new Point(middleOf(points.map(({ x }) => x)), middleOf(points.map(({ y }) => y)))
}
