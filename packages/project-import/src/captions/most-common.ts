import { isRecord } from '../saved-values.ts'

/** Values are the same when these texts are: JSON with the fields of every record sorted. */
function canonicalTextOf(value: unknown): string | undefined {
  return JSON.stringify(value, (_field, part: unknown) =>
    isRecord(part)
      ? Object.fromEntries(Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)))
      : part,
  )
}

export type Vote<Value> = { value: Value; weight: number }

/** The value with the most weight; of equals, the one met first. */
export function mostCommon<Value>(votes: readonly Vote<Value>[]): Value {
  if (votes.length === 1) return votes[0]!.value
  const tallies = new Map<string | undefined, Vote<Value>>()
  for (const { value, weight } of votes) {
    const key = canonicalTextOf(value)
    const tally = tallies.get(key) ?? { value, weight: 0 }
    tally.weight += weight
    tallies.set(key, tally)
  }
  return [...tallies.values()].reduce((best, tally) => (tally.weight > best.weight ? tally : best))
    .value
}
