/**
 * Keeps the byte counts of one upload and hands the listener a new snapshot when they change. The
 * sent count runs ahead of the acknowledged one and doesn't fall back when a chunk is sent again,
 * so a display built on it won't jump backwards.
 */
export type UploadProgress = {
  /** Confirmed by the storage. */
  acknowledgedBytes: number
  sentBytes: number
  totalBytes: number
  /** An attempt failed and its retry is waiting or running. */
  isReconnecting: boolean
}

export function createUploadProgressTracker(
  totalBytes: number,
  offset: number,
  onProgress?: (progress: UploadProgress) => void,
) {
  let acknowledgedBytes = offset
  let sentBytes = offset
  let isReconnecting = false

  const publish = () => onProgress?.({ acknowledgedBytes, sentBytes, totalBytes, isReconnecting })

  return {
    publish,
    sent: (bytes: number) => {
      const hasGrown = bytes > sentBytes
      // With 50 bytes shown, a resend that reports 30 and then 40 publishes once, to clear
      // isReconnecting, and sentBytes stays 50.
      if (!hasGrown && !isReconnecting) return
      sentBytes = Math.min(Math.max(bytes, sentBytes), totalBytes)
      isReconnecting = false
      publish()
    },
    acknowledged: (bytes: number) => {
      acknowledgedBytes = bytes
      sentBytes = Math.max(bytes, sentBytes)
      isReconnecting = false
      publish()
    },
    reconnecting: () => {
      isReconnecting = true
      publish()
    },
  }
}
