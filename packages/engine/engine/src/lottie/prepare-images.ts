import {
  allLayersOf,
  bytesOfBase64,
  fieldOf,
  type JsonRecord,
  LOTTIE_SOUND_LAYER,
  type LottieIssue,
  recordsOf,
  textOf,
} from './document/index.ts'
import { errorOf } from './live/index.ts'

const FETCH_LIMIT_MS = 60_000

const blobOfDataUrl = (url: string): Blob => {
  const comma = url.indexOf(',')
  const header = url.slice('data:'.length, comma)
  const payload = url.slice(comma + 1)
  const bytes = header.endsWith(';base64') ? bytesOfBase64(payload) : decodeURIComponent(payload)
  return new Blob([bytes], { type: header.split(';')[0] })
}

const fetchBlob = async (address: string): Promise<Blob> => {
  const response = await fetch(new URL(address, location.href), {
    signal: AbortSignal.timeout(FETCH_LIMIT_MS),
  })
  if (!response.ok) throw new Error(`HTTP ${response.status}`)
  return response.blob()
}

// The player takes every file for a picture; an empty source fails at once and without a request.
const NO_PICTURE = { e: 1, p: 'data:,' }

const soundIdsOf = (document: unknown): Set<unknown> =>
  new Set(
    allLayersOf(document)
      .filter(({ ty }) => ty === LOTTIE_SOUND_LAYER)
      .map(({ refId }) => refId),
  )

const prepareImage = async (asset: JsonRecord, objectUrls: string[]): Promise<LottieIssue[]> => {
  const source = asset.e === 1 ? textOf(asset.p) : textOf(asset.u) + textOf(asset.p)
  const isInline = source.startsWith('data:')
  try {
    const blob = isInline ? blobOfDataUrl(source) : await fetchBlob(source)
    const bitmap = await createImageBitmap(blob)
    bitmap.close()
    const url = URL.createObjectURL(blob)
    objectUrls.push(url)
    Object.assign(asset, { e: 0, u: '', p: url })
    return []
  } catch (error) {
    Object.assign(asset, NO_PICTURE)
    return [
      {
        code: 'lottie-image-unavailable',
        path: `assets/${asset.id ?? ''}`,
        message: `Image ${isInline ? 'data URL' : source} did not load: ${errorOf(error).message}`,
      },
    ]
  }
}

/**
 * The player passes over an image that fails, so each is tried here first. The copy then names
 * object URLs, which are added to `objectUrls` for their owner to revoke.
 */
export const prepareImages = async (
  copy: unknown,
  objectUrls: string[],
): Promise<LottieIssue[]> => {
  const soundIds = soundIdsOf(copy)
  const files = recordsOf(fieldOf(copy, 'assets')).filter((asset) => !asset.layers && asset.p)
  const images = files.filter(({ id }) => !soundIds.has(id))
  for (const file of files) if (!images.includes(file)) Object.assign(file, NO_PICTURE)
  return (await Promise.all(images.map((asset) => prepareImage(asset, objectUrls)))).flat()
}
