/*
 * Builds the client calls for collections, their clips and projects, and the library folders that
 * hold them. Collections are listed by page number, while the server pages by cursor, so the
 * caller's cursor map bridges the two. The folder answers carry a count but not the ids of their
 * contents, so listing folders also walks the collections and groups them by folder.
 */
import {
  type CollectionAnswer,
  type CollectionsPage,
  type CollectionSummary,
  collectionSummaryOf,
  type FolderAnswer,
  type LibraryFolder,
  libraryFolderOf,
} from '@kavrix/service-records'

import type { ApiTransport } from '../api-transport.ts'
import {
  type CursorMap,
  type PagedResult,
  pagedResultOf,
  pagesOf,
  readNumberedPage,
} from './paging.ts'
import { path } from './path.ts'

const FOLDER_CONTENTS_LIMIT = 100

export type CollectionsQuery = {
  page?: number
  limit?: number
  search?: string
  libraryFolderId?: string
}

export type NewClip = { mediaId: string; startMs: number; endMs: number; title?: string }

export type CollectionContext = ReturnType<typeof createCollectionContext>

export function createCollectionContext({ http }: Pick<ApiTransport, 'http'>, cursors: CursorMap) {
  type PageQuery = { limit: number; folderId?: string; search?: string; cursor?: string }
  // Shared by the numbered listing and the walk for folder contents, which differ in the filters
  // and limit they pass.
  const readPage = async (query: PageQuery): Promise<CollectionsPage> =>
    (await http.get<CollectionsPage>('collections', { query })).data

  /** The collections that lie in folders, until as many are found as the folders count. */
  async function filedCollections(count: number): Promise<CollectionAnswer[]> {
    const filed: CollectionAnswer[] = []
    // With nothing filed there is nothing to look for, so the walk and its requests are skipped.
    if (count === 0) return filed
    const pages = pagesOf((cursor) => readPage({ limit: FOLDER_CONTENTS_LIMIT, cursor }))
    // Pages are read one after the other, since each cursor comes from the page before it.
    for await (const { collections } of pages) {
      filed.push(...collections.filter(({ folderId }) => folderId !== null))
      // With a count of 5, a page that brings the total to 4 lets the walk go on, and one that
      // brings it to 5 or more ends it. If fewer are found than counted, the walk runs until the
      // pages end.
      if (filed.length >= count) break
    }
    return filed
  }

  return {
    async getCollections(query: CollectionsQuery = {}): Promise<PagedResult<CollectionSummary>> {
      const { page = 0, limit = 20, libraryFolderId: folderId } = query
      // A search of blanks becomes undefined, the same as no search, so both share one cursor key
      // and send the same query.
      const search = query.search?.trim() || undefined
      // The key holds limit, folder and search, because a cursor fits just the listing it came
      // from. A changed filter therefore starts a new series of pages.
      const { collections, nextCursor } = await readNumberedPage(
        {
          cursors,
          key: [limit, folderId, search],
          read: (cursor) => readPage({ limit, folderId, search, cursor }),
          emptyPage: { collections: [], nextCursor: null },
        },
        page,
      )
      return pagedResultOf(collections.map(collectionSummaryOf), { page, limit, nextCursor })
    },

    getCollectionById: async (collectionId: string): Promise<CollectionSummary> =>
      collectionSummaryOf(
        (await http.get<CollectionAnswer>(path`collections/${collectionId}`)).data,
      ),

    async markCollectionAsViewed(collectionId: string): Promise<void> {
      await http.post(path`collections/${collectionId}/viewed`)
    },

    async renameCollection(collectionId: string, title: string): Promise<void> {
      await http.patch(path`collections/${collectionId}`, { title })
    },

    /** Null takes the collection out of its folder. */
    async setCollectionLibraryFolder(collectionId: string, folderId: string | null): Promise<void> {
      await http.patch(path`collections/${collectionId}`, { folderId })
    },

    async deleteCollection(collectionId: string): Promise<void> {
      await http.delete(path`collections/${collectionId}`)
    },

    /** Makes a clip of a source media and answers the new project's id. */
    async createClip(collectionId: string, clip: NewClip): Promise<string> {
      const created = await http.post<{ projectId: string }>(
        path`collections/${collectionId}/clips`,
        clip,
      )
      // Hands back the bare id, so a caller that needs the project's details has to read them
      // separately.
      return created.data.projectId
    },

    async deleteProject(_collectionId: string, projectId: string): Promise<void> {
      await http.delete(path`projects/${projectId}`)
    },

    async getLibraryFolders(): Promise<LibraryFolder[]> {
      const { folders } = (await http.get<{ folders: FolderAnswer[] }>('folders')).data
      // The sum over the folders tells the walk when it may stop: counts of 2 and 3 make it look
      // for 5 filed collections.
      const count = folders.reduce((sum, folder) => sum + folder.collectionCount, 0)
      const filed = await filedCollections(count)
      // Groups once, so that filling the folders below takes one lookup each and not a scan of the
      // whole list.
      const idsByFolder = Map.groupBy(filed, ({ folderId }) => folderId)
      return folders.map((folder) => {
        // A folder without collections has no group in the map, so it gets an empty list.
        const contents = idsByFolder.get(folder.folderId) ?? []
        return libraryFolderOf(
          folder,
          contents.map(({ collectionId }) => collectionId),
        )
      })
    },

    // A folder just created holds nothing yet, so its contents are given as an empty list without
    // a walk.
    createLibraryFolder: async (name: string): Promise<LibraryFolder> =>
      libraryFolderOf((await http.post<FolderAnswer>('folders', { name })).data, []),

    renameLibraryFolder: async (folderId: string, name: string): Promise<LibraryFolder> =>
      libraryFolderOf(
        (await http.patch<FolderAnswer>(path`folders/${folderId}`, { name })).data,
        [],
      ),

    async deleteLibraryFolder(folderId: string): Promise<void> {
      await http.delete(path`folders/${folderId}`)
    },
  }
}
