import { parseAsString, parseAsStringLiteral, useQueryState } from 'nuqs'

import { useDebouncedValue } from '../../design-system/index.ts'
import { DATE_FILTERS, SORTS } from './projects-filter.ts'

const VIEW_MODES = ['grid', 'list'] as const
export type ViewMode = (typeof VIEW_MODES)[number]

const SEARCH_DELAY_MS = 150

// A value that no menu offers falls back to the default.
const searchText = parseAsString.withDefault('')
const dateFilterOf = parseAsStringLiteral(DATE_FILTERS).withDefault('all')
const sortOf = parseAsStringLiteral(SORTS).withDefault('edited_desc')
const viewModeOf = parseAsStringLiteral(VIEW_MODES).withDefault('grid')

/** What the address keeps, so that a reload and the way back show the same list. */
export function useProjectsQueryState() {
  const [search, setSearch] = useQueryState('search', searchText)
  const [debouncedSearch] = useDebouncedValue(search, SEARCH_DELAY_MS)
  const [date, setDate] = useQueryState('edited', dateFilterOf)
  const [sort, setSort] = useQueryState('sort', sortOf)
  const [view, setView] = useQueryState('view', viewModeOf)
  return {
    search,
    setSearch: (text: string) => void setSearch(text),
    debouncedSearch,
    date,
    setDate: (next: typeof date) => void setDate(next),
    sort,
    setSort: (next: typeof sort) => void setSort(next),
    view,
    setView: (next: ViewMode) => void setView(next),
  }
}

export type ProjectsQueryState = ReturnType<typeof useProjectsQueryState>
