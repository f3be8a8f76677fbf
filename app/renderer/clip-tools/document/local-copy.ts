/*
 * Keeps one project's unsaved document in the local draft storage, under a session id of its own.
 * Writes are throttled, and `written` holds the latest write or removal so that a caller can wait
 * for it. The set of stored base revisions ties the methods together: it tells a write what to
 * replace and a removal what to delete.
 */
import { readEditorDocument } from '@kavrix/editor-document'
import {
  listLocalDrafts,
  removeLocalDrafts,
  replaceLocalDrafts,
} from '@kavrix/editor-document/drafts'

import { CLIP_TOOLS_SESSION_ID } from '../../features/clip-documents/index.ts'
import { domainLogger } from '../../foundation/api/index.ts'
import type { ClipDocumentCopy } from './clip-copies.ts'

const BURST_INTERVAL_MS = 300

/** A project's unsaved copy on this computer, among the editor's drafts but never touching them. */
export function createLocalCopy(projectId: string) {
  const keyOf = (baseRevision: number) => ({
    projectId,
    baseRevision,
    sessionId: CLIP_TOOLS_SESSION_ID,
  })
  const storedBases = new Set<number>()
  let waiting: ClipDocumentCopy | undefined
  let burstTimer: ReturnType<typeof setTimeout> | undefined
  let written: Promise<unknown> = Promise.resolve()

  function write(copy: ClipDocumentCopy): void {
    waiting = undefined
    clearTimeout(burstTimer)
    burstTimer = setTimeout(endInterval, BURST_INTERVAL_MS)
    // A draft is keyed by its base revision, so a copy on a new base would otherwise sit beside
    // the old one. With base 3 stored, a copy on base 4 is written and 3 is replaced.
    const outdated = [...storedBases].filter((base) => base !== copy.baseRevision)
    storedBases.add(copy.baseRevision)
    const draft = { ...keyOf(copy.baseRevision), document: copy.document, savedAt: Date.now() }
    written = replaceLocalDrafts(draft, outdated.map(keyOf))
  }

  function endInterval(): void {
    burstTimer = undefined
    if (waiting) write(waiting)
  }

  return {
    /** At once, but in a burst such as a drag only now and then. */
    keep(copy: ClipDocumentCopy): void {
      // With copies at 0, 100 and 200 ms, the first is written at once, the second is dropped and
      // the third is written at 300. A base without a draft never waits.
      if (burstTimer !== undefined && storedBases.has(copy.baseRevision)) waiting = copy
      else write(copy)
    },

    async writeNow(): Promise<void> {
      if (waiting) write(waiting)
      await written
    },

    remove(): void {
      // Without this, a timer still running would write the removed copy again.
      waiting = undefined
      if (storedBases.size > 0) written = removeLocalDrafts([...storedBases].map(keyOf))
      storedBases.clear()
    },

    /** The newest copy that an earlier page left, of any revision. */
    async read(): Promise<ClipDocumentCopy | null> {
      try {
        const drafts = await listLocalDrafts(projectId)
        const own = drafts.filter(({ sessionId }) => sessionId === CLIP_TOOLS_SESSION_ID)
        if (!own[0]) return null
        const document = readEditorDocument(own[0].document)
        // Every base is noted, not just the returned one, so that a later write or removal clears
        // all leftovers.
        for (const { baseRevision } of own) storedBases.add(baseRevision)
        return { document, baseRevision: own[0].baseRevision }
      } catch (error) {
        domainLogger.error('An unsaved copy of the clip document is not a valid document', error)
        return null
      }
    },
  }
}
