/*
 * Gives tests an in-memory library whose reads answer at once and whose changes wait until the
 * test accepts or refuses them. Each change is queued with a readable name, and the screen's
 * promise stays open meanwhile, so a test can look at the state in between. Folders and names live
 * in the closure and are replaced, not mutated, so lists handed out earlier keep their contents.
 */
import type { CollectionSummary, Domain, LibraryFolder } from '../../foundation/api/index.ts'

/** A change that a screen has asked for and that waits for the test to answer it. */
export type HeldChange = { name: string; accept: () => void; refuse: () => void }

export type HeldLibrary = {
  domain: Domain
  /** The changes not yet answered, oldest first. */
  changes: HeldChange[]
  /** Answers the oldest change once it has arrived. */
  answerNext: (answer: 'accept' | 'refuse') => Promise<void>
}

type CollectionsQuery = { search?: string; page?: number; limit?: number }

export type LibraryContents = {
  /** Names of collections by the folder they lie in; the empty name stands for no folder. */
  [folderName: string]: string[]
}

/** A service with collections and folders whose ids are their names. */
export function createHeldLibrary(contents: LibraryContents): HeldLibrary {
  const { '': loose = [], ...filed } = contents
  let folders = Object.entries(filed).map(([name, ids]) => folderOf(name, ids))
  let names = [...loose, ...Object.values(filed).flat()]
  const changes: HeldChange[] = []

  // The name is what a test sees in the queue, for example "move A to B".
  const held = <Answer>(name: string, apply: () => Answer) =>
    new Promise<Answer>((resolve, reject) => {
      changes.push({
        name,
        // The change is applied only here, on the state as it is when answered. A refused one
        // leaves the library as it was.
        accept: () => resolve(apply()),
        refuse: () => reject(new Error(`Refused: ${name}`)),
      })
    })

  const collectionContext = {
    getCollections: async ({ search = '', page = 0, limit = 20 }: CollectionsQuery) => {
      const found = names.filter((name) => name.toLowerCase().includes(search.toLowerCase()))
      // Pages count from zero: of 45 matches with a limit of 20, page 2 holds the last five and
      // totalPages is 3.
      const elements = found.slice(page * limit, (page + 1) * limit).map(collectionOf)
      return { currentPage: page, totalPages: Math.ceil(found.length / limit), elements }
    },
    deleteCollection: (id: string) =>
      held(`delete ${id}`, () => {
        names = names.filter((name) => name !== id)
      }),
    getLibraryFolders: async () => folders,
    createLibraryFolder: (name: string) =>
      held(`create ${name}`, () => {
        const folder = folderOf(name, [])
        folders = [...folders, folder]
        return folder
      }),
    renameLibraryFolder: (id: string, name: string) =>
      held(`rename ${id}`, () => {
        // Only the name changes. The id stays the one the folder was created with, so later calls
        // must go on using it.
        folders = folders.map((folder) => (folder.id === id ? { ...folder, name } : folder))
      }),
    setCollectionLibraryFolder: (id: string, folderId: string | null) =>
      held(`move ${id} to ${folderId}`, () => {
        // The collection is first taken out of every folder, so it never lies in two. A folderId
        // of null matches none and just takes it out.
        folders = folders.map((folder) => {
          const others = folder.collectionIds.filter((other) => other !== id)
          return { ...folder, collectionIds: folder.id === folderId ? [...others, id] : others }
        })
      }),
  }
  // Only these two contexts exist, which is why the cast is needed; a screen that asks for another
  // one fails.
  const domain = {
    getCollectionContext: () => collectionContext,
    getProjectsContext: () => ({ list: async () => ({ projects: [], nextCursor: null }) }),
  } as unknown as Domain

  const answerNext = async (answer: 'accept' | 'refuse') => {
    // Each round yields a full task, giving the screen time to ask. If no change ever comes, this
    // waits until the test runs out of time.
    while (changes.length === 0) await new Promise((resolve) => setTimeout(resolve))
    changes.shift()![answer]()
  }
  return { domain, changes, answerNext }
}

const MADE_AT = '2026-06-01T12:00:00.000Z'

function folderOf(name: string, collectionIds: string[]): LibraryFolder {
  return { id: name, name, collectionIds, createdAt: MADE_AT, modifiedAt: MADE_AT }
}

function collectionOf(name: string): CollectionSummary {
  return {
    id: name,
    name,
    status: 'COMPLETED',
    createdAt: MADE_AT,
    modifiedAt: MADE_AT,
    thumbnails: [],
    fallbackThumbnailUrl: null,
    nestedProjectsCount: 0,
    activeRunId: null,
    conversationId: null,
  } as unknown as CollectionSummary
}
