import { classifyUploadErrorCode, type UploadItem, type UploadState } from '../../uploads/index.ts'

const IN_FLIGHT: readonly UploadState['status'][] = [
  'hashing',
  'registering',
  'uploading',
  'completing',
]

export const isUploadInFlight = ({ state }: UploadItem): boolean => IN_FLIGHT.includes(state.status)

export const isUploadFailed = ({ state }: UploadItem): boolean => state.status === 'failed'

export const canRetryUpload = ({ state }: UploadItem): boolean =>
  state.status === 'failed' && classifyUploadErrorCode(state.code) === 'retryable'

/**
 * A take from the studio. Files of other origin may be called the same, but only what a page has recorded
 * names its codecs in its type.
 */
export const isTake = (name: string, type: string | null | undefined): boolean =>
  /^take-\d+\.(webm|mp4)$/.test(name) && /;\s*codecs=/i.test(type ?? '')

/** A take from the studio that has not arrived and is not on disk: the page holds its only copy. */
export const isOnlyCopy = (
  item: UploadItem,
  batches: readonly { traces: ReadonlyMap<string, unknown> }[],
): boolean =>
  (isUploadInFlight(item) || isUploadFailed(item)) &&
  isTake(item.file.name, item.file.type) &&
  !batches.some(({ traces }) => traces.has(item.id))

export const isUploadReady = (item: UploadItem): boolean =>
  item.mediaId !== null && !isUploadInFlight(item) && !isUploadFailed(item)

/** Those still in the queue, in the order of the ids. */
export function itemsOf(itemIds: readonly string[], items: readonly UploadItem[]): UploadItem[] {
  return itemIds.flatMap((itemId) => items.find(({ id }) => id === itemId) ?? [])
}

export function uploadBatchProgress(items: readonly UploadItem[]) {
  const sum = { sentBytes: 0, totalBytes: 0, bytesPerSecond: 0, isReconnecting: false }
  for (const { file, state } of items) {
    sum.totalBytes += file.size
    if (state.status === 'completing') sum.sentBytes += file.size
    if (state.status !== 'uploading') continue
    sum.sentBytes += state.sentBytes
    sum.bytesPerSecond += state.bytesPerSecond
    sum.isReconnecting ||= state.isReconnecting
  }
  const percent = sum.totalBytes === 0 ? 0 : Math.floor((sum.sentBytes * 100) / sum.totalBytes)
  return { ...sum, percent: Math.min(100, percent) }
}
