import type { StoredMedia } from '@kavrix/editor-document'

/** Writes into a project where its media are stored, and gives the revision that says so. */
export type NameStoredMedia = (stored: StoredMedia) => Promise<number>

const holders = new Map<string, NameStoredMedia>()

/** For an open editor: a revision made behind its back would be one that it does not know. */
export function holdDocument(projectId: string, nameStored: NameStoredMedia): () => void {
  holders.set(projectId, nameStored)
  return () => {
    if (holders.get(projectId) === nameStored) holders.delete(projectId)
  }
}

export function holderOf(projectId: string): NameStoredMedia | undefined {
  return holders.get(projectId)
}
