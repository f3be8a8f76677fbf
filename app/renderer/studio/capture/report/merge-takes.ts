import type { TakeSamples } from '../checks/index.ts'

/** What one take measured, with times from its start. */
export type TakeRaw = TakeSamples & {
  durationMs: number
  leadInMs: number
  startWord: number
  endWord: number
  heardWordTimesMs: number[]
  /** By beat; empty for those that the take did not reach. */
  beatStartsMs: (number | undefined)[]
}

export type MergedRaw = Omit<TakeRaw, 'startWord' | 'endWord' | 'beatStartsMs'> & {
  beatStartsMs: number[]
  scriptWordCount: number
}

/** Lays the parts end to end on one time line. */
export function mergeTakeRaws(
  raws: readonly TakeRaw[],
  expectedBeatStartsMs: readonly number[],
): MergedRaw {
  let durationMs = 0
  const placed = raws.map((raw) => {
    const offset = durationMs
    durationMs += raw.durationMs
    return { ...raw, offset }
  })
  return {
    durationMs,
    leadInMs: raws[0]?.leadInMs ?? 0,
    levels: placed.flatMap(({ levels, offset }) =>
      levels.map((level) => ({ ...level, atMs: level.atMs + offset })),
    ),
    heardWordTimesMs: placed.flatMap(({ heardWordTimesMs, offset }) =>
      heardWordTimesMs.map((time) => time + offset),
    ),
    framing: raws.flatMap(({ framing }) => framing),
    movement: raws.flatMap(({ movement }) => movement),
    light: raws.flatMap(({ light }) => light),
    beatStartsMs: expectedBeatStartsMs.map((expected, beat) => {
      const part = placed.find(({ beatStartsMs }) => beatStartsMs[beat] !== undefined)
      return part ? part.offset + part.beatStartsMs[beat]! : expected
    }),
    scriptWordCount: raws.reduce((sum, raw) => sum + Math.max(0, raw.endWord - raw.startWord), 0),
  }
}
