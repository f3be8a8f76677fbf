/*
 * Holds a caller until the service reports a medium as playable, and rejects if it fails, is
 * deleted or the signal aborts. Pushed events, direct reads and a timer all feed the same
 * judgement, and the first verdict settles one promise. Whatever the outcome, the timer and all
 * subscriptions are then released.
 */
import type { Domain } from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import type { MediaEvents, MediaProgress } from './media-events.ts'

const playablePollMs = 4000

class MediaNotPlayableError extends Error {
  override readonly name = 'MediaNotPlayableError'
}

function mediaPlayability(media: MediaProgress): 'failed' | 'playable' | 'waiting' {
  // Failure is tested first, so a deleted medium counts as failed even if it is still flagged
  // playable.
  if (media.status === 'DELETED' || media.transcoding?.status === 'FAILED') return 'failed'
  return media.playable ? 'playable' : 'waiting'
}

export async function waitUntilPlayable(
  domain: Domain,
  events: MediaEvents,
  record: MediaProgress,
  signal: AbortSignal,
): Promise<void> {
  signal.throwIfAborted()
  if (mediaPlayability(record) === 'playable') return
  const { mediaId } = record
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isOver = false

  function judge(media: MediaProgress): void {
    // The event stream also carries other media, which must not settle this wait.
    if (media.mediaId !== mediaId) return
    const playability = mediaPlayability(media)
    if (playability === 'playable') resolve()
    if (playability === 'failed') reject(new MediaNotPlayableError(`${mediaId} cannot be played`))
  }

  async function read(): Promise<void> {
    try {
      judge(await domain.getMediaContext().get(mediaId))
    } catch (error) {
      // A failed read is only reported, since a later event or poll can still settle the wait.
      reportError({ error, level: 'warning', tags: { uploads: 'media-playable-poll' } })
    }
  }

  function pollLater(): void {
    timer = setTimeout(async () => {
      // Polling stands in for the event stream, so a connected stream costs no reads.
      if (!events.isConnected()) await read()
      // Clearing the timer cannot stop a callback that is already awaiting its read; this flag
      // keeps it from scheduling another.
      if (!isOver) pollLater()
    }, playablePollMs)
  }

  const abort = () => reject(signal.reason)
  signal.addEventListener('abort', abort)
  const stopEvents = events.subscribe(judge)
  // What happened before the stream opened is never sent on it.
  const stopConnection = events.subscribeConnection(() => {
    if (events.isConnected()) void read()
  })
  void read()
  pollLater()
  try {
    await promise
  } finally {
    isOver = true
    clearTimeout(timer)
    stopEvents()
    stopConnection()
    signal.removeEventListener('abort', abort)
  }
}
