/*
 * Carries a medium through a browser drag and turns the drop into an asset id. The drag start
 * writes the payload as JSON under a private type, and repeats the kind and duration in the names
 * of extra types. While the drag hovers, targets read those names; at the drop the JSON is parsed
 * and checked, and the medium is imported unless it comes from the library.
 */
import { mediaFromUrl, MediaKind, type Tick } from '@kavrix/editor-document'
import { stockAssetSchema } from '@kavrix/service-records'
import { z } from 'zod/mini'

import type { EditorHost } from '../host/index.ts'

const mediaDragType = 'application/x-kavrix-media'

// Until the drop a target may read only the names of the types, so these carry what it needs.
const KIND_MARKER = `${mediaDragType}-kind-`
const TICKS_MARKER = `${mediaDragType}-ticks-`

/**
 * The kind and duration are shared by each source, and `from` decides which other fields must be
 * present.
 */
const sharedFields = { kind: MediaKind, durationTicks: z.optional(z.number()) }
// A schema, because anybody can start a drag.
const MediaDragPayload = z.discriminatedUnion('from', [
  z.object({ ...sharedFields, from: z.literal('library'), assetId: z.string() }),
  z.object({ ...sharedFields, from: z.literal('catalogue'), url: z.string(), name: z.string() }),
  z.object({ ...sharedFields, from: z.literal('stock'), asset: stockAssetSchema }),
])
export type MediaDragPayload = z.infer<typeof MediaDragPayload>

export function writeMediaDrag(
  { dataTransfer }: { dataTransfer: DataTransfer },
  payload: MediaDragPayload,
): void {
  dataTransfer.effectAllowed = 'copy'
  dataTransfer.setData(mediaDragType, JSON.stringify(payload))
  // The kind stands in the type's name, not in its data. Browsers turn these names into lower
  // case, so a kind with capitals would not come back as written.
  dataTransfer.setData(KIND_MARKER + payload.kind, '')
  // Compared with undefined, so that a duration of 0 still gets its marker.
  if (payload.durationTicks !== undefined) {
    dataTransfer.setData(TICKS_MARKER + payload.durationTicks, '')
  }
  // The standard type for links lets targets outside the editor take the URL as well.
  if (payload.from === 'catalogue') dataTransfer.setData('text/uri-list', payload.url)
}

export function draggedMediaKind(data: DataTransfer): string | undefined {
  return markerValueOf(data, KIND_MARKER)
}

export function draggedMediaTicks(data: DataTransfer): Tick | undefined {
  // Without a marker this is `Number(undefined)`, which is NaN and becomes undefined below. A type
  // that ends in `-ticks-4800` gives 4800.
  const ticks = Number(markerValueOf(data, TICKS_MARKER))
  return Number.isFinite(ticks) ? ticks : undefined
}

/** The id of the document's medium for what was dropped, which is imported when it has to be. */
export async function readMediaDrop(
  { media }: EditorHost,
  data: DataTransfer,
): Promise<string | undefined> {
  // The data can be read at the drop, so this belongs in a drop handler and not in one for
  // hovering.
  const payload = payloadOf(data.getData(mediaDragType))
  switch (payload?.from) {
    case 'library':
      return payload.assetId
    case 'catalogue':
      return media.import(mediaFromUrl(payload.url, payload.kind, payload.name))
    case 'stock':
      return media.uploads.importStock(payload.asset)
    default:
      return undefined
  }
}

function payloadOf(text: string): MediaDragPayload | undefined {
  try {
    return MediaDragPayload.parse(JSON.parse(text))
  } catch {
    // A drag that lacks this type yields an empty text, which `JSON.parse` rejects. That and a
    // payload of the wrong shape both count as nothing dropped.
    return undefined
  }
}

function markerValueOf({ types }: DataTransfer, prefix: string): string | undefined {
  return types.find((type) => type.startsWith(prefix))?.slice(prefix.length)
}
