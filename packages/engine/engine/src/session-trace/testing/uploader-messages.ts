import type { SessionTraceMessage, SessionTraceNotice, TraceCredentials } from '../messages.ts'

/** An uploader in a worker whose clock and network are in the hands of a test. */

export type UploaderTask =
  /** Comes first: where the queues lie. */
  | { do: 'open'; folder: string }
  | { do: 'receive'; message: SessionTraceMessage }
  | { do: 'advance'; durationMs: number }
  | { do: 'answer'; answer: TraceAnswer | TraceCredentials | undefined }

export type UploaderOrder = { id: number } & UploaderTask

export type TraceRequest = {
  url: string
  method: string
  headers: Record<string, string>
  body: string | Uint8Array<ArrayBuffer>
  sentAt: number
}

/** Without a status the connection broke. */
export type TraceAnswer = { status?: number; body?: unknown }

export type UploaderReport =
  | { type: 'done'; id: number }
  | { type: 'notice'; notice: SessionTraceNotice }
  | { type: 'auth'; id: number; refresh: boolean }
  | { type: 'request'; id: number; request: TraceRequest }
