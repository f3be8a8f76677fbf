/*
 * Builds the host record through which the editor's surfaces read and change the project. The
 * document comes from the store by subscription, while selection, text editing and processing
 * marks are React state here. Operations are memoised apart from the document and read the store
 * when called, so an edit renews the host but not its functions. Transitions lost to an edit come
 * back through `onDropped` and end in a toast.
 */
import {
  type DroppedTransition,
  type EditorDocument,
  type EditorDocumentStore,
  findClipOnLayers,
  secondsToTicks,
  ticksToSeconds,
} from '@kavrix/editor-document'
import type { TFunction } from 'i18next'
import { useCallback, useMemo, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import type { MediaIntake } from '../intake/index.ts'
import { type NativeEditorSession, warnDroppedTransitions } from '../session/index.ts'
import { createDocumentOperations } from './document-operations.ts'
import type { EditorHost, MediaFailure } from './editor-host.ts'
import { type EditorSelection, presentSelectionOf } from './editor-selection.ts'

const DROPPED_TRANSITIONS_TOAST_MS = 10_000

export type ProcessingMark = { clipId?: string }

export type EditorHostOptions = Pick<
  EditorHost,
  'storageProjectId' | 'run' | 'openPanel' | 'canOpenPanel'
> & {
  store: EditorDocumentStore
  editor: NativeEditorSession | undefined
  mediaFailures: readonly MediaFailure[]
  uploads: MediaIntake
  blockingCodes: readonly string[]
  /**
   * Read on the first render only; a later value has no effect.
   */
  initialSelection: EditorSelection
  /** Another function renews the host. */
  onTyped?: (document?: EditorDocument) => void
}

export type HostedEditor = {
  host: EditorHost
  processing: readonly ProcessingMark[]
  /** The text item that is being typed on the canvas. */
  editingText: string | undefined
  endTextEditing: () => void
}

export function useEditorHost(options: EditorHostOptions): HostedEditor {
  const { store, editor, mediaFailures, uploads, blockingCodes, initialSelection } = options
  const { storageProjectId, run, openPanel, canOpenPanel, onTyped } = options
  const { t } = useTranslation('native-editor')
  const document = useSyncExternalStore(store.subscribe, () => store.getSnapshot().document)
  const [selected, select] = useState(initialSelection)
  // `selected` keeps what was chosen, and only this derived value is narrowed. If undo removes `b`
  // from a selection of `a` and `b`, the host shows `a`; a redo that brings `b` back shows both
  // again.
  const selection = useMemo(
    () => presentSelectionOf(document.project, selected),
    [document, selected],
  )
  const [applyToAllFramings, setApplyToAllFramings] = useState(false)
  const [editingText, setEditingText] = useState<string>()
  const [processing, whileProcessing] = useProcessingClips()

  // The document is deliberately no dependency, so code added here has to take it from the store.
  // `blockingCodes` and `onTyped` should keep their identity between renders, or every operation
  // is rebuilt.
  const operations = useMemo(() => {
    const onDropped = (dropped: DroppedTransition[]) => tellOfDropped(dropped, t)
    const { apply, draft, keepTyped, ...catalogue } = createDocumentOperations({
      store,
      editor,
      blockingCodes,
      onDropped,
      onTyped,
    })
    const media = {
      uploads,
      import: catalogue.importMedia,
      remove: catalogue.removeMedia,
      canRemove: catalogue.canRemoveMedia,
      processing: whileProcessing,
    }

    // Throws before changing any state when the engine is not open or the item is not a text found
    // on the layers.
    function editText(itemId: string): void {
      const item = findClipOnLayers(store.getSnapshot().document.project, itemId)?.item
      if (!editor || item?.kind !== 'text') throw new Error(`Item ${itemId} is not a text`)
      select({ kind: 'items', ids: [itemId] })
      // Seeks only if the text is not visible at the playhead. For a text from 2 s lasting 3 s, a
      // playhead at 4 s stays, while one at 5 s goes back to 2 s, because the end is exclusive.
      const shownFor = secondsToTicks(editor.getObservation().time) - item.startTicks
      if (shownFor < 0 || shownFor >= item.durationTicks) {
        run(() => editor.seek(ticksToSeconds(item.startTicks)))
      }
      setEditingText(itemId)
    }

    return { apply, draft, keepTyped, media, editText, run, openPanel, canOpenPanel }
  }, [
    store,
    editor,
    blockingCodes,
    uploads,
    whileProcessing,
    run,
    openPanel,
    canOpenPanel,
    onTyped,
    t,
  ])

  // The setters are left out of the dependencies because React keeps them the same for the life of
  // the component.
  const host = useMemo(
    (): EditorHost => ({
      ...operations,
      document,
      project: document.project,
      storageProjectId,
      editor,
      mediaFailures,
      isViewOnly: blockingCodes.length > 0,
      selection,
      select,
      applyToAllFramings,
      setApplyToAllFramings,
    }),
    [
      operations,
      document,
      storageProjectId,
      editor,
      mediaFailures,
      blockingCodes,
      selection,
      applyToAllFramings,
    ],
  )
  const endTextEditing = useCallback(() => setEditingText(undefined), [])
  return { host, processing, editingText, endTextEditing }
}

/**
 * Updates go through functions of the previous marks, so the callback needs no dependencies and
 * never causes the operations to be rebuilt.
 */
function useProcessingClips() {
  const [marks, setMarks] = useState<readonly ProcessingMark[]>([])
  const whileProcessing = useCallback(
    async <Result>(task: () => Promise<Result>, clipId?: string) => {
      // A new object for each task, removed by identity. Two tasks on the same clip therefore have
      // two marks, and the clip stays marked until both have ended, whether they succeed or fail.
      const mark = { clipId }
      setMarks((others) => [...others, mark])
      try {
        return await task()
      } finally {
        setMarks((all) => all.filter((other) => other !== mark))
      }
    },
    [],
  )
  return [marks, whileProcessing] as const
}

/**
 * i18next uses `count` to choose the plural form of the description.
 */
function tellOfDropped(dropped: DroppedTransition[], t: TFunction<'native-editor'>): void {
  warnDroppedTransitions(dropped)
  showToast(
    {
      status: 'alert',
      title: t('edit_warning.transitions_dropped_title'),
      description: t('edit_warning.transitions_dropped', { count: dropped.length }),
    },
    { duration: DROPPED_TRANSITIONS_TOAST_MS },
  )
}
