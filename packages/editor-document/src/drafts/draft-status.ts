/*
 * Boils the progress of uploads and saves down to one status and hands it to listeners. The status
 * is computed from the progress alone, an error from a failed save is sorted into a block that the
 * progress can carry, and the store keeps the latest status.
 */
import { ProjectBusyError, ProjectHeadMovedError, SaveNotAppliedError } from './draft-errors.ts'

/** Why no revision can be made for now. */
export type DraftBlock = 'busy' | 'conflict'

export type DraftStatus = {
  kind: 'saving' | 'unsaved' | 'saved'
  reason?: DraftBlock | 'offline' | 'retrying'
  hasUnsentChanges: boolean
  hasUnpromotedChanges: boolean
  shouldWarnBeforeLeaving: boolean
  /** The newest changes could not be kept on this computer. */
  hasLocalWriteFailed: boolean
  isPromoting: boolean
  baseRevision: number
}

export type DraftProgress = Pick<
  DraftStatus,
  | 'hasUnsentChanges'
  | 'hasUnpromotedChanges'
  | 'hasLocalWriteFailed'
  | 'isPromoting'
  | 'baseRevision'
> & {
  block?: DraftBlock
  isWriting: boolean
  isOnline: boolean
  /** Uploads that failed in a row. */
  failures: number
}

/**
 * A block outranks an upload delay as the reason. Changes that are sent but not promoted warrant a
 * warning only with a block: with 'busy' and no work running, the result is 'unsaved', 'busy' and
 * a warning.
 */
export function toDraftStatus(progress: DraftProgress): DraftStatus {
  const { hasUnsentChanges, hasUnpromotedChanges, isPromoting, baseRevision, block } = progress
  return {
    kind: kindOf(progress),
    reason: block ?? (hasUnsentChanges ? delayOf(progress) : undefined),
    hasUnsentChanges,
    hasUnpromotedChanges,
    shouldWarnBeforeLeaving: hasUnsentChanges || (hasUnpromotedChanges && block !== undefined),
    hasLocalWriteFailed: progress.hasLocalWriteFailed,
    isPromoting,
    baseRevision,
  }
}

function kindOf(progress: DraftProgress): DraftStatus['kind'] {
  // Comes first, so that running work shows as 'saving' even while changes remain.
  if (progress.isWriting || progress.isPromoting) return 'saving'
  return progress.hasUnsentChanges || progress.hasUnpromotedChanges ? 'unsaved' : 'saved'
}

function delayOf({ isOnline, failures }: DraftProgress): DraftStatus['reason'] {
  // Being offline hides earlier failures: three failures without a connection still read
  // 'offline'.
  if (!isOnline) return 'offline'
  return failures > 0 ? 'retrying' : undefined
}

/** What a failed promotion says of the next ones. */
export function draftBlockOf(error: unknown): DraftBlock | undefined {
  // A SaveNotAppliedError is only a wrapper, so its cause decides.
  const reason = error instanceof SaveNotAppliedError ? error.cause : error
  if (reason instanceof ProjectBusyError) return 'busy'
  return reason instanceof ProjectHeadMovedError ? 'conflict' : undefined
}

/** Tells its listeners only of statuses that differ. */
export class DraftStatusStore {
  #status: DraftStatus
  readonly #listeners = new Set<() => void>()

  constructor(status: DraftStatus) {
    this.#status = status
  }

  readonly getSnapshot = (): DraftStatus => this.#status

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  set(next: DraftStatus): void {
    // Only the keys of the new status are compared. A reason that falls away must therefore be
    // present as undefined, as toDraftStatus has it, or the change would go unnoticed.
    const fields = Object.keys(next) as (keyof DraftStatus)[]
    if (fields.every((field) => next[field] === this.#status[field])) return
    // Stored before the listeners run, so that getSnapshot already gives them the new status.
    this.#status = next
    for (const listener of this.#listeners) listener()
  }
}
