import type { CaptionWord } from '../../captions/index.ts'
import type { EffectWindow } from '../../effects/index.ts'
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

/** Two parts of a video as one clip again: only where the second goes on in the source as the first. */
export function joinedClip(first: VideoClip, second: VideoClip): VideoClip | undefined {
  const missing = second.contentInTicks - contentTicksAt(first, first.durationTicks)
  const isFaded = first.audio?.fadeOut || second.audio?.fadeIn
  const isAtOneSpeed = deepEqual(playbackOf(first), playbackOf(second))
  const areWordsAlike = !first.captioned?.words === !second.captioned?.words
  if (Math.abs(missing) > 1 || isFaded || !isAtOneSpeed || !areWordsAlike) return undefined
  if (!looksAlike(first, second)) return undefined
  const { audio, captioned } = first
  return mergeFields(first, {
    durationTicks: first.durationTicks + second.durationTicks,
    transitionOut: second.transitionOut,
    effects: first.effects?.map((window, index) => unitedWindow(window, second.effects![index]!)),
    audio: audio && mergeFields(audio, { fadeOut: second.audio?.fadeOut }),
    captioned:
      captioned &&
      mergeFields(captioned, {
        ...joinedCaptionSpan(first, second),
        words: joinedWords(first, second),
      }),
  })
}

/** Whether nothing but their time, speed, fades and words tells two clips of a video apart. */
export function looksAlike(one: VideoClip, other: VideoClip): boolean {
  return deepEqual(lookOf(one), lookOf(other)) && hasSameEffects(one, other)
}

const playbackOf = ({ speed = 1, preservePitch }: VideoClip) => ({ speed, preservePitch })

/** All but what is a clip's own, so that no field that a person can change is forgotten. */
const lookOf = ({ audio, captioned, ...clip }: VideoClip) => ({
  ...clip,
  id: undefined,
  startTicks: undefined,
  durationTicks: undefined,
  contentInTicks: undefined,
  transitionOut: undefined,
  speed: undefined,
  preservePitch: undefined,
  effects: undefined,
  audio: audio && { gain: 1, muted: false, ...audio, fadeIn: undefined, fadeOut: undefined },
  captioned: captioned && {
    ...captioned,
    fromTicks: undefined,
    toTicks: undefined,
    words: undefined,
  },
})

/** An effect over all of a clip ends with it, wherever that is. */
function hasSameEffects(one: VideoClip, other: VideoClip): boolean {
  const [windows = [], others = []] = [one.effects, other.effects]
  const isSame = (window: EffectWindow, match: EffectWindow) =>
    deepEqual(window, match) ||
    (isOverWhole(one)(window) &&
      isOverWhole(other)(match) &&
      deepEqual(window.effect, match.effect))
  return (
    windows.length === others.length &&
    windows.every((window, index) => isSame(window, others[index]!))
  )
}

/** A clip in the look and sound of another one. Its time, speed, fades and words stay its own. */
export function clipInLookOf(clip: VideoClip, other: VideoClip): VideoClip {
  if (looksAlike(clip, other)) return clip
  const { id, startTicks, durationTicks, contentInTicks, video, audio, captioned } = clip
  const isWhole = isOverWhole(other)
  const whole = { fromTicks: contentInTicks, toTicks: contentEndOf(clip) }
  return mergeFields(other, {
    id,
    startTicks,
    durationTicks,
    contentInTicks,
    video,
    speed: clip.speed,
    preservePitch: clip.preservePitch,
    transitionOut: clip.transitionOut,
    effects: other.effects?.map((window) => (isWhole(window) ? { ...window, ...whole } : window)),
    audio:
      other.audio && mergeFields(other.audio, { fadeIn: audio?.fadeIn, fadeOut: audio?.fadeOut }),
    captioned:
      other.captioned &&
      mergeFields(other.captioned, {
        fromTicks: captioned?.fromTicks,
        toTicks: captioned?.toTicks,
        words: captioned?.words,
      }),
  })
}

type Played = Pick<VideoClip, 'contentInTicks' | 'durationTicks' | 'speed'>

const contentEndOf = (clip: Played) => Math.round(contentTicksAt(clip, clip.durationTicks))

const isOverWhole =
  (clip: Played) =>
  ({ fromTicks, toTicks }: EffectWindow) =>
    fromTicks <= clip.contentInTicks && toTicks >= contentEndOf(clip)

const unitedWindow = (one: EffectWindow, other: EffectWindow): EffectWindow => ({
  ...one,
  fromTicks: Math.min(one.fromTicks, other.fromTicks),
  toTicks: Math.max(one.toTicks, other.toTicks),
})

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
