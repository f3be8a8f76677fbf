/*
 * Runs a promotion when its owner's timer fires and remembers a failed one, so that retryIfDue()
 * can repeat it, as the manager does on coming back online.
 */
import { SaveNotAppliedError } from './draft-errors.ts'

export type IdleCheckpointOptions = {
  canRun: () => boolean
  promote: () => Promise<void>
}

/** Makes a revision once nothing has changed for a while. */
export class IdleCheckpoint {
  readonly #options: IdleCheckpointOptions
  #isDue = false

  constructor(options: IdleCheckpointOptions) {
    this.#options = options
  }

  async fire(): Promise<void> {
    const { canRun, promote } = this.#options
    this.#isDue = false
    if (!canRun()) return
    try {
      await promote()
    } catch (error) {
      // Asked again after the failure: one that set a block, such as a conflict, is not left due.
      this.#isDue = canRun()
      if (!(error instanceof SaveNotAppliedError)) {
        console.error('[editor drafts] the idle checkpoint failed', error)
      }
    }
  }

  retryIfDue(): void {
    if (this.#isDue) void this.fire()
  }
}
