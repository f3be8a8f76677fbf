/*
 * Lets a page load a file of this computer as if from a server: the bytes are read once, an
 * address on the page's own origin is intercepted, and a reference to it is returned, so the page
 * must already be open at the application.
 */
import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'

import type { MediaKind, MediaReference } from '@kavrix/editor-document'
import type { Page } from 'playwright-core'

/** A file of this computer as a medium of a document, answered in ranges as storage does. */
export async function serveMedium(
  page: Page,
  id: string,
  kind: MediaKind,
  path: string,
): Promise<MediaReference> {
  const bytes = await readFile(path)
  const url = new URL(`/served/${basename(path)}`, page.url()).href
  await page.route(url, (route) => {
    const range = /^bytes=(\d+)-(\d+)?$/.exec(route.request().headers().range ?? '')
    if (!range) return route.fulfill({ path })
    const start = Number(range[1])
    // The end of a range is included, but that of `subarray` is not, hence the added 1:
    // `bytes=0-99` gives 100 bytes. An open end becomes Infinity, which stops at the end of the
    // file.
    const body = bytes.subarray(start, Number(range[2] ?? Infinity) + 1)
    const headers = { 'content-range': `bytes ${start}-${start + body.length - 1}/${bytes.length}` }
    return route.fulfill({ status: 206, headers, body })
  })
  return { id, kind, name: basename(path), source: { type: 'url', url } }
}
