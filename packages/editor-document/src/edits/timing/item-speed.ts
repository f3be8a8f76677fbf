/*
 * Changes how fast a top-level clip plays while keeping its stretch of the source, so its length
 * shrinks as the speed grows. New bounds are first chosen on whole frames and checked against the
 * captions, so that the same first and last words begin inside. Then the clip is taken out of its
 * row and inserted again with those bounds.
 */
import { type CaptionWord, resolveClipCaptions } from '../../captions/index.ts'
import {
  type AudioClip,
  type Composition,
  type GifClip,
  isPlayedClip,
  type LottieClip,
  type VideoClip,
} from '../../items/index.ts'
import { deepEqual } from '../../structure.ts'
import { frameDurationTicks } from '../../time.ts'
import { findItemForEdit } from '../find-item.ts'
import { frameFrom, frameUntil, nearestFrame } from '../frame-grid.ts'
import type { EditResult } from '../project-edit.ts'
import { insertItemAnywhere } from './place-item.ts'
import { takeOut } from './take-out.ts'

/** Plays the same part of a clip's source faster or slower; what follows makes room. */
export function setItemSpeed(project: Composition, itemId: string, speed: number): EditResult {
  if (!Number.isFinite(speed) || speed <= 0) throw new Error('Speed must be positive')
  const { layer, root, item } = findItemForEdit(project, itemId)
  if (item !== root) throw new Error('Only a top-level clip changes speed')
  if (!isPlayedClip(item)) throw new Error(`A ${item.kind} clip has no playback speed`)

  const changed = { ...item, speed, ...wholeFramesAt(project, item, speed) }
  const placement = { kind: 'layer', layerId: layer.id } as const
  return insertItemAnywhere(project, takeOut(project, layer, item), placement, changed)
}

type PlayedClip = VideoClip | GifClip | LottieClip | AudioClip
type Frames = Pick<PlayedClip, 'contentInTicks' | 'durationTicks'>

/** The whole frames at a new speed that lie nearest to the part, but begin no more or fewer words. */
function wholeFramesAt(project: Composition, item: PlayedClip, speed: number): Frames {
  // One frame is the least length, however fast a short clip becomes.
  const frame = frameDurationTicks(project.timeline.fps)
  const framesAt = (ticks: number) =>
    [nearestFrame, frameUntil, frameFrom].map((round) => round(project, ticks))
  const isAtOwnSpeed = item.kind === 'video' && speed === 1
  // Any other clip keeps its start in the source exactly, even between two frames.
  const starts = isAtOwnSpeed ? framesAt(item.contentInTicks) : [item.contentInTicks]
  // Duration times the old speed is the length in the source: 90 frames at speed 1 become 45 at
  // speed 2.
  const lengths = framesAt((item.durationTicks * (item.speed ?? 1)) / speed)
  const choices = starts.flatMap((contentInTicks) =>
    lengths.map((ticks) => ({ contentInTicks, durationTicks: Math.max(ticks, frame) })),
  )
  const wordsAt = wordsBegunIn(project, item)
  const said = wordsAt(item, item.speed)
  // Nearest rounding leads both lists, so the first choice is the closest one and also serves when
  // no choice keeps the words.
  return choices.find((frames) => deepEqual(wordsAt(frames, speed), said)) ?? choices[0]!
}

/** The first and the last word that begins in a part of the source. */
function wordsBegunIn({ captions }: Composition, item: PlayedClip) {
  // Without captions both ends compare as undefined, so the nearest frames win at once.
  const isCaptioned = captions && item.kind === 'video' && item.captioned
  const words = isCaptioned ? resolveClipCaptions(captions, item).words : []
  return ({ contentInTicks, durationTicks }: Frames, speed = 1) => {
    // The end is exclusive: a word that starts right on it is not in the part.
    const end = contentInTicks + durationTicks * speed
    const isIn = ({ startTicks }: CaptionWord) => startTicks >= contentInTicks && startTicks < end
    return [words.find(isIn), words.findLast(isIn)]
  }
}
