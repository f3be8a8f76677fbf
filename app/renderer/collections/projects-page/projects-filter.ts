import { searchMatcher, type SidebarItem } from '../../shell/library/index.ts'

export const DATE_FILTERS = ['all', '24h', '7d', '30d'] as const
export const SORTS = ['edited_desc', 'name_asc', 'name_desc'] as const
export const KINDS = ['all', 'clips', 'edited'] as const

export type DateFilter = (typeof DATE_FILTERS)[number]
export type Sort = (typeof SORTS)[number]
export type Kind = (typeof KINDS)[number]

const HOUR_MS = 3_600_000
const DATE_FILTER_WINDOWS = {
  '24h': 24 * HOUR_MS,
  '7d': 7 * 24 * HOUR_MS,
  '30d': 30 * 24 * HOUR_MS,
} satisfies Record<Exclude<DateFilter, 'all'>, number>

type Search = { search: string; date: DateFilter; sort: Sort; now: number; locale: string }

/** The items that a search and a date let through, in their order. */
export function searchProjects(
  items: readonly SidebarItem[],
  { search, date, sort, now, locale }: Search,
): SidebarItem[] {
  const matches = searchMatcher(search)
  const oldest = date === 'all' ? undefined : now - DATE_FILTER_WINDOWS[date]
  return items
    .filter(({ name }) => matches(name))
    .filter(({ modifiedAt }) => oldest === undefined || Date.parse(modifiedAt) >= oldest)
    .toSorted(comparerOf(sort, locale))
}

type Place = {
  kind: Kind
  /** Null shows what lies in no folder. */
  folderId: string | null
  parentOf: ReadonlyMap<string, string>
  /** Who searches at the top looks into every folder. */
  isSearching: boolean
}

export function filterProjects(
  items: readonly SidebarItem[],
  { kind, folderId, parentOf, isSearching }: Place,
): SidebarItem[] {
  const isInPlace = ({ id }: SidebarItem) =>
    folderId === null ? isSearching || !parentOf.has(id) : parentOf.get(id) === folderId
  return items.filter((item) => matchesKind(item, kind) && isInPlace(item))
}

function matchesKind({ content }: SidebarItem, kind: Kind): boolean {
  if (kind === 'all') return true
  if (!content) return false
  return kind === 'clips' ? content.clips > 0 : content.hasEditedVideo
}

function comparerOf(sort: Sort, locale: string) {
  if (sort === 'edited_desc') {
    return (a: SidebarItem, b: SidebarItem) => compareTimes(timeOf(b), timeOf(a))
  }
  const { compare } = new Intl.Collator(locale)
  const direction = sort === 'name_asc' ? 1 : -1
  return (a: SidebarItem, b: SidebarItem) => direction * compare(a.name, b.name)
}

/** Unreadable dates count as the oldest. */
function timeOf({ modifiedAt }: SidebarItem): number {
  const time = Date.parse(modifiedAt)
  return Number.isNaN(time) ? Number.NEGATIVE_INFINITY : time
}

function compareTimes(a: number, b: number): number {
  return a === b ? 0 : a - b
}
