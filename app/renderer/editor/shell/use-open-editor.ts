/*
 * Builds an open editor out of its parts and returns the host, the store and the latest action
 * error. The store is created once from the document, the drafts are attached to it, and the
 * engine session opens on the canvas with the same store. The host then joins these with the media
 * intake. As host and intake need each other, the intake reaches the host through a ref that is
 * renewed after each render.
 */
import { createEditorDocumentStore, type EditorDocument } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { EngineUnsupportedError } from '@kavrix/engine/preview'
import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'

import { useDomain, type User } from '../../foundation/api/index.ts'
import { useDisposable } from '../../shell/use-disposable.ts'
import { withDeletionsKept } from '../captions/settings/index.ts'
import { useCaptionedClips } from '../captions/transcripts/index.ts'
import {
  type EditorHost,
  finishTyping,
  useActionFailure,
  useEditorHost,
  useMediaStorage,
} from '../host/index.ts'
import { createMediaIntake } from '../intake/index.ts'
import type { MediaResolver } from '../media-resolution/index.ts'
import { useHookHandoff } from '../panels/text/hook-handoff/index.ts'
import { type NativeEditorSession, useNativeEditorSession } from '../session/index.ts'
import { ENGINE_UNSUPPORTED } from './preview-area/index.ts'

/**
 * One shared array, so that leaving out the option gives the same value on every render.
 */
const NONE: readonly string[] = []

export type OpenEditorOptions = {
  /** Read once: from then on the editor's store holds the document. */
  document: EditorDocument
  draft: EditorDraftManager
  storageProjectId: string
  resolveMediaReferences: MediaResolver
  /** Of the import issues that forbid edits. */
  blockingCodes?: readonly string[]
  /**
   * Selected when the host is first set up; may be empty.
   */
  initialItemIds: readonly string[]
  reportUser?: Pick<User, 'id' | 'email'>
  onLoadingChange: (isLoading: boolean) => void
  onReady?: (session: NativeEditorSession) => void
}

/** Joins store, drafts, engine session and media intake into the host. */
export function useOpenEditor(
  options: OpenEditorOptions,
  canvasRef: RefObject<HTMLCanvasElement | null>,
  { openPanel, canOpenPanel }: Pick<EditorHost, 'openPanel' | 'canOpenPanel'>,
) {
  const { draft, storageProjectId, onLoadingChange } = options
  // The initializer runs on the first render only, so a later `document` option does not reach the
  // store. The project is adapted before the store exists, which makes that part of the starting
  // state and not an edit.
  const [store] = useState(() => {
    const { document } = options
    return createEditorDocumentStore({ ...document, project: withDeletionsKept(document.project) })
  })
  // Keeps the list the editor was opened with, so the session hook gets the same array on every
  // render.
  const [media] = useState(options.document.media)
  const { run, actionError, setActionError } = useActionFailure()
  // What `attach` returns serves as the cleanup, so the drafts let go of the store on unmounting.
  useEffect(() => draft.attach(store), [draft, store])
  // Before the drafts' own listeners, which write and warn by what the store holds then.
  useLayoutEffect(() => {
    // React runs layout effects before the other effects of the same commit. This listener is
    // therefore added ahead of what `attach` adds above, although it is written below it, and
    // listeners on one target are called in the order they were added.
    window.addEventListener('beforeunload', finishTyping)
    return () => window.removeEventListener('beforeunload', finishTyping)
  }, [])

  const { editor, mediaFailures } = useNativeEditorSession({
    canvasRef,
    store,
    media,
    resolveMediaReferences: options.resolveMediaReferences,
    projectId: storageProjectId,
    surface: 'editor',
    reportUser: options.reportUser,
    events: {
      onOpening() {
        // Clears the error of an earlier attempt, so it does not stay on screen while the session
        // opens.
        setActionError(undefined)
        onLoadingChange(true)
      },
      onOpened(session) {
        // The session is handed over before loading is reported as done, so whoever reacts to the
        // end of loading already has it.
        options.onReady?.(session)
        onLoadingChange(false)
      },
      onFailed(error) {
        // The marker lets the error line show a translated explanation; other errors are shown by
        // their own text.
        setActionError(error instanceof EngineUnsupportedError ? ENGINE_UNSUPPORTED : String(error))
        onLoadingChange(false)
      },
    },
  })

  const keepTyped = useCallback((document?: EditorDocument) => draft.keepTyped(document), [draft])
  // Breaks a circle: the host is built with the uploads, and the uploads import through the host.
  const newestHost = useRef<EditorHost>(undefined)
  const hosted = useEditorHost({
    store,
    editor,
    mediaFailures,
    storageProjectId,
    run,
    openPanel,
    canOpenPanel,
    uploads: useMediaIntake(storageProjectId, newestHost),
    blockingCodes: options.blockingCodes ?? NONE,
    onTyped: keepTyped,
    initialSelection: { kind: 'items', ids: options.initialItemIds },
  })
  useLayoutEffect(() => {
    // Without a dependency list this runs after every commit, and before the ordinary effects,
    // which thus find the host of the render they belong to.
    newestHost.current = hosted.host
  })
  useHookHandoff(hosted.host, newestHost)
  useCaptionedClips(store, storageProjectId, hosted.host.isViewOnly)
  return { hosted, store, actionError }
}

function useMediaIntake(projectId: string, host: RefObject<EditorHost | undefined>) {
  const { domain } = useDomain()
  const storage = useMediaStorage()
  // The intake can outlive many hosts, since its import looks up the current one at each call
  // instead of holding on to the first.
  return useDisposable(() =>
    createMediaIntake({
      storage,
      domain,
      projectId,
      async importMedia(reference) {
        // The ref is empty until the first commit. As the method is async, the caller gets a
        // rejected promise and not a synchronous throw.
        if (!host.current) throw new Error('The editor is not open')
        return host.current.media.import(reference)
      },
    }),
  )
}
