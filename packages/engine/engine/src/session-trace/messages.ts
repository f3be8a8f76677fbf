import type { TraceChunk } from '../trace/index.ts'

/** What the page and the session-trace worker say to each other. */

/** What is kept about a session beside its trace. */
export type SessionRecord = {
  surface: string
  projectId?: string
  release: string
  /** The device's profile; until the page sent it, nothing is uploaded. */
  context?: unknown
}

export type TraceCredentials = {
  /** Address of the engine sessions endpoint. */
  base: string
  /** Value of the header of that name. */
  authorization: string
  userId: string
}

type OfSession<Type extends string, Fields = unknown> = {
  type: Type
  sessionId: string
} & Fields

export type SessionTraceMessage =
  | OfSession<'start', { userId: string; record: SessionRecord; budget: number }>
  /** The chunk's buffer is transferred. A marker is kept even when the budget is used up. */
  | OfSession<'chunk', { seq: number; chunk: TraceChunk; marker: boolean }>
  | OfSession<'seal'>
  /** Above 0, the page itself uploads the chunks before that number as the next piece. */
  | OfSession<'flush' | 'end', { firstUnclaimedSeq: number }>
  /** How the page's own upload of a piece ended. */
  | OfSession<'claimed', { n: number; stored: boolean }>
  | OfSession<'context', { context: unknown }>
  | OfSession<'project', { json: string; switched: boolean }>
  /** Takes over what earlier pages left, with the piece ends that they noted by session id. */
  | { type: 'resume'; ends: Record<string, number[]> }
  /** Answers the worker's oldest open question for credentials. */
  | { type: 'auth'; auth?: TraceCredentials }

export type TraceMessageOf<Type extends SessionTraceMessage['type']> = Extract<
  SessionTraceMessage,
  { type: Type }
>

export type SignedUpload = { n: number; url: string; headers: Record<string, string> }

/** `expiresAt` in epoch milliseconds. */
export type SignedPiece = { n: number; upload: SignedUpload; expiresAt: number }

export type SessionTraceNotice =
  | { type: 'auth'; refresh: boolean }
  | { type: 'note'; message: string }
  | OfSession<'unavailable', { reason: string }>
  | OfSession<'full', { budget: number }>
  | OfSession<'next', { pieces: SignedPiece[] }>
  | OfSession<
      'ready',
      { n: number; firstSeq: number; lastSeq: number; gzip: Uint8Array<ArrayBuffer> }
    >
  /** `patch` is the JSON text of the list of changes between the two versions. */
  | OfSession<'patch', { from: string; to: string; patch: string }>
  | OfSession<'version', { hash: string }>
