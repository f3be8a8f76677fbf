/*
 * Measures the selected items on the canvas at the playhead and keeps the result fresh without
 * recomputing at every playback step. useCalmPlayhead turns the session's observations into a
 * slowed playhead, and selectedItemsAtPlayhead works out the boxes for that time. The time and
 * media used are returned with the boxes so that later edits can work from the same reading.
 */
import { itemDurationTicks, type Tick } from '@kavrix/editor-document'
import { useEffect, useMemo, useState } from 'react'

import {
  type CanvasBox,
  canvasBoxesAt,
  itemsInCell,
  type OpenedMediaMap,
} from '../../../canvas/geometry/index.ts'
import { observedTicksOf } from '../../../canvas/interaction/index.ts'
import { type EditorHost, singleSelectedItem } from '../../../host/index.ts'
import type { NativeEditorSession } from '../../../session/index.ts'

/** Figures that change faster cannot be read, and every reading plans a frame. */
const PLAYING_REFRESH_SECONDS = 0.25

export type SelectedBoxes = { ticks: Tick; media: OpenedMediaMap; boxes: CanvasBox[] }

/** A single item that the playhead is not on is measured at its start. */
function selectedItemsAtPlayhead(host: EditorHost, playhead: Tick): SelectedBoxes {
  const { editor, project, selection } = host
  const item = singleSelectedItem(host)?.item
  // The end is exclusive: an item starting at 100 and lasting 50 is on at 149 and outside at 150.
  const isOutside =
    item && (playhead < item.startTicks || playhead >= item.startTicks + itemDurationTicks(item))
  const ticks = isOutside ? item.startTicks : playhead
  const media: OpenedMediaMap = editor?.getMedia() ?? new Map()
  // Without a session, or with nothing but a caption selected, callers get an empty list rather
  // than undefined.
  if (!editor || selection.kind !== 'items' || selection.ids.length === 0) {
    return { ticks, media, boxes: [] }
  }
  return { ticks, media, boxes: itemsInCell(canvasBoxesAt(project, media, ticks), selection) }
}

export function useSelectedItemsAtPlayhead(host: EditorHost): SelectedBoxes {
  const playhead = useCalmPlayhead(host.editor)
  // The memo depends on the identity of host, so a changed project or selection shows up only with
  // a new host object.
  return useMemo(() => selectedItemsAtPlayhead(host, playhead), [host, playhead])
}

function useCalmPlayhead(editor: NativeEditorSession | undefined): Tick {
  const [ticks, setTicks] = useState(() => observedTicksOf(editor))
  useEffect(() => {
    if (!editor) return
    // Lets the first reading through whatever the time is.
    let reported = -Infinity
    const follow = () => {
      const { time } = editor.getObservation()
      // The absolute difference lets a jump backwards through as well. While playback is not
      // requested nothing is held back, so the figures settle on the exact place.
      const isTooSoon = Math.abs(time - reported) < PLAYING_REFRESH_SECONDS
      if (isTooSoon && editor.getState().isPlayRequested) return
      reported = time
      setTicks(observedTicksOf(editor))
    }
    // Reads once straight away, since the playhead may have moved between the render and this
    // effect.
    follow()
    return editor.subscribe(follow)
  }, [editor])
  return ticks
}
