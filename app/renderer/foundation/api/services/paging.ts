/** The service's listings know cursors only; screens that count pages get these estimates. */
export type PagedResult<Element> = {
  currentPage: number
  totalPages: number
  totalElements: number
  elements: Element[]
}

/** The cursor of each page seen so far, by listing and page number. */
export type CursorMap = Map<string, string>

type CursorPage = { nextCursor?: string | null }

export type NumberedListing<Page extends CursorPage> = {
  cursors: CursorMap
  /** Tells this listing from others in the same map. */
  key: readonly unknown[]
  read: (cursor: string | undefined) => Promise<Page>
  emptyPage: Page
}

/** Reads a page by its number from 0; the pages before it are read when its cursor is unknown. */
export async function readNumberedPage<Page extends CursorPage>(
  listing: NumberedListing<Page>,
  number: number,
): Promise<Page> {
  const { cursors, key, read, emptyPage } = listing
  const keyOf = (page: number) => JSON.stringify([...key, page])
  let cursor: string | null | undefined
  if (number > 0) {
    cursor = cursors.get(keyOf(number)) ?? (await readNumberedPage(listing, number - 1)).nextCursor
    if (!cursor) return emptyPage
  }
  const page = await read(cursor ?? undefined)
  if (page.nextCursor) cursors.set(keyOf(number + 1), page.nextCursor)
  return page
}

export function pagedResultOf<Element>(
  elements: Element[],
  { page, limit, nextCursor }: { page: number; limit: number; nextCursor?: string | null },
): PagedResult<Element> {
  return {
    currentPage: page,
    totalPages: nextCursor ? page + 2 : page + 1,
    totalElements: page * limit + elements.length,
    elements,
  }
}

/** Every page of a listing, one after another. */
export async function* pagesOf<Page extends CursorPage>(
  read: (cursor: string | undefined) => Promise<Page>,
): AsyncGenerator<Page> {
  let cursor: string | null | undefined
  do {
    const page = await read(cursor ?? undefined)
    yield page
    cursor = page.nextCursor
  } while (cursor)
}
