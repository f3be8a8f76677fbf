/*
 * Opens a hand-off with the service, publishes its code and listens to the user's events for media
 * sent to it. Each accepted item is converted to an edit source and given to the caller. When the
 * hand-off's life runs out, a timer drops it and opens another, until the bridge is closed.
 * Closing also works while creation is pending: the late answer is recognised as outdated and
 * closed at the service.
 */
import type { Domain, MediaHandoff, UserEvent, UserEventBody } from '../api/index.ts'
import { reportError } from '../error-reporting/index.ts'
import { type EditSource, toEditSource } from './edit-source.ts'

/** The longest wait that a timer of the browser can count. */
const MAX_TIMER_MS = 2_147_483_647
const MIN_RENEWAL_MS = 30_000

export type MediaHandoffState = {
  /** The short code that another device opens. */
  bridgeId: string | null
  handoffId: string | null
  /** Milliseconds since the epoch. */
  expiresAt: number | null
  isConnected: boolean
}

export type MediaHandoffBridge = {
  open: () => void
  close: () => void
}

export type MediaHandoffBridgeOptions = {
  domain: Pick<Domain, 'getMediaContext' | 'getUsersContext'>
  onStateChange: (state: MediaHandoffState) => void
  onMediaAdded: (source: EditSource) => void
  now?: () => number
}

export const CLOSED_MEDIA_HANDOFF: MediaHandoffState = {
  bridgeId: null,
  handoffId: null,
  expiresAt: null,
  isConnected: false,
}

/** Takes in media that the user sends from another device while a hand-off is open. */
export function createMediaHandoffBridge({
  domain,
  onStateChange,
  onMediaAdded,
  now = Date.now,
}: MediaHandoffBridgeOptions): MediaHandoffBridge {
  // Belongs to the bridge, not to one hand-off, so an item is not handed on again after a renewal.
  const takenMedia = new Set<string>()
  // Set from the start of creation until the hand-off is dropped or creation fails. It blocks a
  // second open and tells a current answer from an outdated one.
  let opening: symbol | undefined
  let endCurrent: (() => void) | undefined

  async function openHandoff(isRenewal: boolean): Promise<void> {
    const attempt = Symbol('hand-off')
    opening = attempt
    try {
      const handoff = await domain.getMediaContext().createHandoff()
      if (opening === attempt) endCurrent = follow(handoff, isRenewal)
      else closeHandoffQuietly(domain, handoff)
    } catch (error) {
      // Allows opening again after a failure, unless a newer attempt has already taken over.
      if (opening === attempt) opening = undefined
      reportError({ error, tags: { bridge: 'media-handoff-open' } })
    }
  }

  function follow(handoff: MediaHandoff, isRenewal: boolean): () => void {
    const stream = new AbortController()
    const expiresAt = Date.parse(handoff.expiresAt)
    const publish = (isConnected: boolean) =>
      onStateChange({
        bridgeId: handoff.code,
        handoffId: handoff.handoffId,
        expiresAt,
        isConnected,
      })
    // With a clock that runs ahead every hand-off is born expired; one renewal at once is enough.
    const shortestLife = isRenewal ? MIN_RENEWAL_MS : 0
    // A time that cannot be read counts as passed.
    const remaining = expiresAt - now() || 0
    // A first hand-off with 600,000 ms left is renewed after that time. One already expired lives
    // 0 ms at first, but 30,000 ms as a renewal. The upper bound matters because a longer delay
    // would overflow the timer and fire at once.
    const life = Math.min(Math.max(remaining, shortestLife), MAX_TIMER_MS)
    const timer = setTimeout(() => {
      // Dropping first ends the old stream and clears the marker; done after opening, it would
      // wipe out the new attempt.
      drop()
      void openHandoff(true)
    }, life)

    publish(false)
    void followEvents(handoff, stream.signal, publish)
    return () => {
      clearTimeout(timer)
      stream.abort()
      closeHandoffQuietly(domain, handoff)
    }
  }

  async function followEvents(
    { handoffId }: MediaHandoff,
    signal: AbortSignal,
    publish: (isConnected: boolean) => void,
  ): Promise<void> {
    const publishWhileOpen = (isConnected: boolean) => {
      // After an abort the state belongs to the closed bridge or to the next hand-off, so a late
      // signal from this stream must not overwrite it.
      if (!signal.aborted) publish(isConnected)
    }
    try {
      await domain.getUsersContext().events({
        signal,
        onOpen: () => publishWhileOpen(true),
        onClose: () => publishWhileOpen(false),
        onEvent: (event) => {
          const media = handedOffMedia(event, handoffId)
          if (media && !takenMedia.has(media.mediaId)) void take(media)
        },
      })
    } catch (error) {
      if (!signal.aborted) {
        reportError({ error, level: 'warning', tags: { bridge: 'media-handoff-events' } })
      }
    }
    publishWhileOpen(false)
  }

  async function take(media: UserEventBody<'media.updated'>): Promise<void> {
    // Marked before anything is awaited, so a second event for the same item during the lookup is
    // ignored.
    takenMedia.add(media.mediaId)
    try {
      onMediaAdded(await toEditSource(domain, media))
    } catch (error) {
      reportError({ error, tags: { bridge: 'media-handoff-receive' } })
    }
  }

  function drop(): void {
    // Clearing the marker is what makes a creation still under way count as given up when its
    // answer arrives.
    opening = undefined
    endCurrent?.()
    endCurrent = undefined
    onStateChange(CLOSED_MEDIA_HANDOFF)
  }

  return {
    open: () => {
      if (!opening) void openHandoff(false)
    },
    close: drop,
  }
}

function handedOffMedia(
  event: UserEvent,
  handoffId: string,
): UserEventBody<'media.updated'> | undefined {
  if (event.type !== 'media.updated') return undefined
  const { data } = event
  const isHandedOff =
    data.handoffId === handoffId &&
    data.playable &&
    data.status !== 'DELETED' &&
    data.contentKind !== 'DOCUMENT'
  return isHandedOff ? data : undefined
}

function closeHandoffQuietly(
  domain: Pick<Domain, 'getMediaContext'>,
  { handoffId }: MediaHandoff,
): void {
  domain
    .getMediaContext()
    .closeHandoff(handoffId)
    .catch((error: unknown) =>
      reportError({ error, level: 'warning', tags: { bridge: 'media-handoff-close' } }),
    )
}
