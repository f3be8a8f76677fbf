/*
 * Counts clips by tag for the filter chips and applies the chosen filter to the clips.
 */
import type { CollectionResult } from '../../features/collection-results/index.ts'

export type TagChip = { tag: string; count: number }

/** Most frequent first; a single tag would filter nothing. */
export function tagFilterChips(clips: readonly CollectionResult[]): TagChip[] {
  const byTag = Map.groupBy(clips, ({ tag }) => tag)
  // Clips without a tag get no chip: the tags a, b, b and one missing give b with 2, then a with
  // 1.
  const chips = [...byTag].flatMap(([tag, tagged]) => (tag ? { tag, count: tagged.length } : []))
  return chips.length < 2 ? [] : chips.toSorted((a, b) => b.count - a.count)
}

export function filterByTag(clips: CollectionResult[], filter: string): CollectionResult[] {
  if (filter === 'all') return clips
  // The words all and mine are taken before any tag is compared.
  return clips.filter(({ isCustom, tag }) => (filter === 'mine' ? isCustom : tag === filter))
}
