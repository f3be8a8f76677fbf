/*
 * Searches stock media and imports a chosen asset, checking both answers against their schemas.
 * The two operations are wrapped with a mapper that turns refusals with the listed codes into a
 * StockError, from which callers can tell whether a rate limit was hit.
 */
import { type StockAsset, stockImportSchema, stockPageSchema } from '@kavrix/service-records'

import { checkedBy } from '../../answer.ts'
import type { ApiError } from '../../api-error.ts'
import type { ApiTransport } from '../../api-transport.ts'
import { AreaRefusal, refusalMapper, withFailures } from '../refusals.ts'

/**
 * Kept as a list of its own because it is used twice: spread into the full list below, and tested
 * by isRateLimited.
 */
const RATE_LIMIT_CODES = ['TooManyStockRequestsException', 'StockProviderRateLimitedException']

const STOCK_ERROR_CODES = [
  ...RATE_LIMIT_CODES,
  'InvalidStockSearchException',
  'StockAssetNotImportableException',
  'StockAssetNotFoundException',
  'StockAssetTooLargeException',
  'StockProviderUnavailableException',
]

const SEARCH_PATHS = { IMAGE: 'stock/images', VIDEO: 'stock/videos', GIF: 'stock/gifs' } as const

export class StockError extends AreaRefusal {
  override readonly name = 'StockError'

  constructor(error: ApiError) {
    super('Stock', error)
  }

  get isRateLimited(): boolean {
    return RATE_LIMIT_CODES.includes(this.code)
  }
}

/**
 * Takes any thrown value, so a catch block can call it without narrowing first. A failure that is
 * not a StockError answers false.
 */
export function isStockRateLimited(error: unknown): boolean {
  return error instanceof StockError && error.isRateLimited
}

export type StockSearch = { type: StockAsset['type']; query: string; page: number; limit: number }

export type StockAssetImport = Pick<StockAsset, 'provider' | 'type'> & {
  assetId: string
  projectId: string
}

export function createStockContext({ http }: Pick<ApiTransport, 'http'>) {
  const operations = {
    // The type picks the path and is left out of the query: a "GIF" search goes to "stock/gifs"
    // with just query, page and limit.
    search: ({ type, ...query }: StockSearch, signal?: AbortSignal) =>
      http.get(SEARCH_PATHS[type], { query, signal }).then(checkedBy(stockPageSchema)),

    importAsset: (asset: StockAssetImport) =>
      http.post('stock/imports', asset).then(checkedBy(stockImportSchema)),
  }
  return withFailures(
    operations,
    refusalMapper(STOCK_ERROR_CODES, (error) => new StockError(error)),
  )
}
