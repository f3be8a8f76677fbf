import { useSyncExternalStore } from 'react'

type OpenFolders = Readonly<Record<string, boolean>>

export type FolderOpenStore = {
  read: () => OpenFolders
  subscribe: (listener: () => void) => () => void
  setFolderOpen: (folderId: string, isOpen: boolean) => void
  forgetFolder: (folderId: string) => void
}

const STORAGE_KEY = 'kavrix:sidebar-folders-open'

/** One for the page: a folder that one screen opens is open in the sidebar as well. */
function createFolderOpenStore(storage: () => Storage): FolderOpenStore {
  const listeners = new Set<() => void>()
  let openFolders: OpenFolders | undefined

  const change = (next: OpenFolders) => {
    openFolders = next
    try {
      storage().setItem(STORAGE_KEY, JSON.stringify(next))
    } catch {
      // The folders then stay open for as long as the page.
    }
    for (const listener of listeners) listener()
  }
  const read = () => (openFolders ??= storedFolders(storage))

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

const pageStore = createFolderOpenStore(() => localStorage)

export function useFolderOpenState() {
  const openFolders = useSyncExternalStore(pageStore.subscribe, pageStore.read)
  const { setFolderOpen, forgetFolder } = pageStore
  return { openFolders, setFolderOpen, forgetFolder }
}

function storedFolders(storage: () => Storage): OpenFolders {
  try {
    const stored: unknown = JSON.parse(storage().getItem(STORAGE_KEY) ?? '')
    const isRecord = typeof stored === 'object' && stored !== null && !Array.isArray(stored)
    return isRecord ? (stored as OpenFolders) : {}
  } catch {
    return {}
  }
}
