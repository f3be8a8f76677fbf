/*
 * Serves the catalogue from one JSON file that is read once, when the module loads. Creating the
 * routes first describes every item's sound to the static library, and after that requests only
 * filter, page and translate items. An item leaves through `answerOf`, whether listed or asked for
 * alone, so both answers have the same form.
 */
import { readFileSync } from 'node:fs'

import type { Tune } from '../music/tune.ts'
import { json, Refusal } from '../server/answer.ts'
import type { Fields } from '../server/fields.ts'
import { matchesSearch } from '../server/paging.ts'
import { type UserRequest, type UserRoute, userRoute } from '../server/user-route.ts'
import type { Sound } from '../storage/scene.ts'
import type { StaticLibrary } from './static-library.ts'

type Item = {
  itemId: string
  name: string
  payload: Fields
  facets: Record<string, string[]>
  durationMs?: number
  sound?: Sound | Tune
  variant?: { format: string; fileType: string; file: string }
}

const CATALOGUE = JSON.parse(
  readFileSync(new URL('../../content/catalogue.json', import.meta.url), 'utf8'),
) as Record<string, Item[]>
const CREATED_AT = '2026-01-05T09:00:00.000Z'
const MAX_LIMIT = 200

/**
 * Used both to describe a sound and to link to it, so the two cannot drift apart.
 */
const soundPathOf = ({ itemId }: Item): string => `sounds/${itemId}.m4a`

export function createCatalogueRoutes(library: StaticLibrary): UserRoute[] {
  for (const item of Object.values(CATALOGUE).flat()) {
    if (item.sound) library.describe(soundPathOf(item), 'audio/mp4', item.sound)
  }

  const variantOf = (item: Item, { addresses, params: { kind } }: UserRequest) => {
    const { format = 'any', fileType = null, file } = item.variant ?? {}
    // A sound takes precedence over a file named in the variant.
    const path = item.sound ? soundPathOf(item) : file
    // Drawn beforehand by `npm run previews`.
    const [picture, video] = ['webp', 'webm'].map((ending) => {
      // The kind comes from the request's path, so previews must lie in a folder of that name. One
      // that was not drawn gives null instead of a dead link.
      const preview = `previews/${kind}/${item.itemId}.${ending}`
      return library.hasFile(preview) ? library.urlOf(addresses, preview) : null
    })
    return {
      format,
      fileType: item.sound ? 'audio' : fileType,
      fileUrl: path ? library.urlOf(addresses, path) : null,
      thumbnailUrl: picture,
      previewUrl: kind === 'caption-style' ? picture : video,
    }
  }

  const answerOf = (item: Item, request: UserRequest) => {
    // Null keeps the field in the JSON, where undefined would be left out.
    const { itemId, name, payload, facets, durationMs = null } = item
    const variant = variantOf(item, request)
    return { itemId, name, payload, facets, durationMs, variant, createdAt: CREATED_AT }
  }

  // An unknown kind gives an empty list, not an error.
  const itemsIn = ({ params }: UserRequest): Item[] => CATALOGUE[params.kind!] ?? []

  const list = (request: UserRequest) => {
    const { query } = request
    const format = query.get('format')
    // Each facet has the form name:value. An item must match all of them, and one without a value
    // matches nothing.
    const facets = query.getAll('facet').map((facet) => facet.split(':') as [string, string])
    // Items without a format count as fitting any.
    const matching = itemsIn(request).filter(
      (item) =>
        (!format || [format, 'any'].includes(item.variant?.format ?? 'any')) &&
        facets.every(([facet, value]) => item.facets[facet]?.includes(value)) &&
        matchesSearch(item.name, query.get('search')),
    )
    const start = Number(query.get('cursor')) || 0
    // The cursor is an offset into the matches. With nine matches and a limit of 5, the first page
    // ends at 5 and returns "5"; the second would end at 10, so its cursor is null. A missing,
    // zero or unreadable limit means 200, which is also the most.
    const end = start + Math.min(Number(query.get('limit')) || MAX_LIMIT, MAX_LIMIT)
    return json({
      items: matching.slice(start, end).map((item) => answerOf(item, request)),
      nextCursor: end < matching.length ? String(end) : null,
    })
  }

  return [
    userRoute('GET', 'catalog/:kind', list),
    userRoute('GET', 'catalog/:kind/facets', (request) => {
      const facets: Record<string, string[]> = {}
      for (const [name, values] of itemsIn(request).flatMap((item) =>
        Object.entries(item.facets),
      )) {
        // Values keep the order in which they first occur, each once.
        facets[name] = [...new Set([...(facets[name] ?? []), ...values])]
      }
      return json({ facets })
    }),
    userRoute('GET', 'catalog/:kind/:itemId', (request) => {
      const item = itemsIn(request).find(({ itemId }) => itemId === request.params.itemId)
      if (!item) throw new Refusal(404, 'CatalogItemNotFoundException')
      return json(answerOf(item, request))
    }),
    // This catalogue never had items of the older editor.
    userRoute('GET', 'catalog/items/legacy/:kind/:legacyId', () => {
      throw new Refusal(404, 'CatalogItemNotFoundException')
    }),
  ]
}
