/*
 * Lists colour palettes from the catalogue by page number, optionally narrowed to one group, and
 * converts each item to a preset.
 */
import { palettePresetOf } from '@kavrix/service-records'

import type { ApiTransport } from '../../api-transport.ts'
import { type CursorMap, pagedResultOf } from '../paging.ts'
import { createCatalogContext, readCatalogPage } from './catalog-context.ts'

export function createPaletteContext(api: Pick<ApiTransport, 'http'>, cursors: CursorMap) {
  const catalog = createCatalogContext(api)
  return {
    async getPalettes({
      group,
      limit = 200,
      page = 0,
    }: { group?: string; limit?: number; page?: number } = {}) {
      // The group "warm" is sent as the facet group:warm. Without a group the list is empty and
      // nothing is filtered.
      const facets = group ? [{ facet: 'group', value: group }] : []
      const { items, nextCursor } = await readCatalogPage(
        { catalog, cursors },
        'palette',
        { facets, limit },
        page,
      )
      return pagedResultOf(items.map(palettePresetOf), { page, limit, nextCursor })
    },
  }
}
