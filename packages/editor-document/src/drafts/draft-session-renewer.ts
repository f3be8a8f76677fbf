/*
 * Keeps the current draft session and swaps it for a freshly opened one in time. start arms a
 * timer, the timer calls renew, renew waits for its turn, and the move that follows arms the next
 * timer. A failed renewal arms a fixed delay instead, but a moved head is reported and arms
 * nothing. Renewals run only while started and not switched off; a successful move switches them
 * on again.
 */
import { ProjectHeadMovedError } from './draft-errors.ts'
import type { DraftSession } from './draft-session.ts'
import type { DraftSurroundings } from './draft-surroundings.ts'
import { DraftTimers } from './draft-timers.ts'
import { draftRenewalDelay, draftTimings } from './draft-timings.ts'

export type OpenDraftSession = (baseRevision: number, sessionId: string) => Promise<DraftSession>

export type DraftSessionRenewerOptions = {
  session: DraftSession
  openSession: OpenDraftSession
  /** Runs the work once nothing else changes the session. */
  inTurn: (work: () => Promise<void>) => Promise<void>
  onReplaced: (before: DraftSession) => void
  onHeadMoved: () => void
}

/** Holds the draft session and opens it again before its upload target expires. */
export class DraftSessionRenewer {
  readonly #options: DraftSessionRenewerOptions
  readonly #surroundings: DraftSurroundings
  readonly #timers: DraftTimers
  #session: DraftSession
  #isStarted = false
  #isRenewing = true
  #renewal?: Promise<void>

  constructor(options: DraftSessionRenewerOptions, surroundings: DraftSurroundings) {
    this.#options = options
    this.#surroundings = surroundings
    this.#timers = new DraftTimers(surroundings)
    this.#session = options.session
  }

  get session(): DraftSession {
    return this.#session
  }

  start(): void {
    this.#isStarted = true
    this.#schedule(draftRenewalDelay(this.#session, this.#surroundings.now()))
  }

  stop(): void {
    this.#isStarted = false
    this.#timers.clearAll()
  }

  /** Until the next move. */
  stopRenewals(): void {
    this.#isRenewing = false
    this.#timers.clearAll()
  }

  /** Opens the session at a revision; only for work that has its turn. */
  async move(baseRevision: number): Promise<void> {
    const before = this.#session
    // Nothing changes before the answer is here: when opening fails, the old session stays in
    // place.
    const session = await this.#options.openSession(baseRevision, before.sessionId)
    this.#session = session
    this.#isRenewing = true
    this.#schedule(draftRenewalDelay(session, this.#surroundings.now()))
    // The same id and revision mean that only the upload target is new, so nobody has to forget
    // what was uploaded.
    const isReplaced =
      session.sessionId !== before.sessionId || session.baseRevision !== before.baseRevision
    if (isReplaced) this.#options.onReplaced(before)
  }

  /** The service goes on with the same session from the revision that it made. */
  followPromotion(baseRevision: number): void {
    this.#session = { ...this.#session, baseRevision }
  }

  renew(): Promise<void> {
    // Calls made while a renewal waits or runs share its promise. Clearing it at the end, also
    // after a failure, lets the next call begin a new one.
    this.#renewal ??= this.#options
      .inTurn(() => this.#renewNow())
      .finally(() => {
        this.#renewal = undefined
      })
    return this.#renewal
  }

  async #renewNow(): Promise<void> {
    // Asked again once the turn has come, because stop or stopRenewals may have been called during
    // the wait.
    if (!this.#isStarted || !this.#isRenewing) return
    try {
      await this.move(this.#session.baseRevision)
    } catch (error) {
      if (error instanceof ProjectHeadMovedError) {
        this.#options.onHeadMoved()
        return
      }
      if (this.#surroundings.isOnline()) {
        console.error('[editor drafts] renewing the draft upload failed', error)
      }
      this.#schedule(draftTimings.longestRetryDelayMs)
    }
  }

  #schedule(delayMs: number): void {
    // A move whose answer arrives after stop ends here and leaves no timer behind.
    if (!this.#isStarted || !this.#isRenewing) return
    this.#timers.set('renewal', delayMs, () => void this.renew())
  }
}
