/*
 * Joins a recorder, which writes page messages into queues on disk, to a loop that uploads those
 * queues. The two share the shelf of sessions and an alarm: the recorder is handed its wake
 * function, and the loop sleeps on it when no session is due. A round tidies the sessions, picks
 * the first one that is due, takes one upload step for it and starts over. Errors from either side
 * are passed to the page as notes, so one failure stops neither the message chain nor the loop.
 */
import type { SessionTraceMessage, SessionTraceNotice, TraceCredentials } from '../messages.ts'
import { createAlarm, sleepFor } from './alarm.ts'
import type { Sleep } from './alarm.ts'
import { createBackOff } from './back-off.ts'
import { createSessionFiles } from './session-files.ts'
import type { OpenRoot } from './session-files.ts'
import { createSessionRecorder } from './session-recorder.ts'
import { createSessionShelf } from './session-shelf.ts'
import { createSessionUploads } from './session-uploads.ts'
import { HEADER_BYTES } from './trace-queue.ts'
import { emptyQueue, unsentBytesOf } from './trace-session.ts'
import type { TraceSession } from './trace-session.ts'
import { comingPiecesOf, createUploadSigning, EXPIRY_MARGIN_MS } from './upload-signing.ts'

export type SessionTraceUploaderOptions = {
  openRoot: OpenRoot
  auth: (refresh: boolean) => Promise<TraceCredentials | undefined>
  notify: (notice: SessionTraceNotice) => void
  now?: () => number
  sleep?: Sleep
  random?: () => number
  send?: typeof fetch
}

export type SessionTraceUploader = {
  /** Messages are handled one after the other. */
  receive: (message: SessionTraceMessage) => Promise<void>
}

/** Queues traces on disk and uploads them for as long as it lives. */
export const createSessionTraceUploader = ({
  openRoot,
  auth,
  notify,
  now = Date.now,
  sleep = sleepFor,
  random = Math.random,
  send = (...request) => fetch(...request),
}: SessionTraceUploaderOptions): SessionTraceUploader => {
  const files = createSessionFiles(openRoot)
  const shelf = createSessionShelf(files)
  const alarm = createAlarm(sleep)
  const record = createSessionRecorder({ shelf, files, notify, wake: alarm.wake })
  const backOff = createBackOff(now, random)
  const signing = createUploadSigning({ shelf, auth, notify, now, send, backOff })
  const uploadNext = createSessionUploads({ signing, backOff, send })
  // Tail of the message chain. The catch sits behind record, so the promise kept here resolves
  // even after a failed message and the next one still runs.
  let lastMessage: Promise<void> = Promise.resolve()

  const note = (error: unknown): void => notify({ type: 'note', message: String(error) })

  // Leaves a session alone while bytes are unsent. After that an ended session leaves the shelf,
  // and a live one has its file cut back to the header. The length check avoids rewriting and
  // flushing a queue that is already empty.
  const tidy = async (session: TraceSession): Promise<void> => {
    if (unsentBytesOf(session) > 0) return
    if (!session.isLive) await shelf.remove(session)
    else if (session.queue.length > HEADER_BYTES) emptyQueue(session)
  }

  // Only news from the page can move such a session on: its context has not come yet, or the page
  // is uploading the next piece itself and has not said how that ended.
  const isWaitingForPage = ({ isLive, record, claims, queue }: TraceSession): boolean =>
    (isLive && record.context === undefined) || claims.get(queue.sentPieces) === 'awaited'

  /** When the session has something to do: at once, at a time, or whenever it is woken. */
  const dueAt = (session: TraceSession): number => {
    if (isWaitingForPage(session)) return Infinity
    const { queue, sealedEnd, unsentAhead, retryAt } = session
    // An ended session has no coming pieces, so hasUrls is true for it and the minimum of nothing
    // is Infinity: once idle, it is not due again.
    const coming = comingPiecesOf(session).map((n) => signing.validUrl(session, n)?.expiresAt)
    const hasUrls = coming.every((expiresAt) => expiresAt !== undefined)
    const isIdle = queue.sent >= sealedEnd && unsentAhead.length === 0 && hasUrls
    // An idle live session is due when its first address gets too old. One that expires at 600,000
    // is due at 540,000, the moment validUrl stops accepting it; hasUrls then turns false and
    // retryAt decides.
    return isIdle ? Math.min(...coming.map((at) => at! - EXPIRY_MARGIN_MS)) : retryAt
  }

  const uploadForEver = async (): Promise<never> => {
    for (;;) {
      // Armed before the sessions are looked at, because messages can be recorded while tidy is
      // awaited, and a wake in that time has to count for the sleep below.
      const sleepUnlessWoken = alarm.arm()
      for (const session of shelf.all()) await tidy(session).catch(note)
      const sessions = shelf.all()
      const due = sessions.find((session) => dueAt(session) <= now())
      if (due) {
        // Without the back-off, a session whose upload keeps throwing would stay due and be picked
        // again at once, ahead of those behind it.
        await uploadNext(due).catch((error: unknown) => {
          note(error)
          backOff(due)
        })
      } else await sleepUnlessWoken(Math.min(...sessions.map(dueAt)) - now())
    }
  }

  void uploadForEver()
  return {
    receive: (message) => {
      lastMessage = lastMessage.then(() => record(message)).catch(note)
      return lastMessage
    },
  }
}
