/*
 * Shares one event stream among those who wait for news of media, and keeps track of whether it is
 * connected. The first listener of either kind opens it; its updates go to the media listeners,
 * its opening and closing to the connection listeners. It stays open when listeners leave, until
 * it is disposed of or ends by itself. After that, the next listener added opens a new one.
 */
import type { Domain } from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'

/** What the service tells of a medium while it prepares it. */
export type MediaProgress = {
  mediaId: string
  status?: string
  playable?: boolean
  transcoding?: { status: string } | null
}

export type MediaEvents = {
  isConnected: () => boolean
  subscribe: (listener: (media: MediaProgress) => void) => () => void
  subscribeConnection: (listener: () => void) => () => void
  dispose: () => void
}

/** One live stream for all who wait; it opens with the first of them. */
export function subscribeMediaEvents(domain: Domain): MediaEvents {
  const mediaListeners = new Set<(media: MediaProgress) => void>()
  const connectionListeners = new Set<() => void>()
  let stream: AbortController | undefined
  let isConnected = false

  function setConnected(next: boolean): void {
    // Repeated states are dropped, so the call at the end of `follow` tells nobody twice after
    // `onClose`.
    if (next === isConnected) return
    isConnected = next
    for (const listener of connectionListeners) listener()
  }

  async function follow(): Promise<void> {
    // `stream` is set before the first await, so a second listener added in the same turn finds it
    // and opens no other stream.
    const { signal } = (stream = new AbortController())
    try {
      await domain.getUsersContext().events({
        signal,
        onOpen: () => setConnected(true),
        onClose: () => setConnected(false),
        onEvent(event) {
          if (event.type !== 'media.updated') return
          for (const listener of mediaListeners) listener(event.data)
        },
      })
    } catch (error) {
      // An abort comes from `dispose` and is an expected end, so it is not reported.
      if (!signal.aborted) {
        reportError({ error, level: 'warning', tags: { stream: 'editor-media-events' } })
      }
    }
    // Nothing reconnects from here; clearing the variable is what allows the next added listener
    // to do so.
    stream = undefined
    setConnected(false)
  }

  // A set holds the same function once, so adding it twice and removing it once leaves it out.
  function add<Listener>(listeners: Set<Listener>, listener: Listener): () => void {
    listeners.add(listener)
    if (!stream) void follow()
    return () => void listeners.delete(listener)
  }

  return {
    isConnected: () => isConnected,
    subscribe: (listener) => add(mediaListeners, listener),
    subscribeConnection: (listener) => add(connectionListeners, listener),
    dispose() {
      // The listeners go first, so the closing that follows the abort reaches none of them.
      mediaListeners.clear()
      connectionListeners.clear()
      stream?.abort()
    },
  }
}
