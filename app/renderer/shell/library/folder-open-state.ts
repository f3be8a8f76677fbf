/*
 * Keeps which folders are open in one module-wide store, backed by a stored record. Components
 * subscribe through `useFolderOpenState`; a change replaces the record, writes it and then tells
 * the subscribers.
 */
import { useSyncExternalStore } from 'react'

import { storedRecord } from '../../foundation/stored-values/index.ts'

type OpenFolders = Readonly<Record<string, boolean>>

export type FolderOpenStore = {
  read: () => OpenFolders
  subscribe: (listener: () => void) => () => void
  setFolderOpen: (folderId: string, isOpen: boolean) => void
  forgetFolder: (folderId: string) => void
}

/** One for the page: a folder that one screen opens is open in the sidebar as well. */
function createFolderOpenStore(): FolderOpenStore {
  const stored = storedRecord('kavrix:sidebar-folders-open')
  const listeners = new Set<() => void>()
  let openFolders: OpenFolders | undefined

  // The new record must be in place before the listeners run, because React calls `read` again
  // when it is told of a change.
  const change = (next: OpenFolders) => {
    openFolders = next
    stored.write(next)
    for (const listener of listeners) listener()
  }
  // Reads storage once and then returns the same object until a change; a new object each time
  // would make useSyncExternalStore render without end.
  const read = () => (openFolders ??= stored.read() as OpenFolders)

  return {
    read,
    subscribe: (listener) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    setFolderOpen: (folderId, isOpen) => change({ ...read(), [folderId]: isOpen }),
    forgetFolder: (folderId) => {
      const { [folderId]: _forgotten, ...others } = read()
      change(others)
    },
  }
}

const pageStore = createFolderOpenStore()

export function useFolderOpenState() {
  const openFolders = useSyncExternalStore(pageStore.subscribe, pageStore.read)
  const { setFolderOpen, forgetFolder } = pageStore
  return { openFolders, setFolderOpen, forgetFolder }
}
