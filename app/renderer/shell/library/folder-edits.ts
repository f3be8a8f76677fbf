import type { LibraryFolder } from '../../foundation/api/index.ts'

/** An edit of the folder list, shown before the service has accepted it. */
export type FolderEdit =
  | { kind: 'create'; folder: LibraryFolder }
  | { kind: 'rename'; folderId: string; name: string }
  | { kind: 'delete'; folderId: string }
  | { kind: 'move'; collectionId: string; folderId: string | null }

const PENDING_PREFIX = 'pending-folder-'

export function pendingFolderOf(name: string, now = new Date()): LibraryFolder {
  const createdAt = now.toISOString()
  const id = PENDING_PREFIX + now.getTime().toString(36)
  return { id, name, collectionIds: [], createdAt, modifiedAt: createdAt }
}

/** A folder that the service has yet to make can hold nothing and be changed by nobody. */
export function isPendingFolder(folderId: string): boolean {
  return folderId.startsWith(PENDING_PREFIX)
}

/** Edits may be applied to a list that holds them already. */
export function applyFolderEdit(
  folders: readonly LibraryFolder[],
  edit: FolderEdit,
): readonly LibraryFolder[] {
  switch (edit.kind) {
    case 'create':
      return [edit.folder, ...folders.filter(({ id }) => id !== edit.folder.id)]
    case 'rename':
      return folders.map((folder) =>
        folder.id === edit.folderId ? { ...folder, name: edit.name } : folder,
      )
    case 'delete':
      return folders.filter(({ id }) => id !== edit.folderId)
    case 'move':
      return folders.map((folder) => {
        const others = folder.collectionIds.filter((id) => id !== edit.collectionId)
        const collectionIds = folder.id === edit.folderId ? [...others, edit.collectionId] : others
        return { ...folder, collectionIds }
      })
  }
}
