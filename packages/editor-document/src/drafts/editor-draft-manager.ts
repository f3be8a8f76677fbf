/*
 * Moves the document of an attached store along three delayed paths: a save on this computer, an
 * upload to the draft session, and an idle checkpoint that turns the upload into a revision. The
 * tracker keeps the current and the last promoted document; comparing them, and the uploader's
 * last upload, by identity tells what is still unsent or unpromoted. Promotions, rebases and the
 * renewer's own work run in one queue of turns, because they share the renewer's session. The
 * manager's own timers run only between start() and stop().
 */
import type { EditorDocument } from '../document/index.ts'
import type { EditorDocumentStore } from '../store/index.ts'
import {
  ProjectDraftNotFoundError,
  ProjectHeadMovedError,
  SaveNotAppliedError,
} from './draft-errors.ts'
import { DraftPromotionTracker } from './draft-promotion-tracker.ts'
import { DraftSessionRenewer, type OpenDraftSession } from './draft-session-renewer.ts'
import type { DraftSession, PutDraft } from './draft-session.ts'
import {
  type DraftBlock,
  draftBlockOf,
  type DraftStatus,
  DraftStatusStore,
  toDraftStatus,
} from './draft-status.ts'
import { browserSurroundings, type DraftSurroundings } from './draft-surroundings.ts'
import { DraftTimers } from './draft-timers.ts'
import { draftTimings } from './draft-timings.ts'
import { DraftUploader } from './draft-uploader.ts'
import { IdleCheckpoint } from './idle-checkpoint.ts'
import { LocalDraftStore } from './local-draft-store.ts'
import type { LocalDraftKey } from './local-drafts.ts'

export type PromotionKind = 'SAVE' | 'CHECKPOINT'

export type EditorDraftOptions = {
  projectId: string
  session: DraftSession
  openSession: OpenDraftSession
  putDraft: PutDraft
  /** Makes the uploaded document a revision and gives its number. */
  promote: (session: DraftSession, kind: PromotionKind, document: EditorDocument) => Promise<number>
  /** The editor opened with work that no revision holds yet. */
  hasRestoredChanges: boolean
  /**
   * Handed to the local draft store, which removes them together with the first successful write
   * or removal of its own.
   */
  supersededLocalDrafts: readonly LocalDraftKey[]
  /**
   * Also called when a promotion has to reopen its session and finds a newer head, not for
   * renewals alone.
   */
  onRenewalFoundHeadMoved: () => void
}

type StoreOfDocument = Pick<EditorDocumentStore, 'getSnapshot' | 'subscribe'>

/**
 * Keeps every change of an open project on this computer and on the service until it has become a
 * revision.
 */
export class EditorDraftManager {
  readonly #options: EditorDraftOptions
  readonly #surroundings: DraftSurroundings
  readonly #timers: DraftTimers
  readonly #tracker = new DraftPromotionTracker()
  readonly #uploader: DraftUploader
  readonly #renewer: DraftSessionRenewer
  readonly #localDrafts: LocalDraftStore
  readonly #checkpoint: IdleCheckpoint
  readonly #status: DraftStatusStore
  /**
   * Text not yet applied to the store; while it is set, local saves write it in place of the
   * current document.
   */
  #typed?: EditorDocument
  #hasFollowedStore = false
  /**
   * Set by a moved head or a refused promotion, cleared by a successful promotion or a rebase.
   * While it is set, idle checkpoints do not run.
   */
  #block?: DraftBlock
  #isPromoting = false
  #lastTurn: Promise<void> = Promise.resolve()
  /**
   * Doubles as the sign that the manager is running: without it no write is scheduled.
   */
  #stopWatching?: () => void

  constructor(options: EditorDraftOptions, surroundings = browserSurroundings) {
    const { session, openSession, putDraft, supersededLocalDrafts } = options
    this.#options = options
    this.#surroundings = surroundings
    this.#timers = new DraftTimers(surroundings)
    // The renewer and the uploader refer to each other through callbacks that look the other up
    // when called, so neither needs the other at construction.
    this.#renewer = new DraftSessionRenewer(
      {
        session,
        openSession,
        inTurn: (work) => this.#inTurn(work),
        onReplaced: (before) => {
          // The new session has its own local key and holds none of this page's uploads. They are
          // forgotten before the flush, so that an earlier upload does not pass for content of the
          // new session.
          void this.#moveLocalDraft(before)
          this.#uploader.forgetUploads()
          void this.#uploader.flush()
        },
        onHeadMoved: () => this.#meetNewerHead(),
      },
      surroundings,
    )
    this.#uploader = new DraftUploader(
      {
        putDraft,
        currentSession: () => this.#renewer.session,
        // The uploader asks at the moment it writes, so it gets the latest document however many
        // changes came before, or undefined when nothing is left to send.
        newestUnsentDocument: () => (this.#hasUnsentChanges ? this.#tracker.current : undefined),
        renewUpload: () => void this.#renewer.renew(),
        onProgress: () => this.#updateStatus(),
      },
      surroundings,
    )
    this.#localDrafts = new LocalDraftStore(
      () => this.#localDraftKeyOf(this.#renewer.session),
      supersededLocalDrafts,
      surroundings,
    )
    this.#checkpoint = new IdleCheckpoint({
      canRun: () => this.#block === undefined,
      promote: () => this.promote('CHECKPOINT'),
    })
    // Comes last, because the first status already reads the renewer, the uploader and the local
    // draft store.
    this.#status = new DraftStatusStore(this.#currentStatus)
  }

  readonly getSnapshot = (): DraftStatus => this.#status.getSnapshot()

  readonly subscribe = (listener: () => void): (() => void) => this.#status.subscribe(listener)

  start(): void {
    if (this.#stopWatching) return
    this.#uploader.start()
    this.#renewer.start()
    this.#stopWatching = this.#surroundings.watchConnectivity({
      onOnline: () => {
        void this.#uploader.flush()
        this.#updateStatus()
        this.#checkpoint.retryIfDue()
      },
      onOffline: () => this.#updateStatus(),
      // A hidden page may be ended without its timers running again, so the local save does not
      // wait for its delay.
      onHidden: () => void this.#saveLocally(),
      onPageHide: () => {
        void this.#saveLocally()
        void this.#uploader.flushWithKeepalive()
      },
    })
    // Changes attached before start() scheduled nothing, so they are picked up here.
    if (this.#hasUnsentChanges) this.#scheduleWrites()
  }

  stop(): void {
    // Must come before the timers are cleared, or the last changes waiting for their local save
    // would be dropped.
    if (this.#timers.has('local save')) void this.#saveLocally()
    this.#stopWatching?.()
    this.#stopWatching = undefined
    this.#timers.clearAll()
    this.#renewer.stop()
    this.#uploader.stop()
  }

  /** Stops for good and removes the unsaved work from this computer, as the person chose. */
  async discard(): Promise<void> {
    // A pending local save is asked for by stop() first, so the removal below comes after it and
    // no draft is left behind.
    this.stop()
    this.#typed = undefined
    await this.#localDrafts.save(this.#tracker.current, false)
  }

  /** Follows the document of a store, until what it returns is called. */
  attach(store: StoreOfDocument): () => void {
    // The restored flag counts for the first store only. A later store takes over what the tracker
    // knows, so unsaved work stays unsaved when the store is exchanged.
    const isChanged = this.#hasFollowedStore
      ? this.#tracker.hasUnpromotedChanges
      : this.#options.hasRestoredChanges
    this.#hasFollowedStore = true
    const { document } = store.getSnapshot()
    this.#tracker.current = document
    this.#tracker.promoted = isChanged ? undefined : document
    if (this.#hasUnsentChanges) this.#scheduleWrites()
    this.#updateStatus()

    return store.subscribe(() => {
      const { document } = store.getSnapshot()
      // The store may report changes that leave the document as it was; these must not put off the
      // pending writes.
      if (document === this.#tracker.current) return
      this.#typed = undefined
      this.#tracker.current = document
      this.#scheduleWrites()
      this.#updateStatus()
    })
  }

  /**
   * The document with text that is still being typed. It is kept on this computer until the next
   * change or call, and goes nowhere else before it is applied.
   */
  keepTyped(document?: EditorDocument): void {
    if (document === this.#typed) return
    this.#typed = document
    if (this.#stopWatching) this.#scheduleLocalSave()
  }

  hasUnpromotedChanges(): boolean {
    return this.#tracker.hasUnpromotedChanges
  }

  /** Makes a revision of the current document, after every promotion asked for before. */
  promote(kind: PromotionKind): Promise<void> {
    return this.#inTurn(async () => {
      // Checked inside the turn, not when asked: of two saves in quick succession, the second
      // finds the work promoted by the first and makes no second revision.
      if (!this.#tracker.hasUnpromotedChanges) return
      try {
        await this.#promoteUpload(kind)
      } catch (error) {
        if (!(error instanceof ProjectDraftNotFoundError)) throw error
        // The service no longer knows the session, so its upload is gone too. One new session and
        // one new upload are tried; a second failure reaches the caller.
        await this.#reopenSession()
        await this.#promoteUpload(kind)
      }
    })
  }

  markHeadMoved(): void {
    this.#block = 'conflict'
    this.#renewer.stopRenewals()
    this.#updateStatus()
  }

  /** Puts the person's version on top of a newer revision. */
  rebase(revision: number): Promise<void> {
    return this.#inTurn(async () => {
      // If the move fails, the block and the promoted document stay as they were, and the conflict
      // remains visible.
      await this.#renewer.move(revision)
      // That revision holds somebody else's version, so all of this one is still to be saved.
      this.#tracker.promoted = undefined
      this.#block = undefined
      this.#updateStatus()
      await this.#saveLocally()
    })
  }

  /** For a service that forgot the session, and may have a newer revision by now. */
  async #reopenSession(): Promise<void> {
    try {
      await this.#renewer.move(this.#renewer.session.baseRevision)
    } catch (error) {
      // The error is thrown on even then, so that promote() stops here and does not upload on top
      // of a conflict.
      if (error instanceof ProjectHeadMovedError) this.#meetNewerHead()
      throw error
    }
  }

  #meetNewerHead(): void {
    this.markHeadMoved()
    this.#options.onRenewalFoundHeadMoved()
  }

  #localDraftKeyOf({ sessionId, baseRevision }: DraftSession): LocalDraftKey {
    return { projectId: this.#options.projectId, baseRevision, sessionId }
  }

  /**
   * Compares with the last upload, not the last revision. With A uploaded, an edit to B gives true
   * and an undo back to the same A gives false, even while A is still unpromoted. Before any
   * upload, the unpromoted state decides.
   */
  get #hasUnsentChanges(): boolean {
    const { current, hasUnpromotedChanges } = this.#tracker
    if (!current) return false
    if (this.#uploader.isContentUnknown) return true
    const { uploaded } = this.#uploader
    return uploaded ? current !== uploaded : hasUnpromotedChanges
  }

  get #currentStatus(): DraftStatus {
    return toDraftStatus({
      block: this.#block,
      hasLocalWriteFailed: this.#localDrafts.hasWriteFailed,
      isWriting: this.#uploader.isWriting,
      isPromoting: this.#isPromoting,
      isOnline: this.#surroundings.isOnline(),
      failures: this.#uploader.failures,
      hasUnsentChanges: this.#hasUnsentChanges,
      hasUnpromotedChanges: this.#tracker.hasUnpromotedChanges,
      baseRevision: this.#renewer.session.baseRevision,
    })
  }

  #updateStatus(): void {
    this.#status.set(this.#currentStatus)
  }

  /** Promotions, renewals and moves all change the session: each waits for the one before. */
  #inTurn(work: () => Promise<void>): Promise<void> {
    // The caller's promise still rejects, while the queue goes on from a copy that swallows the
    // error; otherwise one failed promotion would stop every later turn.
    const turn = this.#lastTurn.then(work)
    this.#lastTurn = turn.catch(() => undefined)
    return turn
  }

  /** Every change puts these off, so that they come after the last one. */
  #scheduleWrites(): void {
    if (!this.#stopWatching) return
    this.#scheduleLocalSave()
    this.#timers.set('upload', this.#uploader.debounceMs, () => void this.#uploader.flush())
    this.#timers.set('checkpoint', draftTimings.idleCheckpointDelayMs, () => {
      void this.#checkpoint.fire()
    })
  }

  #scheduleLocalSave(): void {
    this.#timers.set('local save', draftTimings.localWriteDelayMs, () => void this.#saveLocally())
  }

  get #localContent(): [document: EditorDocument | undefined, isUnsaved: boolean] {
    const { current, hasUnpromotedChanges } = this.#tracker
    // Typed text counts as unsaved even when the current document is promoted, since no revision
    // holds it.
    return this.#typed ? [this.#typed, true] : [current, hasUnpromotedChanges]
  }

  async #saveLocally(): Promise<void> {
    this.#timers.clear('local save')
    await this.#localDrafts.save(...this.#localContent)
    this.#updateStatus()
  }

  async #moveLocalDraft(before: DraftSession): Promise<void> {
    await this.#localDrafts.moveFrom(this.#localDraftKeyOf(before), ...this.#localContent)
    this.#updateStatus()
  }

  async #promoteUpload(kind: PromotionKind): Promise<void> {
    this.#timers.clear('upload')
    await this.#uploader.flush()
    const { uploaded, lastWriteError } = this.#uploader
    // Only an upload of the current document may become a revision; a failed write, or an edit
    // that is still unsent, ends the promotion here.
    if (!uploaded || this.#hasUnsentChanges) throw new SaveNotAppliedError(lastWriteError)

    this.#uploader.pause()
    this.#isPromoting = true
    this.#updateStatus()
    try {
      // Kept from before the promotion, because its key names the local draft to be moved. From
      // revision 4 to 5, the draft under 4 is removed, and one under the new key is written only
      // if edits or typed text came in meanwhile.
      const { session } = this.#renewer
      const revision = await this.#options.promote(session, kind, uploaded)
      // The uploaded document is noted, not the current one, so edits made while the service was
      // answering still count as unpromoted.
      this.#tracker.promoted = uploaded
      this.#block = undefined
      this.#renewer.followPromotion(revision)
      void this.#moveLocalDraft(session)
    } catch (error) {
      // Suppose A was promoted and the answer for B was lost. If the person then returns to A, it
      // must not count as saved, since B may be the newest revision.
      const block = draftBlockOf(error)
      // Without a refusal the revision may exist all the same: no document surely is the newest.
      if (!block) this.#tracker.promoted = undefined
      this.#block = block ?? this.#block
      throw error
    } finally {
      this.#isPromoting = false
      this.#uploader.resume()
      this.#updateStatus()
    }
  }
}
