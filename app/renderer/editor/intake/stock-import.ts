/*
 * Brings a stock asset into the document and gives its media id. Pexels assets are first imported
 * through the service, and videos among them must become playable before they are added; assets of
 * other providers are referenced by their own URL at once.
 */
import { mediaFromUrl } from '@kavrix/editor-document'

import type { StockAsset } from '../../foundation/api/index.ts'
import type { CloudOptions } from './cloud-uploads.ts'
import { waitUntilPlayable } from './wait-until-playable.ts'

const STOCK_KINDS = { IMAGE: 'image', VIDEO: 'video', GIF: 'gif' } as const

class StockMediaWithoutUrlError extends Error {
  override readonly name = 'StockMediaWithoutUrlError'
}

export function importStockAsset({ domain, projectId, events, importMedia }: CloudOptions) {
  let waits = new AbortController()

  async function importStock({ id, provider, type, title, url }: StockAsset): Promise<string> {
    const kind = STOCK_KINDS[type]
    const name = title?.trim() || `${provider} ${id}`
    if (provider !== 'PEXELS') return importMedia(mediaFromUrl(url, kind, name))
    // Taken before the first await, so a dispose during the service import still stops the wait
    // that follows.
    const { signal } = waits
    const stock = domain.getStockContext()
    const media = await stock.importAsset({ provider, type, assetId: id, projectId })
    if (kind === 'video') await waitUntilPlayable(domain, events, media, signal)
    if (!media.url) throw new StockMediaWithoutUrlError(`${media.mediaId} has no storage URL`)
    return importMedia(mediaFromUrl(media.url, kind, media.name || name))
  }

  function dispose(): void {
    waits.abort()
    // An aborted controller stays aborted, so later imports need a fresh one.
    waits = new AbortController()
  }

  return { importStock, dispose }
}
