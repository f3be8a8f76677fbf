import type { EditorDocument } from '../document/index.ts'
import type { DraftSurroundings } from './draft-surroundings.ts'
import {
  type LocalDraftKey,
  localDraftKey,
  removeLocalDrafts,
  replaceLocalDrafts,
} from './local-drafts.ts'

type Written = { document: EditorDocument; key: string }

/** Keeps one editor's unsaved work on this computer, under the key of its session. */
export class LocalDraftStore {
  readonly #currentKey: () => LocalDraftKey
  readonly #now: DraftSurroundings['now']
  /** Drafts that this session's own replaces; they go once that is written. */
  #superseded: LocalDraftKey[]
  #written?: Written
  #hasWriteFailed = false

  constructor(
    currentKey: () => LocalDraftKey,
    superseded: readonly LocalDraftKey[],
    { now }: Pick<DraftSurroundings, 'now'>,
  ) {
    this.#currentKey = currentKey
    this.#superseded = [...superseded]
    this.#now = now
  }

  get hasWriteFailed(): boolean {
    return this.#hasWriteFailed
  }

  async save(document: EditorDocument | undefined, hasUnpromotedChanges: boolean): Promise<void> {
    if (!document) return
    const { projectId, baseRevision, sessionId } = this.#currentKey()
    const current = { projectId, baseRevision, sessionId }
    const key = localDraftKey(current)
    const outdated = this.#superseded.filter((other) => localDraftKey(other) !== key)
    const isWritten = this.#written?.document === document && this.#written.key === key
    if (hasUnpromotedChanges && isWritten && outdated.length === 0) return

    this.#superseded = []
    // Noted before it is done: the database works in the order in which it is asked.
    const written = hasUnpromotedChanges ? { document, key } : undefined
    this.#written = written
    const isDone = hasUnpromotedChanges
      ? await replaceLocalDrafts({ ...current, document, savedAt: this.#now() }, outdated)
      : await removeLocalDrafts([current, ...outdated])
    this.#hasWriteFailed = hasUnpromotedChanges && !isDone
    if (isDone) return
    this.#superseded.push(...outdated)
    if (this.#written === written) this.#written = undefined
  }

  /** Saves under the current key what lay under an old one. */
  async moveFrom(
    old: LocalDraftKey,
    document: EditorDocument | undefined,
    hasUnpromotedChanges: boolean,
  ): Promise<void> {
    this.#superseded.push(old)
    await this.save(document, hasUnpromotedChanges)
  }
}
