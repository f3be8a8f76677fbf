import type { Aspect } from '@kavrix/service-records'

/** What a conversation is judged by: "3 clips, at most 45 s, about bread, without cake". */
export type Wants = {
  /** No plan at all: nothing was asked for. */
  isNothing?: true
  count?: number
  form?: 'clips' | 'summary' | 'teaser' | 'whole'
  seconds?: number
  atMost?: number
  atLeast?: number
  longerThan?: number
  shorterThan?: number
  /** Any length will do. */
  isOfAnyLength?: true
  about: string[]
  without: string[]
  /** Whether moments are wanted that were not shown before. */
  isOfOthers?: boolean
  aspect?: Aspect
  /** In milliseconds of the video. */
  from?: [number, number]
  leftOut?: [number, number]
}

const ASPECTS: Record<string, Aspect> = { square: '1:1', wide: '16:9', upright: '9:16' }

const msOf = (clock: string): number =>
  clock.split(':').reduce((sum, part) => sum * 60 + Number(part), 0) * 1_000

const stretchOf = (text: string): [number, number] => {
  const [from, to] = text.split(' to ')
  return [msOf(from!), msOf(to!)]
}

const READERS: [RegExp, (found: string) => Partial<Wants>][] = [
  [/^nothing$/, () => ({ isNothing: true })],
  [/^(\d+) clips?$/, (count) => ({ count: Number(count), form: 'clips' })],
  [/^(clips|summary|teaser|whole)$/, (form) => ({ form: form as Wants['form'] })],
  [/^(\d+) s$/, (seconds) => ({ seconds: Number(seconds) })],
  [/^at most (\d+) s$/, (seconds) => ({ atMost: Number(seconds) })],
  [/^at least (\d+) s$/, (seconds) => ({ atLeast: Number(seconds) })],
  [/^longer than (\d+) s$/, (seconds) => ({ longerThan: Number(seconds) })],
  [/^shorter than (\d+) s$/, (seconds) => ({ shorterThan: Number(seconds) })],
  [/^any length$/, () => ({ isOfAnyLength: true })],
  [/^others$/, () => ({ isOfOthers: true })],
  [/^the same ones$/, () => ({ isOfOthers: false })],
  [/^(square|wide|upright)$/, (shape) => ({ aspect: ASPECTS[shape] })],
  [/^from ([\d:]+ to [\d:]+)$/, (stretch) => ({ from: stretchOf(stretch) })],
  [/^without ([\d:]+ to [\d:]+)$/, (stretch) => ({ leftOut: stretchOf(stretch) })],
]

export function wantsIn(text: string): Wants {
  return text.split(', ').reduce<Wants>(
    (wants, part) => {
      for (const [pattern, read] of READERS) {
        const found = pattern.exec(part)
        if (found) return { ...wants, ...read(found[1] ?? '') }
      }
      const [, side, topic] = /^(about|without) (.+)$/.exec(part) ?? []
      if (!topic) throw new Error(`Nobody can judge by “${part}”`)
      const key = side as 'about' | 'without'
      return { ...wants, [key]: [...wants[key], topic] }
    },
    { about: [], without: [] },
  )
}
