/*
 * Turns the project items and the query state into the list to show, and supplies the wording for
 * when a project was last edited.
 */
import { useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { useAppLocale } from '../../foundation/locale/index.ts'
import type { SidebarItem } from '../../shell/library/index.ts'
import { formatRelativeTime } from '../../shell/relative-time.ts'
import { searchProjects } from './projects-filter.ts'
import type { ProjectsQueryState } from './use-projects-query-state.ts'

export function useProjectsFilters(
  items: readonly SidebarItem[],
  { debouncedSearch, date, sort }: ProjectsQueryState,
) {
  const { t } = useTranslation('common')
  const locale = useAppLocale()
  // Nothing leaves the list merely because time passes while somebody looks at it.
  const [now] = useState(Date.now)

  // Takes the debounced text, so typing doesn't start a search at each key. The result keeps its
  // identity until one of the listed values changes.
  const filteredItems = useMemo(
    () => searchProjects(items, { search: debouncedSearch, date, sort, now, locale }),
    [items, debouncedSearch, date, sort, now, locale],
  )
  const formatEdited = useCallback(
    (modifiedAt: string) => {
      // Both words begin with a capital, and stand within a sentence here.
      const wordOf = (key: 'just_now' | 'projects_page.edited_unknown') =>
        t(key).toLocaleLowerCase(locale)
      // An empty answer from formatRelativeTime has to fall through to the wording for an unknown
      // time, which || does and ?? would not.
      return (
        formatRelativeTime(modifiedAt, locale, wordOf('just_now')) ||
        wordOf('projects_page.edited_unknown')
      )
    },
    [locale, t],
  )
  return { filteredItems, formatEdited }
}
