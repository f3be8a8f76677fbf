/*
 * Plays the project service and its upload storage in memory, on the virtual clock. Opening gives
 * a session with an upload URL, putDraft stores JSON in that session, and promote appends the
 * stored JSON as a new revision. Each request uses up the oldest fault queued for its operation.
 * Tests also change the shared sessions and faults directly, for example clearing the sessions to
 * make the service forget them.
 */
import {
  DraftUploadFailedError,
  ProjectBusyError,
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
} from '../draft-errors.ts'
import type { DraftSession, PutDraft } from '../draft-session.ts'
import type { VirtualClock } from './virtual-clock.ts'

export type Operation = 'open' | 'put' | 'promote'

export type Fault = {
  /** Thrown before anything is done. */
  refusal?: Error
  /** Everything is done, and nobody hears of it. */
  isAnswerLost?: boolean
  /** How long the answer takes. */
  delayMs?: number
}

export type DraftService = ReturnType<typeof createDraftService>

/**
 * The JSON is missing until the first upload, and promote refuses such a session.
 */
type StoredSession = { baseRevision: number; json?: string; expiresAt: number }

export const TARGET_LIFE_MS = 600_000

/** The service's side of a project's drafts, with faults for the next requests. */
export function createDraftService(clock: VirtualClock, projectId: string, firstJson: string) {
  const revisions = [firstJson]
  const sessions = new Map<string, StoredSession>()
  const faults: Record<Operation, Fault[]> = { open: [], put: [], promote: [] }
  const sent: string[] = []

  // Revisions count from 1, so the number of entries is the newest revision: 1 with only the first
  // JSON.
  const headRevision = () => revisions.length

  const answer = async <Result>(operation: Operation, act: () => Result): Promise<Result> => {
    const { refusal, isAnswerLost, delayMs = 0 } = faults[operation].shift() ?? {}
    if (refusal) throw refusal
    // The work is done before the delay, so the service has already changed while the caller still
    // waits, and other requests can see the result first.
    const result = act()
    if (delayMs > 0) await new Promise<void>((resolve) => clock.startTimer(resolve, delayMs))
    // A TypeError is what fetch throws when the network fails.
    if (isAnswerLost) throw new TypeError('Failed to fetch')
    return result
  }

  const sessionOf = (sessionId: string): StoredSession => {
    const session = sessions.get(sessionId)
    if (!session) throw new ProjectDraftNotFoundError(projectId, sessionId)
    return session
  }

  const refuseStale = (baseRevision: number) => {
    if (baseRevision !== headRevision()) throw new ProjectHeadMovedError(projectId)
  }

  const open = (baseRevision: number, sessionId?: string): DraftSession => {
    refuseStale(baseRevision)
    const held = sessionId === undefined ? undefined : sessions.get(sessionId)
    // A known session on the same revision keeps its id and its upload and only gets a later
    // expiry. Anything else becomes a new session without content.
    const isHeld = held?.baseRevision === baseRevision
    const id = isHeld ? sessionId! : crypto.randomUUID()
    const expiresAt = clock.now() + TARGET_LIFE_MS
    sessions.set(id, { baseRevision, json: isHeld ? held.json : undefined, expiresAt })
    return {
      sessionId: id,
      baseRevision,
      upload: {
        url: `${id}?expires=${expiresAt}`,
        method: 'PUT',
        headers: {},
        issuedAt: new Date(clock.now()).toISOString(),
        expiresAt: new Date(expiresAt).toISOString(),
      },
      servedAt: null,
      receivedAt: clock.now(),
    }
  }

  const putDraft: PutDraft = ({ url }, json, { signal } = {}) =>
    answer('put', () => {
      const [sessionId = '', expiry] = url.split('?expires=')
      // The expiry is read from the URL itself, so an old target stays expired even after its
      // session was renewed.
      if (clock.now() > Number(expiry)) throw new DraftUploadFailedError(403)
      sent.push(json)
      const session = sessions.get(sessionId)
      // An upload for a forgotten session still succeeds, but its JSON is kept in no session; the
      // loss shows only when promote looks for the session.
      if (session) session.json = json
    }).then(
      () => signal?.throwIfAborted(),
      (error: unknown) => {
        // An abort takes precedence over the fault's own error, and a lost answer becomes an
        // upload failure with status 0.
        signal?.throwIfAborted()
        throw error instanceof TypeError ? new DraftUploadFailedError(0, error) : error
      },
    )

  return {
    /** From revision 1 on. */
    revisions,
    sessions,
    faults,
    /** Every upload that reached storage. */
    sent,
    headRevision,
    openSession: (baseRevision: number, sessionId?: string) =>
      answer('open', () => open(baseRevision, sessionId)),
    putDraft,
    promote: ({ sessionId, baseRevision }: DraftSession) =>
      answer('promote', () => {
        const session = sessionOf(sessionId)
        refuseStale(baseRevision)
        if (session.json === undefined) throw new Error('Nothing was uploaded')
        revisions.push(session.json)
        // Runs after the push, so a session on 4 moves to 5. It keeps its JSON and can be promoted
        // again without being reopened.
        session.baseRevision = headRevision()
        return headRevision()
      }),
    busy: () => new ProjectBusyError(projectId),
  }
}
