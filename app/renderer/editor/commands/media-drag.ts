import { mediaFromUrl, type MediaKind, type Tick } from '@kavrix/editor-document'
import type { StockAsset } from '@kavrix/service-records'

import type { EditorHost } from '../host/index.ts'

const mediaDragType = 'application/x-kavrix-media'

// Until the drop a target may read only the names of the types, so these carry what it needs.
const KIND_MARKER = `${mediaDragType}-kind-`
const TICKS_MARKER = `${mediaDragType}-ticks-`

export type MediaDragPayload = { kind: MediaKind; durationTicks?: Tick } & (
  | { from: 'library'; assetId: string }
  | { from: 'catalogue'; url: string; name: string }
  | { from: 'stock'; asset: StockAsset }
)

export function writeMediaDrag(
  { dataTransfer }: { dataTransfer: DataTransfer },
  payload: MediaDragPayload,
): void {
  dataTransfer.effectAllowed = 'copy'
  dataTransfer.setData(mediaDragType, JSON.stringify(payload))
  dataTransfer.setData(KIND_MARKER + payload.kind, '')
  if (payload.durationTicks !== undefined) {
    dataTransfer.setData(TICKS_MARKER + payload.durationTicks, '')
  }
  if (payload.from === 'catalogue') dataTransfer.setData('text/uri-list', payload.url)
}

export function draggedMediaKind(data: DataTransfer): string | undefined {
  return markerValueOf(data, KIND_MARKER)
}

export function draggedMediaTicks(data: DataTransfer): Tick | undefined {
  const ticks = Number(markerValueOf(data, TICKS_MARKER))
  return Number.isFinite(ticks) ? ticks : undefined
}

/** The id of the document's medium for what was dropped, which is imported when it has to be. */
export async function readMediaDrop(
  { media }: EditorHost,
  data: DataTransfer,
): Promise<string | undefined> {
  const text = data.getData(mediaDragType)
  if (!text) return undefined
  const payload = JSON.parse(text) as MediaDragPayload | null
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

function markerValueOf({ types }: DataTransfer, prefix: string): string | undefined {
  return types.find((type) => type.startsWith(prefix))?.slice(prefix.length)
}
