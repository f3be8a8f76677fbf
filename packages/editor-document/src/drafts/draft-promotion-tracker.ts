import type { EditorDocument } from '../document/index.ts'

/** Tells by identity whether the current document became a revision. */
export class DraftPromotionTracker {
  current?: EditorDocument
  promoted?: EditorDocument

  get hasUnpromotedChanges(): boolean {
    return this.current !== undefined && this.current !== this.promoted
  }
}
