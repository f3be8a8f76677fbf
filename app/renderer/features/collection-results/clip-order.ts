import type { CollectionResult } from './collection-result.ts'

export const CLIP_SORTS = ['virality', 'video', 'duration', 'recent'] as const

export type ClipSort = 'number' | (typeof CLIP_SORTS)[number]

/** The orders that a list offers; the first is its own. Numbered clips stand as their chat counts them. */
export const clipSortsFor = (clips: readonly CollectionResult[]): readonly ClipSort[] =>
  clips.some(({ number }) => number) ? ['number', ...CLIP_SORTS] : CLIP_SORTS

const IDS = new Intl.Collator(undefined, { numeric: true })

const compareStanding = (a: CollectionResult, b: CollectionResult): number =>
  Number(a.isEarlier ?? false) - Number(b.isEarlier ?? false)

/**
 * The person's own clips first, then those that their chat counts, then the best, then the run's own ranking, then the newest. Those in
 * whose place others were asked for follow at the end.
 */
export function compareClipResults(a: CollectionResult, b: CollectionResult): number {
  return (
    compareStanding(a, b) ||
    Number(b.isCustom) - Number(a.isCustom) ||
    (a.number ?? Infinity) - (b.number ?? Infinity) ||
    (b.score ?? -1) - (a.score ?? -1) ||
    compareAgentPicks(a, b) ||
    IDS.compare(b.id, a.id)
  )
}

function compareAgentPicks({ agentPick: a }: CollectionResult, { agentPick: b }: CollectionResult) {
  if (a && b) return a.rank - b.rank || IDS.compare(b.runId, a.runId)
  return Number(Boolean(b)) - Number(Boolean(a))
}

/** `touchedIds` holds the most recently selected first. */
export function sortClipResults(
  clips: readonly CollectionResult[],
  sort: ClipSort,
  touchedIds: readonly string[] = [],
): CollectionResult[] {
  const ordered = clips.toSorted(compareClipResults)
  if (sort === 'number') return ordered

  const placeOf = (clip: CollectionResult): number | null | undefined => {
    if (sort === 'virality') return clip.isCustom ? -Infinity : -(clip.score ?? -1)
    if (sort === 'video') return clip.sourceRange?.start
    if (sort === 'duration') return clip.durationSeconds
    return touchedIds.includes(clip.id) ? touchedIds.indexOf(clip.id) : null
  }
  const last = Number.MAX_SAFE_INTEGER
  return ordered.toSorted(
    (a, b) => compareStanding(a, b) || (placeOf(a) ?? last) - (placeOf(b) ?? last),
  )
}
