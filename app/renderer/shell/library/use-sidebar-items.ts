import { useCallback, useMemo } from 'react'

import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import {
  type Collection,
  searchMatcher,
  type SidebarItem,
  toSidebarCollection,
} from './sidebar-item.ts'
import { useClipCollectionIds } from './use-clip-collection-ids.ts'
import { useWithFolderCollections } from './use-folder-collections.ts'
import { useLibraryFolders } from './use-library-folders.ts'
import { useSidebarCollections } from './use-sidebar-collections.ts'

/** What is wanted whole, however little of the list has been loaded. */
type Wanted = { folderId?: string | null; all?: boolean }

/** The collections that match a search text, with what lists need to show them. */
export function useSidebarItems(search = '', isEnabled = true, { folderId, all }: Wanted = {}) {
  const locale = useAppLocale()
  const found = useSidebarCollections(isEnabled, search)
  // Without a search it is the same query; with one, it is not asked again at the first letter.
  const loaded = useSidebarCollections(isEnabled)
  const clipCollectionIds = useClipCollectionIds(isEnabled)
  const folders = useLibraryFolders(isEnabled)

  const { collections, ...rest } = useWithFolderCollections(
    loaded.collections,
    folderId ? [folderId] : [],
    folders.parentOf,
    all,
  )

  const foundItems = useItems(found.collections, clipCollectionIds)
  const loadedItems = useItems(collections, clipCollectionIds)
  const items = useMemo(
    () => (search.trim() ? withLocalMatches(foundItems, loadedItems, search) : loadedItems),
    [foundItems, loadedItems, search],
  )

  const hrefOf = useCallback(
    ({ id }: { id: string }) => appPath('collection', { collectionId: id }, locale),
    [locale],
  )
  return { items, hrefOf, folders, rest }
}

function useItems(
  collections: readonly Collection[],
  clipCollectionIds: ReadonlySet<string> | null,
): SidebarItem[] {
  return useMemo(
    () => collections.map((collection) => toSidebarCollection(collection, clipCollectionIds)),
    [collections, clipCollectionIds],
  )
}

/** What the service found, then what is loaded here and matches without being among it. */
function withLocalMatches(
  found: readonly SidebarItem[],
  loaded: readonly SidebarItem[],
  search: string,
): SidebarItem[] {
  const foundIds = new Set(found.map(({ id }) => id))
  const matches = searchMatcher(search)
  return [...found, ...loaded.filter(({ id, name }) => !foundIds.has(id) && matches(name))]
}
