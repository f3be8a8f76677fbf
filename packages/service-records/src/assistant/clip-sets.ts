/** What came in the place of each clip that went: whatever else came since has nothing to do with it. */
export type Successors = Record<string, string>

/** A chat's clips that belong together, in the order in which everybody counts them. */
export type ClipSet = string[]

/** What stands in the place of a clip that went, if anything came for it and is still there. */
export function successorIn(set: ClipSet, successors: Successors, id: string): string | undefined {
  const next = successors[id]
  return next === undefined || set.includes(next) ? next : successorIn(set, successors, next)
}

/**
 * With a clip where it was in one of the sets before, of which the last is the present one. Only what came
 * in its place goes for it, unless that is to stay.
 */
export function withBack(
  sets: ClipSet[],
  successors: Successors,
  id: string,
  isBeside: boolean,
): ClipSet {
  const set = sets.at(-1)!
  if (set.includes(id)) return set
  const successor = successorIn(set, successors, id)
  if (successor && !isBeside) return set.map((each) => (each === successor ? id : each))
  if (successor) return set.toSpliced(set.indexOf(successor), 0, id)
  const before = sets.findLast((each) => each.includes(id)) ?? []
  const placeOf = (each: string): number =>
    set.indexOf(set.includes(each) ? each : (successorIn(set, successors, each) ?? ''))
  const isThere = (place: number): boolean => place >= 0
  const at = before.indexOf(id)
  const last = before.slice(0, at).map(placeOf).findLast(isThere)
  if (last !== undefined) return set.toSpliced(last + 1, 0, id)
  // What stood before it may have gone for others that nobody knows of.
  const behind = at > 0 ? before.slice(at + 1).map(placeOf) : []
  return set.toSpliced(behind.find(isThere) ?? 0, 0, id)
}

type Told = { parts: readonly { type: string; clips?: string[] }[] }

/** The clips that belonged together in a conversation, set after set: the last one is there now. */
export const setsIn = (messages: readonly Told[]): ClipSet[] =>
  messages.flatMap(({ parts }) =>
    parts.flatMap(({ type, clips }) => (type === 'projects' && clips ? [clips] : [])),
  )

/** Those that went, the latest first */
export const formerIn = (sets: ClipSet[]): ClipSet =>
  [...new Set(sets.toReversed().flat())].filter((id) => !sets.at(-1)!.includes(id))
