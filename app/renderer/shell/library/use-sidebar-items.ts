import { useCallback, useMemo } from 'react'

import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import { type Collection, searchMatcher, toSidebarCollection } from './sidebar-item.ts'
import { useClipCollectionIds } from './use-clip-collection-ids.ts'
import { useLibraryFolders } from './use-library-folders.ts'
import { useSidebarCollections } from './use-sidebar-collections.ts'

/** The collections that match a search text, with what lists need to show them. */
export function useSidebarItems(search = '', isEnabled = true) {
  const locale = useAppLocale()
  const isSearching = search.trim() !== ''
  const { collections } = useSidebarCollections(isEnabled, search)
  // The same query without a search: it is not asked again with the first letter.
  const loaded = useSidebarCollections(isEnabled)
  const clipCollectionIds = useClipCollectionIds(isEnabled)
  const folders = useLibraryFolders(isEnabled)

  const items = useMemo(() => {
    const shown = isSearching
      ? withLocalMatches(collections, loaded.collections, search)
      : collections
    return shown.map((collection) => toSidebarCollection(collection, clipCollectionIds))
  }, [collections, loaded.collections, isSearching, search, clipCollectionIds])

  const hrefOf = useCallback(
    ({ id }: { id: string }) => appPath('collection', { collectionId: id }, locale),
    [locale],
  )
  return { items, hrefOf, folders }
}

/** What the service found, then what is loaded here and matches without being among it. */
export function withLocalMatches(
  found: readonly Collection[],
  loaded: readonly Collection[],
  search: string,
): Collection[] {
  const foundIds = new Set(found.map(({ id }) => id))
  const matches = searchMatcher(search)
  return [...found, ...loaded.filter(({ id, name }) => !foundIds.has(id) && matches(name))]
}
