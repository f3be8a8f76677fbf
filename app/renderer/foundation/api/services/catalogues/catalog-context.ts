/*
 * Reads catalogue items of a given kind: one page by cursor, the full listing, a single item, the
 * facets, or the item that stands for a legacy id. The full listing repeats the single-page call
 * with the cursors that pagesOf supplies. Callers that count pages by number go through
 * readCatalogPage, which joins that same call to a shared cursor map.
 */
import type { CatalogItem, CatalogPage, CatalogQuery } from '@kavrix/service-records'

import { dataOf } from '../../answer.ts'
import type { ApiTransport } from '../../api-transport.ts'
import { type CursorMap, pagesOf, readNumberedPage } from '../paging.ts'
import { path } from '../path.ts'

/**
 * Both the default and the ceiling: a limit of 500 is sent as 200, while 50 is sent as 50.
 */
const PAGE_LIMIT = 200

export type CatalogContext = ReturnType<typeof createCatalogContext>

export function createCatalogContext({ http }: Pick<ApiTransport, 'http'>) {
  const context = {
    listItems(kind: string, query: CatalogQuery = {}): Promise<CatalogPage> {
      const { format, facets = [], search, cursor, limit = PAGE_LIMIT } = query
      // Pairs and not an object, because the facet name can repeat. Facets group:warm and
      // group:cold become two "facet" entries, where an object would keep just the last.
      const parameters = [
        ['format', format],
        ...facets.map(({ facet, value }) => ['facet', `${facet}:${value}`] as const),
        ['search', search],
        ['cursor', cursor],
        ['limit', Math.min(limit, PAGE_LIMIT)],
      ] as const
      return http.get<CatalogPage>(path`catalog/${kind}`, { query: parameters }).then(dataOf)
    },

    async listAllItems(kind: string, query: CatalogQuery = {}): Promise<CatalogItem[]> {
      // The cursor follows the spread so that the walk's own cursor replaces one given in the
      // query. The call goes through the named object, not "this", so the method also works when
      // detached.
      const pages = pagesOf((cursor) => context.listItems(kind, { ...query, cursor }))
      // Waits for the last page before flattening, so a page that fails rejects the whole call and
      // gives no partial list.
      return (await Array.fromAsync(pages)).flatMap(({ items }) => items)
    },

    getItem: (kind: string, itemId: string) =>
      http.get<CatalogItem>(path`catalog/${kind}/${itemId}`).then(dataOf),

    facets: (kind: string) => http.get(path`catalog/${kind}/facets`).then(dataOf),

    /** The item that replaced one of the older editor. */
    findLegacy: (kind: string, legacyId: string) =>
      http.get<CatalogItem>(path`catalog/items/legacy/${kind}/${legacyId}`).then(dataOf),
  }
  return context
}

/** Reads a numbered page of a catalogue listing. */
export function readCatalogPage(
  { catalog, cursors }: { catalog: CatalogContext; cursors: CursorMap },
  kind: string,
  query: CatalogQuery,
  page: number,
): Promise<CatalogPage> {
  // The key holds the kind and the query without a cursor, as a cursor belongs to one page and not
  // to the listing.
  return readNumberedPage(
    {
      cursors,
      key: [kind, query],
      read: (cursor) => catalog.listItems(kind, { ...query, cursor }),
      emptyPage: { items: [], nextCursor: null },
    },
    page,
  )
}
