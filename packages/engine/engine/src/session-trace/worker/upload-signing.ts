import type {
  SessionTraceNotice,
  SignedPiece,
  SignedUpload,
  TraceCredentials,
} from '../messages.ts'
import type { BackOff } from './back-off.ts'
import type { SessionShelf } from './session-shelf.ts'
import type { TraceSession } from './trace-session.ts'

export type SigningOptions = {
  shelf: SessionShelf
  auth: (refresh: boolean) => Promise<TraceCredentials | undefined>
  notify: (notice: SessionTraceNotice) => void
  now: () => number
  send: typeof fetch
  backOff: BackOff
}

type SignedSnapshot = Omit<SignedUpload, 'n'> & { projectHash: string }
export type UploadUrls = { expiresAt: string; pieces: SignedUpload[]; snapshots: SignedSnapshot[] }

export type UploadSigning = ReturnType<typeof createUploadSigning>

/** An address is not used when it would expire on the way. */
export const EXPIRY_MARGIN_MS = 60_000
/** With these the endpoint says that it will never take the session. */
const REFUSING_STATUSES = [400, 403, 404, 413]

/** The pieces that a live session will come to next; its page may have to upload them itself. */
export const comingPiecesOf = ({ isLive, sealedPieces }: TraceSession): number[] =>
  isLive ? [sealedPieces, sealedPieces + 1] : []

/** Has the service sign the addresses to which a session's data is sent. */
export const createUploadSigning = (options: SigningOptions) => {
  const { shelf, auth, notify, now, send, backOff } = options
  let needsRefresh = false

  const validUrl = ({ signed }: TraceSession, piece: number): SignedPiece | undefined => {
    const found = signed.get(piece)
    return found && found.expiresAt - now() > EXPIRY_MARGIN_MS ? found : undefined
  }

  const drop = async (session: TraceSession, status: number): Promise<void> => {
    const message = `session ${session.sessionId}: upload-urls answered ${status}; its queue is dropped`
    notify({ type: 'note', message })
    await shelf.remove(session)
  }

  /** Those of the person who is signed in, if the session is theirs. */
  const credentialsFor = async (session: TraceSession): Promise<TraceCredentials | undefined> => {
    const refresh = needsRefresh
    needsRefresh = false
    const credentials = await auth(refresh)
    if (!credentials) backOff(session)
    else if (credentials.userId === session.userId) return credentials
    else shelf.setAside(session)
    return undefined
  }

  const requestUrls = async (
    session: TraceSession,
    credentials: TraceCredentials,
    wanted: { pieces: number[]; snapshots: readonly string[] },
  ): Promise<UploadUrls | undefined> => {
    const { context, ...record } = session.record
    const body = { ...record, ...(!session.isRecorded && { context }), ...wanted }
    const url = `${credentials.base}/${encodeURIComponent(session.sessionId)}/upload-urls`
    const headers = {
      Authorization: credentials.authorization,
      'Content-Type': 'application/json',
    }
    try {
      const answer = await send(url, { method: 'POST', headers, body: JSON.stringify(body) })
      if (answer.ok) return (await answer.json()) as UploadUrls
      if (REFUSING_STATUSES.includes(answer.status)) {
        await drop(session, answer.status)
        return undefined
      }
      needsRefresh = answer.status === 401
    } catch {
      // Without an answer the session waits like after any other failure.
    }
    backOff(session)
    return undefined
  }

  const keepUrls = (session: TraceSession, urls: UploadUrls): void => {
    session.isRecorded = true
    const expiresAt = Date.parse(urls.expiresAt)
    for (const { n, url, headers } of urls.pieces) {
      session.signed.set(n, { n, upload: { n, url, headers }, expiresAt })
    }
    const coming = comingPiecesOf(session).flatMap((n) => validUrl(session, n) ?? [])
    if (session.isLive) notify({ type: 'next', sessionId: session.sessionId, pieces: coming })
  }

  /** Undefined when the session has to wait or is gone. */
  const sign = async (
    session: TraceSession,
    piece: number | undefined,
    snapshots: readonly string[],
  ): Promise<UploadUrls | undefined> => {
    const credentials = await credentialsFor(session)
    if (!credentials) return undefined
    const pieces = [...(piece === undefined ? [] : [piece]), ...comingPiecesOf(session)].filter(
      (n) => !validUrl(session, n),
    )
    const urls = await requestUrls(session, credentials, { pieces, snapshots })
    if (!urls) return undefined
    keepUrls(session, urls)
    // An answer without what was asked for would be asked for again at once, and for ever.
    const isComplete = pieces.every((n) => validUrl(session, n))
    if (isComplete) return urls
    backOff(session)
    return undefined
  }

  return { validUrl, sign }
}
