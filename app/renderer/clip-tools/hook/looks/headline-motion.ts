import {
  animationWindows,
  evaluateTextAnimator,
  secondsToTicks,
  type TextClip,
} from '@kavrix/editor-document'

/** How far a headline has come in at a moment, in place of its rest. */
export type HeadlineMotion = {
  opacity: number
  scaleX: number
  scaleY: number
  /** In pixels of the display. */
  x: number
  y: number
  /** The part of the text that stands there, where it comes letter by letter or word by word. */
  shownShare: number
}

const TEXT_SECONDS = 2
/** With a pause before it starts over. */
const LOOP_SECONDS = 2.4
const SAMPLED_ELEMENTS = 40

/** The headline's own animations, as if it lasted two seconds, over and over. */
export function headlineMotionAt(
  animations: TextClip['animations'] = [],
  seconds: number,
): HeadlineMotion {
  const elapsed = seconds % LOOP_SECONDS
  const motion = { opacity: 1, scaleX: 1, scaleY: 1, x: 0, y: 0, shownShare: 1 }
  if (elapsed >= TEXT_SECONDS) return { ...motion, opacity: 0 }
  const timed = animations.filter((animation) => animation.kind === 'timed')
  const elapsedTicks = secondsToTicks(elapsed)
  const durationTicks = secondsToTicks(TEXT_SECONDS)
  const time = { elapsedTicks, durationTicks, contentTicks: elapsedTicks }
  const windows = animationWindows(timed, durationTicks)
  for (const animation of timed) {
    const poseOf = (index: number, total: number) =>
      evaluateTextAnimator(animation, time, { index, total }, windows, 'tween')?.pose
    if (animation.split.by === 'whole') {
      const { opacity = 1, scaleX = 1, scaleY = 1, x = 0, y = 0 } = poseOf(0, 1) ?? {}
      motion.opacity *= opacity
      motion.scaleX *= scaleX
      motion.scaleY *= scaleY
      motion.x += x
      motion.y += y
    } else {
      const opacities = Array.from(
        { length: SAMPLED_ELEMENTS },
        (_, index) => poseOf(index, SAMPLED_ELEMENTS)?.opacity ?? 1,
      )
      const shown = opacities.filter((opacity) => opacity > 0.5).length
      motion.shownShare = Math.min(motion.shownShare, shown / SAMPLED_ELEMENTS)
    }
  }
  return motion
}

/** The lines as far as they are typed; a line break counts as one character. */
export function visibleLineParts(lines: readonly string[], visibleCount: number): string[] {
  let left = visibleCount
  return lines.map((line) => {
    const part = line.slice(0, Math.max(0, left))
    left -= line.length + 1
    return part
  })
}
