/*
 * Builds an editor host for tests from the real document store and document operations, with a
 * small in-memory object as the session. Edits go to the store, whose subscription copies the new
 * document into a fresh host object. Playback calls replace the session's state or observation.
 * Both paths end in the same `notify`, so one subscription covers document, selection and playback
 * changes.
 */
import {
  allLayers,
  type Composition,
  createEditorDocumentStore,
  editorDocumentFormat,
  type MediaReference,
  secondsToTicks,
} from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'

import { createDocumentOperations, type EditorHost, emptySelection } from '../host/index.ts'
import type { MediaIntake } from '../intake/index.ts'
import type { NativeEditorSession } from '../session/index.ts'

/** The media that the clips of `@kavrix/editor-document/testing` name. */
const TEST_MEDIA: MediaReference[] = [
  { id: 'film', kind: 'video', source: { type: 'url', url: '/film.mp4' } },
  { id: 'picture', kind: 'image', source: { type: 'url', url: '/picture.png' } },
  { id: 'song', kind: 'audio', source: { type: 'url', url: '/song.mp3' } },
]

export type TestHostOptions = {
  media?: MediaReference[]
  /** What the session has opened, by asset id. */
  opened?: ReadonlyMap<string, OpenedMedia>
  /**
   * Only what a test supplies exists at run time; the cast further down hides the rest from the
   * type checker.
   */
  uploads?: Partial<MediaIntake>
  blockingCodes?: string[]
}

export type TestHost = ReturnType<typeof createTestHost>

/** The editor's own store and edits, over a session that keeps time and draws nothing. */
export function createTestHost(project: Composition, options: TestHostOptions = {}) {
  const { media = TEST_MEDIA, opened = new Map(), uploads = {}, blockingCodes = [] } = options
  const store = createEditorDocumentStore({
    format: editorDocumentFormat,
    version: 1,
    project,
    media,
  })
  const listeners = new Set<() => void>()
  const subscribe = (listener: () => void) => {
    listeners.add(listener)
    // `void` drops the boolean that `delete` returns, so the unsubscribe function returns nothing.
    return () => void listeners.delete(listener)
  }
  const notify = () => listeners.forEach((listener) => listener())
  const failures: unknown[] = []
  const requests: string[] = []
  // This object and `state` are replaced and not mutated, so subscribers that compare snapshots by
  // identity notice a change.
  let observation = { time: 0 }
  let state = { isPlayRequested: false, isBuffering: false, retrying: false }

  // Returns the async function instead of running it, which lets `pause` be the result itself
  // while `play` calls it after its own check.
  const requestPlay = (isPlayRequested: boolean) => async () => {
    state = { ...state, isPlayRequested }
    notify()
  }
  // It refuses what the engine refuses, so that tests meet that too.
  const editor = {
    store,
    subscribe,
    getObservation: () => observation,
    getState: () => state,
    getMedia: () => opened,
    // An unfinished draft wins over the stored project. `host` is declared further down, which
    // works because this runs only when called.
    getSnapshot: () => ({ project: store.getDraft() ?? host.project, media: opened }),
    getMissingMedia: () => [],
    importMedia: async (reference: MediaReference) => store.addMedia(reference),
    playableUrlsOf: async () => new Map(),
    setView: () => {},
    async play() {
      if (store.duration() === 0) throw new Error('Cannot play an empty project')
      await requestPlay(true)()
    },
    pause: requestPlay(false),
    async seek(time: number) {
      // The end is exclusive: a seek to exactly the duration is refused. `Math.max(1, …)` still
      // admits time 0 in an empty project, since 0 ticks is below 1.
      if (time < 0 || secondsToTicks(time) >= Math.max(1, store.duration())) {
        throw new Error('Seek outside native project duration')
      }
      observation = { time }
      notify()
    },
  } as unknown as NativeEditorSession

  // Holds the project last passed to `onTyped`, and becomes undefined again when that is called
  // without a document.
  let typed: Composition | undefined
  const edits = createDocumentOperations({
    store,
    editor,
    blockingCodes,
    onDropped: () => {},
    onTyped: (document) => (typed = document?.project),
  })
  function change(fields: Partial<EditorHost>): void {
    // The host is replaced before anyone is told, so a listener that calls `getHost` already reads
    // the new one.
    host = { ...host, ...fields }
    notify()
  }
  let host: EditorHost = {
    document: store.getSnapshot().document,
    project: store.getSnapshot().document.project,
    storageProjectId: 'test-project',
    editor,
    mediaFailures: [],
    isViewOnly: blockingCodes.length > 0,
    selection: emptySelection,
    select: (selection) => change({ selection }),
    applyToAllFramings: false,
    setApplyToAllFramings: (applyToAllFramings) => change({ applyToAllFramings }),
    // `Promise.try` turns a synchronous throw into a rejection too, so both kinds of failure land
    // in `failures` and none escapes to the caller.
    run: (task) => void Promise.try(task).catch((error: unknown) => failures.push(error)),
    media: {
      uploads: uploads as MediaIntake,
      import: edits.importMedia,
      remove: edits.removeMedia,
      canRemove: edits.canRemoveMedia,
      processing: (task) => task(),
    },
    apply: edits.apply,
    draft: edits.draft,
    keepTyped: edits.keepTyped,
    editText: (itemId) => void requests.push(`edit text ${itemId}`),
    openPanel: (id) => void requests.push(`open panel ${id}`),
    canOpenPanel: () => true,
  }
  // Without this copy the host would keep the document it was created with, and surfaces would not
  // see edits or undo.
  store.subscribe(() => {
    const { document } = store.getSnapshot()
    change({ document, project: document.project })
  })

  return {
    store,
    editor,
    subscribe,
    // A getter, because `host` is reassigned on every change and a copied reference would go
    // stale.
    getHost: () => host,
    /** What tasks given to `run` threw. */
    failures,
    /** What this computer would keep of a text that is being typed. */
    getTyped: () => typed,
    /** What was asked of the page around the host. */
    requests,
    selectItems: (...ids: string[]) => host.select({ kind: 'items', ids }),
    items: () => allLayers(host.project).flatMap(({ clips }) => clips),
  }
}
