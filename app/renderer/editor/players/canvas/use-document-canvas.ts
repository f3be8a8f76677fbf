import {
  type EditorDocument,
  type EditorDocumentStore,
  type MediaReference,
  ticksToSeconds,
} from '@kavrix/editor-document'
import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { type RefObject, useCallback, useEffect, useMemo, useRef } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'
import { usePlatformMediaStorage } from '../../../foundation/desktop-app/index.ts'
import { useDisposable } from '../../../shell/use-disposable.ts'
import {
  emptySelection,
  type HostedEditor,
  useActionFailure,
  useEditorHost,
} from '../../host/index.ts'
import { createMediaIntake } from '../../intake/index.ts'
import { createMediaResolver, type ResolveMediaPaths } from '../../media-resolution/index.ts'
import {
  type NativeEditorSession,
  type ReportUser,
  useNativeEditorSession,
} from '../../session/index.ts'
import { type PlayerControls, reportPlayerFailure, usePlayerControls } from '../player/index.ts'
import { createDocumentCanvasControls, importIntoCanvas, type OpenPanel } from './canvas-host.ts'
import { useShownDocument } from './use-shown-document.ts'

type CanvasInputs = {
  document: EditorDocument
  /** The user's edits changed the project. */
  onChange: (document: EditorDocument) => void
  /** The same function for the life of the canvas; given nothing once what was typed is applied. */
  onTyped?: (document?: EditorDocument) => void
  /** Another function opens the session anew. */
  resolveMediaPaths: ResolveMediaPaths
  /** For the life of the canvas: its owner is keyed by it. */
  projectId: string
  user?: ReportUser | null
  onOpenPanel?: OpenPanel
}

export type DocumentCanvas = HostedEditor & {
  store: EditorDocumentStore
  canvasRef: RefObject<HTMLCanvasElement | null>
}

export type DocumentCanvasState = {
  canvas: DocumentCanvas
  controls: PlayerControls
  /** The ids of the media that leave their clips blank. */
  missingMedia: readonly string[]
  snapshot: CompositionSnapshot | undefined
  retry: () => void
}

const WITHOUT_EDITOR_PAGE = {
  blockingCodes: [],
  initialSelection: emptySelection,
  openPanel: () => {},
  canOpenPanel: () => false,
}

/** An editable canvas over its owner's document. `DocumentCanvasView` must mount with it. */
export function useDocumentCanvas(inputs: CanvasInputs): DocumentCanvasState {
  const { document, onChange, onTyped, resolveMediaPaths, projectId, user, onOpenPanel } = inputs
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const openSession = useRef<NativeEditorSession>(undefined)
  const reachedSeconds = useRef(0)
  const importMedia = useCallback(
    (reference: MediaReference) => importIntoCanvas(openSession.current, reference),
    [],
  )
  const { domain } = useDomain()
  // The service renders these documents, so it must hold their media.
  const uploads = useDisposable(() =>
    createMediaIntake({ storage: { kind: 'cloud' }, domain, projectId, importMedia }),
  )
  const { store, media, reopen } = useShownDocument(document, onChange, importMedia)
  const { run, actionError, setActionError } = useActionFailure()
  const storage = usePlatformMediaStorage()
  const resolver = useMemo(
    () => createMediaResolver(resolveMediaPaths, storage),
    [resolveMediaPaths, storage],
  )

  const { editor, mediaFailures } = useNativeEditorSession({
    canvasRef,
    store,
    media,
    resolveMediaReferences: resolver,
    projectId,
    surface: 'document-canvas',
    reportUser: user,
    events: {
      onOpening: () => setActionError(undefined),
      onOpened(session) {
        const seconds = Math.min(reachedSeconds.current, ticksToSeconds(store.duration() - 1))
        if (seconds > 0) reportPlayerFailure(session.seek(seconds))
      },
      onFailed: (error) => setActionError(String(error)),
    },
  })

  const parts = { store, editor, mediaFailures, uploads, run, onTyped }
  const hosted = useEditorHost({ ...WITHOUT_EDITOR_PAGE, ...parts, storageProjectId: projectId })
  const { select } = hosted.host
  const host = useMemo(
    () => createDocumentCanvasControls(hosted.host, store, onOpenPanel),
    [hosted.host, store, onOpenPanel],
  )

  useEffect(() => {
    openSession.current = editor
    if (!editor) return undefined
    return () => {
      reachedSeconds.current = editor.getObservation().time
      select(emptySelection)
    }
  }, [editor, select])

  const controls = usePlayerControls(editor, ticksToSeconds(store.duration()), actionError)

  return {
    canvas: { ...hosted, host, store, canvasRef },
    controls: {
      ...controls,
      // What is asked for while the film opens is shown first.
      seek(seconds) {
        if (editor) controls.seek(seconds)
        else reachedSeconds.current = seconds
      },
    },
    missingMedia: [...new Set(editor?.getMissingMedia().map(({ assetId }) => assetId))],
    snapshot: editor?.getSnapshot(),
    retry: reopen,
  }
}
