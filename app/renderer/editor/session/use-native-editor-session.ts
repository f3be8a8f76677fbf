/*
 * Ties an editor session to the life of a React component. An effect opens the session with an
 * abort signal, and its cleanup aborts that signal and clears the state, so a changed input closes
 * the old session before the next one opens on the canvas. Callbacks and the reported user are
 * read at the moment of use and do not reopen anything.
 */
import type { EditorDocumentStore, MediaReference } from '@kavrix/editor-document'
import type { MediaOpenError } from '@kavrix/engine'
import { type RefObject, useEffect, useEffectEvent, useState } from 'react'

import { useDomain } from '../../foundation/api/index.ts'
import type { MediaResolver } from '../media-resolution/index.ts'
import type { NativeEditorSession } from './editor-session.ts'
import { openEditorSession, type ReportUser } from './open-session.ts'
import type { PreviewSurface } from './traced-preview.ts'

type SessionInputs = {
  canvasRef: RefObject<HTMLCanvasElement | null>
  store: EditorDocumentStore
  /** Another list opens the session anew. */
  media: readonly MediaReference[]
  resolveMediaReferences: MediaResolver
  projectId?: string
  surface: PreviewSurface
  reportUser?: ReportUser | null
  events?: {
    onOpening?: () => void
    onOpened?: (session: NativeEditorSession) => void
    onFailed?: (error: unknown) => void
  }
}

/**
 * One shared list, so resetting the state when nothing had failed sets the same value and needs no
 * new render.
 */
const NO_FAILURES: readonly MediaOpenError[] = []

/** Opens a session on the canvas, and a new one whenever what it was opened with changes. */
export function useNativeEditorSession(inputs: SessionInputs) {
  const { canvasRef, store, media, resolveMediaReferences: resolver, projectId, surface } = inputs
  const { domain } = useDomain()
  const [editor, setEditor] = useState<NativeEditorSession>()
  const [mediaFailures, setMediaFailures] = useState(NO_FAILURES)
  // Gives the effect the inputs of the latest render without making them dependencies; a new
  // events object on each render would otherwise reopen the session.
  const latest = useEffectEvent(() => inputs)

  useEffect(() => {
    const canvas = canvasRef.current
    // Refs are attached before effects run, so the component must render its canvas from the first
    // mount.
    if (!canvas) throw new Error('Native preview canvas did not mount')
    const closing = new AbortController()
    const { signal } = closing
    latest().events?.onOpening?.()
    const trace = { domain, surface, projectId }
    const user = () => latest().reportUser ?? undefined
    openEditorSession({
      canvas,
      store,
      resolver,
      trace,
      user,
      onMediaFailures: setMediaFailures,
      signal,
    })
      .then((session) => {
        // A session that finishes opening after the cleanup must not enter the state; its abort
        // listener has disposed it already.
        if (signal.aborted) return
        setEditor(session)
        latest().events?.onOpened?.(session)
      })
      .catch((error: unknown) => {
        // Aborting makes the opening reject as well, and that is a normal close rather than a
        // failure to report.
        if (signal.aborted) return
        latest().events?.onFailed?.(error)
        console.error(error)
      })
    return () => {
      closing.abort()
      setEditor(undefined)
      setMediaFailures(NO_FAILURES)
    }
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- new media reopen the session
  }, [canvasRef, domain, media, projectId, resolver, store, surface])

  // The session of an earlier store must not serve the render that brings the next one.
  return { editor: editor?.store === store ? editor : undefined, mediaFailures }
}
