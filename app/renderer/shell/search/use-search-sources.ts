/*
 * Collects everything the search can offer and has buildSearchGroups match it. Projects and
 * folders come from useSidebarItems, while destinations and themes are fixed ids that get their
 * translated titles here.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { useAppPaths } from '../../foundation/locale/index.ts'
import { type ThemePreference, useTheme } from '../../foundation/theme/index.ts'
import { useSidebarItems } from '../library/index.ts'
import { buildSearchGroups, type DestinationId, type SearchGroup } from './search-groups.ts'

/**
 * The order here is the order of the results. Each id is also a key into the translations and the
 * app paths, so a new one needs an entry in both.
 */
const DESTINATIONS: readonly DestinationId[] = ['home', 'projects', 'calendar']
const THEMES: readonly ThemePreference[] = ['light', 'dark', 'system']

/** What the palette can find; while it is closed nothing is asked of the service. */
export function useSearchSources(query: string, isEnabled: boolean): SearchGroup[] {
  const { t } = useTranslation('workspace')
  const { theme } = useTheme()
  const paths = useAppPaths()
  // The flag goes no further than this hook: destinations and themes are still matched while it is
  // false.
  const { items, hrefOf, folders: library } = useSidebarItems(query, isEnabled)
  const { folders, parentOf } = library

  return useMemo(
    () =>
      buildSearchGroups({
        projects: items,
        folders,
        folderOf: parentOf,
        destinations: DESTINATIONS.map((id) => ({
          kind: 'navigate',
          id,
          title: t(`sidebar.${id}`),
          href: paths[id],
        })),
        themes: THEMES.map((id) => ({
          kind: 'theme',
          id,
          title: t(`search.theme.${id}`),
          isActive: id === theme,
        })),
        query,
        projectHref: hrefOf,
        foldersHref: paths.projects,
      }),
    [items, folders, parentOf, t, paths, theme, query, hrefOf],
  )
}
