/** Where a draft's document goes, until the address expires. */
export type DraftUploadTarget = {
  url: string
  method: string
  headers: Record<string, string>
  issuedAt?: string
  expiresAt: string
}

/** The service's place for one editor's unsaved work on a revision. */
export type DraftSession = {
  sessionId: string
  baseRevision: number
  upload: DraftUploadTarget
  /** The Date header of the answer that opened it. */
  servedAt: string | null
  /** When that answer arrived, by this computer's clock. */
  receivedAt: number
}

export type PutDraft = (
  target: DraftUploadTarget,
  body: string,
  options?: { keepalive?: boolean; signal?: AbortSignal },
) => Promise<void>
