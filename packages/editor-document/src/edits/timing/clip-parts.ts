import type { CaptionWord } from '../../captions/index.ts'
import { contentTicksAt } from '../../evaluation/index.ts'
import type { Clip, VideoClip } from '../../items/index.ts'
import { deepEqual } from '../../structure.ts'
import type { Tick } from '../../time.ts'
import { mergeFields } from '../merge-fields.ts'
import { withFittingCaptions, withNearbyWords } from './caption-span.ts'

/** A clip between two times that count from its start, with the captions that belong to it. */
export function partOfClip<Part extends Clip>(clip: Part, from: Tick, to: Tick): Part {
  const part = {
    ...clip,
    startTicks: clip.startTicks + from,
    durationTicks: to - from,
    contentInTicks: Math.round(contentTicksAt(clip, from)),
  }
  const opened = from > 0 ? withoutFade(part, 'fadeIn') : part
  const closed = to < clip.durationTicks ? withoutFade(opened, 'fadeOut') : opened
  return withNearbyWords(withFittingCaptions(closed, clip)) as Part
}

/** Fades belong to the outer ends; at the cut the sound goes on. */
function withoutFade<Part extends Clip>(clip: Part, fade: 'fadeIn' | 'fadeOut'): Part {
  if (!('audio' in clip) || !clip.audio?.[fade]) return clip
  return { ...clip, audio: mergeFields(clip.audio, { [fade]: undefined }) }
}

/**
 * Two parts of a video as one clip again: only where the second goes on in the source, and nothing
 * but their place in time tells them apart.
 */
export function joinedClip(first: VideoClip, second: VideoClip): VideoClip | undefined {
  const missing = second.contentInTicks - contentTicksAt(first, first.durationTicks)
  const isFaded = first.audio?.fadeOut || second.audio?.fadeIn
  if (Math.abs(missing) > 1 || isFaded) return undefined
  if (!deepEqual(lookOf(first), lookOf(second)) || leavesElsewhere(first, second)) return undefined
  const { audio, captioned } = first
  return mergeFields(first, {
    durationTicks: first.durationTicks + second.durationTicks,
    transitionOut: second.transitionOut,
    audio: audio && mergeFields(audio, { fadeOut: second.audio?.fadeOut }),
    captioned:
      captioned &&
      mergeFields(captioned, {
        ...joinedCaptionSpan(first, second),
        words: joinedWords(first, second),
      }),
  })
}

/** All but the place in time, so that no field that a person can change is forgotten. */
const lookOf = ({ audio, captioned, speed = 1, ...clip }: VideoClip) => ({
  ...clip,
  id: undefined,
  startTicks: undefined,
  durationTicks: undefined,
  contentInTicks: undefined,
  transitionOut: undefined,
  speed,
  audio: audio && { gain: 1, muted: false, ...audio, fadeIn: undefined, fadeOut: undefined },
  captioned: captioned && {
    ...captioned,
    fromTicks: undefined,
    toTicks: undefined,
    words: captioned.words && [],
  },
})

/** A transition is as long as its clips have room for, so its length tells nothing. */
function leavesElsewhere(first: VideoClip, second: VideoClip): boolean {
  const kindOf = ({ transitionOut }: VideoClip) =>
    transitionOut && { ...transitionOut, beforeTicks: 0, afterTicks: 0 }
  return first.transitionOut !== undefined && !deepEqual(kindOf(first), kindOf(second))
}

/** A part without captions has an empty span, which must not reach into the other part. */
function joinedCaptionSpan({ captioned: one }: VideoClip, { captioned: other }: VideoClip) {
  const givenOf = (...ticks: (Tick | undefined)[]) => ticks.filter((each) => each !== undefined)
  const from = givenOf(one?.fromTicks, other?.fromTicks)
  const to = givenOf(one?.toTicks, other?.toTicks)
  return {
    fromTicks: from.length > 0 ? Math.max(...from) : undefined,
    toTicks: to.length > 0 ? Math.min(...to) : undefined,
  }
}

/** Each part brings the words that it showed: far ones were left out, and some corrected since. */
function joinedWords(first: VideoClip, second: VideoClip): CaptionWord[] | undefined {
  const [words, others] = [first.captioned?.words, second.captioned?.words]
  if (!words || !others || words === others) return words
  const border = second.contentInTicks
  return [
    ...words.filter(({ startTicks }) => startTicks < border),
    ...others.filter(({ startTicks }) => startTicks >= border),
  ]
}
