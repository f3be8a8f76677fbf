/*
 * Listens for keys on the window and runs the matching editor command. A press is first resolved
 * to a command name; then a table of actions is built from the options and the playhead of that
 * moment, and one entry is called. Most edits go through the host's `run`, while undo, redo,
 * saving, selecting, zooming and stepping are called directly. The copied entries are kept in a
 * ref between presses.
 */
import { type EditorDocumentStore, setDisplay } from '@kavrix/editor-document'
import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'

import {
  copySelection,
  deleteSelection,
  duplicateSelection,
  moveSelectionLeft,
  pasteItems,
  seekToFrame,
  selectAllItems,
  type SelectedEntry,
  splitAtPlayhead,
} from '../../commands/index.ts'
import { type EditorHost, emptySelection } from '../../host/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { type EditorShortcutCommand, shortcutCommandFor } from './shortcut-commands.ts'

const ZOOM_STEP = 0.1

type EditorShortcutsOptions = {
  host: EditorHost
  store: EditorDocumentStore
  isEnabled: boolean
  /** The seconds under the pointer while it is over the timeline. */
  hover: RefObject<number | null>
  zoom: number
  onZoom: (zoom: number) => void
  save: () => void
}

export function useEditorShortcuts(options: EditorShortcutsOptions): void {
  // Belongs to this mounted editor and starts empty. A ref will do, since nothing is rendered from
  // it.
  const clipboard = useRef<readonly SelectedEntry[]>([])
  // An effect event sees the options of the latest render, so the listener below can be added once
  // and still act on the current host, zoom and selection.
  const handleEditorShortcut = useEffectEvent((event: KeyboardEvent) => {
    const { editor } = options.host
    const command = shortcutCommandFor(event)
    // All the checks come before preventDefault, so a press that runs no command keeps its normal
    // effect in the browser. One that another handler has already dealt with is skipped.
    if (!command || !editor || !options.isEnabled || event.defaultPrevented) return
    event.preventDefault()
    actionsOf(options, editor, clipboard)[command]()
  })
  useEffect(() => {
    window.addEventListener('keydown', handleEditorShortcut)
    return () => window.removeEventListener('keydown', handleEditorShortcut)
  }, [])
}

function actionsOf(
  { host, store, hover, zoom, onZoom, save }: EditorShortcutsOptions,
  editor: NativeEditorSession,
  clipboard: RefObject<readonly SelectedEntry[]>,
): Record<EditorShortcutCommand, () => void> {
  // Read once per press: paste, when nothing is hovered, and the frame steps all start from this
  // time.
  const { time } = editor.getObservation()
  // In seconds: at 25 fps a step is 0.04, so from 2 the arrow keys seek to 1.96 or 2.04.
  const frame = 1 / host.project.timeline.fps
  // Wraps a command so that it is started by the host's `run`, with the host as its argument.
  const running = (command: (host: EditorHost) => unknown) => () => host.run(() => command(host))
  const resizing = (width: number, height: number) =>
    running(({ apply }) =>
      apply((project) => ({ project: setDisplay(project, { width, height }), dropped: [] })),
    )
  const copy = () => {
    clipboard.current = copySelection(host)
  }
  return {
    undo: store.undo,
    redo: store.redo,
    save,
    'select-all': () => selectAllItems(host),
    'clear-selection': () => host.select(emptySelection),
    copy,
    cut: running(() => {
      // Copying has to come first: after the deletion the selected items are no longer there to
      // copy.
      copy()
      deleteSelection(host)
    }),
    paste: running(() => pasteItems(host, clipboard.current, hover.current ?? time)),
    duplicate: running(duplicateSelection),
    'move-left': running(moveSelectionLeft),
    split: running(splitAtPlayhead),
    delete: running(deleteSelection),
    'vertical-canvas': resizing(1080, 1920),
    'horizontal-canvas': resizing(1920, 1080),
    'zoom-in': () => onZoom(zoom + ZOOM_STEP),
    'zoom-out': () => onZoom(zoom - ZOOM_STEP),
    'play-pause': running(() => {
      // Goes by what was requested, so a second press also takes back a play that has not begun
      // yet.
      if (editor.getState().isPlayRequested) return editor.pause()
      // As with the button, nothing happens while there is nothing to play.
      return store.duration() > 0 ? editor.play() : undefined
    }),
    'previous-frame': () => seekToFrame(host, time - frame),
    'next-frame': () => seekToFrame(host, time + frame),
  }
}
