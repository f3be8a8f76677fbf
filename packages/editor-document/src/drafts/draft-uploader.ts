/*
 * Uploads the newest unsent document to the current session and remembers which document that
 * session holds. flush starts a write loop or joins the running one, and the loop asks for the
 * newest document after each request until none is left. An error ends the loop and, while online,
 * arms a retry that calls flush again. The keepalive request goes out beside the loop, so requests
 * are numbered to decide whose result counts. The loop sends only while the uploader is started
 * and not paused.
 */
import type { EditorDocument } from '../document/index.ts'
import { DraftUploadFailedError } from './draft-errors.ts'
import type { DraftSession, PutDraft } from './draft-session.ts'
import type { DraftSurroundings } from './draft-surroundings.ts'
import { DraftTimers } from './draft-timers.ts'
import { draftRetryDelay, draftTimings, fitsKeepaliveBody } from './draft-timings.ts'

/** What storage answers once an upload target has expired. */
export const draftForbiddenStatus = 403

export type DraftUploaderOptions = {
  putDraft: PutDraft
  currentSession: () => DraftSession
  newestUnsentDocument: () => EditorDocument | undefined
  renewUpload: () => void
  onProgress: () => void
}

/** Sends the newest document to the draft session, one request at a time, until it is there. */
export class DraftUploader {
  readonly #options: DraftUploaderOptions
  readonly #surroundings: DraftSurroundings
  readonly #timers: DraftTimers
  #uploaded?: EditorDocument
  #uploadedJson?: string
  #isContentUnknown = false
  #failures = 0
  #lastWriteError: unknown
  #nextSequence = 0
  #recordedSequence = 0
  #writing?: Promise<void>
  #inFlight?: AbortController
  #farewell?: Promise<void>
  #uploadDurationMs = 0
  #isStarted = false
  #isPaused = false

  constructor(options: DraftUploaderOptions, surroundings: DraftSurroundings) {
    this.#options = options
    this.#surroundings = surroundings
    this.#timers = new DraftTimers(surroundings)
  }

  /** The document that the session surely holds. */
  get uploaded(): EditorDocument | undefined {
    return this.#uploaded
  }

  /** A request that failed may have been stored all the same. */
  get isContentUnknown(): boolean {
    return this.#isContentUnknown
  }

  get failures(): number {
    return this.#failures
  }

  get lastWriteError(): unknown {
    return this.#lastWriteError
  }

  get isWriting(): boolean {
    return this.#writing !== undefined
  }

  /** Grows with the connection's slowness, so that uploads never queue up. */
  get debounceMs(): number {
    // An upload that took 4,000 ms raises the wait from 1,500 to 4,000 ms, and a later quick one
    // lowers it again.
    return Math.max(draftTimings.bucketWriteDelayMs, this.#uploadDurationMs)
  }

  start(): void {
    this.#isStarted = true
  }

  stop(): void {
    this.#isStarted = false
    this.#timers.clearAll()
    // Also ends the write loop without a retry, since #writeAll ignores errors once its signal is
    // aborted.
    this.#inFlight?.abort()
  }

  pause(): void {
    // A request under way goes on; the loop just takes no further document.
    this.#isPaused = true
  }

  resume(): void {
    this.#isPaused = false
    void this.flush()
  }

  /** After the session was replaced: the new one holds nothing yet. */
  forgetUploads(): void {
    this.#uploaded = undefined
    this.#uploadedJson = undefined
    this.#isContentUnknown = false
    // All numbers given out so far count as recorded, so a late answer from the old session is not
    // taken for content of the new one.
    this.#recordedSequence = this.#nextSequence
  }

  flush(): Promise<void> {
    if (this.#canSend && this.#surroundings.isOnline()) {
      this.#timers.clear('retry')
      this.#writing ??= this.#writeAll().finally(() => {
        this.#writing = undefined
        this.#inFlight = undefined
        // Called after the fields are cleared, so that isWriting is already false for whoever
        // asks.
        this.#options.onProgress()
      })
    }
    this.#options.onProgress()
    return this.#writing ?? Promise.resolve()
  }

  /** One last request that outlives the page. */
  flushWithKeepalive(): Promise<void> {
    this.#farewell = this.#sendFarewell()
    return this.#farewell
  }

  get #canSend(): boolean {
    return this.#isStarted && !this.#isPaused
  }

  async #writeAll(): Promise<void> {
    this.#inFlight = new AbortController()
    const { signal } = this.#inFlight
    try {
      // A page that came back after all must not be overtaken by its own farewell.
      await this.#farewell
      while (this.#canSend && !signal.aborted) {
        const document = this.#options.newestUnsentDocument()
        if (!document) break
        const startedAt = this.#surroundings.now()
        const isSent = await this.#send(document, JSON.stringify(document), { signal })
        // A skipped upload takes almost no time and would make the connection look faster than it
        // is.
        if (isSent) this.#uploadDurationMs = this.#surroundings.now() - startedAt
      }
      this.#failures = 0
      this.#lastWriteError = undefined
    } catch (error) {
      // An abort by stop or by the farewell is no failure: it is not counted and arms no retry.
      if (this.#isStarted && !signal.aborted) this.#failWrite(error)
    }
  }

  async #sendFarewell(): Promise<void> {
    const document = this.#options.newestUnsentDocument()
    const json = document && JSON.stringify(document)
    if (!json || json === this.#uploadedJson || !fitsKeepaliveBody(json)) return
    // Aborted only after the checks above: when the farewell cannot go out, the running upload
    // keeps its chance.
    this.#inFlight?.abort()
    try {
      // Nothing is awaited between flushWithKeepalive and putDraft, so the request starts while
      // the page's handler still runs.
      await this.#send(document, json, { keepalive: true })
    } catch (error) {
      console.error('[editor drafts] the keepalive draft upload failed', error)
    }
  }

  /** False when the session holds the very same text already. */
  async #send(
    document: EditorDocument,
    json: string,
    { signal, keepalive }: { signal?: AbortSignal; keepalive?: boolean },
  ): Promise<boolean> {
    this.#nextSequence += 1
    const sequence = this.#nextSequence
    const isNew = json !== this.#uploadedJson
    if (isNew) {
      try {
        // Read when sending, because a renewal may have brought a new target since the last try.
        const { upload } = this.#options.currentSession()
        await this.#options.putDraft(upload, json, { signal, keepalive })
      } catch (error) {
        // Neither the old nor the new text is certain now. With the text forgotten, even a
        // document that was uploaded before is sent again.
        this.#uploaded = undefined
        this.#uploadedJson = undefined
        this.#isContentUnknown = true
        throw error
      }
    }
    // Answers may arrive out of order: once 4 is recorded, 3 is ignored. The same text is recorded
    // too, so that uploaded is this very document object.
    if (sequence > this.#recordedSequence) this.#record(sequence, document, json)
    return isNew
  }

  #record(sequence: number, document: EditorDocument, json: string): void {
    this.#recordedSequence = sequence
    this.#uploaded = document
    this.#uploadedJson = json
    this.#isContentUnknown = false
    this.#options.onProgress()
  }

  #failWrite(error: unknown): void {
    this.#lastWriteError = error
    // Coming back online flushes again.
    if (!this.#surroundings.isOnline()) return
    const isExpired =
      error instanceof DraftUploadFailedError && error.status === draftForbiddenStatus
    if (isExpired) this.#options.renewUpload()
    else if (this.#failures === 0) {
      console.error('[editor drafts] uploading the draft failed', error)
    }
    this.#failures += 1
    // Counted first, so the first failure waits 1,000 ms, the second 2,000 and the third 4,000.
    this.#timers.set('retry', draftRetryDelay(this.#failures), () => void this.flush())
  }
}
