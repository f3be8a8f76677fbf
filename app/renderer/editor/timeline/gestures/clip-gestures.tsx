/*
 * Turns presses and the Enter key on clips into selection changes and into move or trim gestures,
 * and hands these handlers down by context. They are rebuilt when the selection changes, since
 * each decides by what is selected at that moment. Everything else is read from the latest
 * timeline, so a gesture can outlast the render it began in.
 */
import { allLayers, type ItemEdge, type TimelineItem } from '@kavrix/editor-document'
import {
  createContext,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useContext,
  useMemo,
} from 'react'

import type { EditorHost } from '../../host/index.ts'
import { useLatestTimeline, usePointerGesture } from '../state/index.ts'
import { createMoveGesture } from './move-gesture.ts'
import { createTrimGesture } from './trim-gesture.ts'

type ClipGestures = {
  selectedIds: ReadonlySet<string>
  pressClip: (event: PointerEvent, clipId: string, isLocked: boolean) => void
  pickWithEnter: (event: KeyboardEvent, item: TimelineItem) => void
  pressEdge: (event: PointerEvent, clipId: string, edge: ItemEdge) => void
}

const CurrentGestures = createContext<ClipGestures | undefined>(undefined)

/**
 * Has to be called below the provider, as the default is undefined.
 */
export const useClipGestures = (): ClipGestures => useContext(CurrentGestures)!

export const extendsSelection = (event: PointerEvent | KeyboardEvent): boolean =>
  event.ctrlKey || event.metaKey || event.shiftKey

/**
 * Leaves out clips on locked layers, so dragging a mixed selection moves only the others.
 */
function withoutLocked({ project }: EditorHost, ids: ReadonlySet<string>): string[] {
  return allLayers(project)
    .flatMap(({ locked, clips }) => (locked ? [] : clips.filter(({ id }) => ids.has(id))))
    .map(({ id }) => id)
}

/** Gestures live above the clips, which come and go as the timeline scrolls. */
export function ClipGesturesProvider(props: {
  selection: EditorHost['selection']
  children: ReactNode
}) {
  const { selection } = props
  const timeline = useLatestTimeline()
  const startGesture = usePointerGesture()
  const gestures = useMemo((): ClipGestures => {
    // A selection of another kind counts as empty here, and picking a clip replaces it.
    const selectedIds = new Set(selection.kind === 'items' ? selection.ids : [])
    const select = (ids: Iterable<string>) =>
      timeline.current.host.select({ kind: 'items', ids: [...ids] })
    // With a and b selected, toggling b leaves a, and toggling c gives all three.
    const toggle = (clipId: string) => select(selectedIds.symmetricDifference(new Set([clipId])))
    return {
      selectedIds,
      // The space bar plays, whatever has the focus.
      pickWithEnter(event, { id, kind }) {
        if (event.key !== 'Enter') return
        if (extendsSelection(event)) return toggle(id)
        // Enter selects a clip first; only on a text clip that is already the sole selection does
        // it open the text.
        const isPicked = selectedIds.size === 1 && selectedIds.has(id)
        if (kind !== 'text' || !isPicked) return select([id])
        // The key would break the line in the field that gets the focus now.
        event.preventDefault()
        const { host } = timeline.current
        host.run(() => host.editText(id))
      },
      pressClip(event, clipId, isLocked) {
        // Keeps the press from the rows' own handler, which deals with empty space.
        event.stopPropagation()
        if (extendsSelection(event)) {
          toggle(clipId)
          return
        }
        // Pressing one of several selected clips keeps them all, so they can be dragged together.
        const isOneOfMany = selectedIds.size > 1 && selectedIds.has(clipId)
        if (!isOneOfMany) select([clipId])
        // Other buttons and locked clips still select, but start no move.
        if (event.button !== 0 || isLocked) return
        const ids = isOneOfMany ? withoutLocked(timeline.current.host, selectedIds) : [clipId]
        startGesture(event, createMoveGesture(timeline, event.nativeEvent, clipId, ids))
      },
      pressEdge(event, clipId, edge) {
        if (event.button !== 0) return
        event.stopPropagation()
        // The selection is kept if it holds the clip, yet only the pressed clip is handed to the
        // trim.
        if (!selectedIds.has(clipId)) select([clipId])
        startGesture(event, createTrimGesture(timeline, event, clipId, edge))
      },
    }
  }, [selection, timeline, startGesture])
  return <CurrentGestures value={gestures}>{props.children}</CurrentGestures>
}
