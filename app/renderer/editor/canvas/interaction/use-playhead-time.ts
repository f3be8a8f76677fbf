/*
 * Reads changing values out of an editor session, either as hooks that follow it or once on
 * demand. Without a session the time reads as zero.
 */
import { secondsToTicks, type Tick } from '@kavrix/editor-document'
import { useSyncExternalStore } from 'react'

import type { NativeEditorSession } from '../../session/index.ts'

/**
 * Kept outside the hook so that its identity is stable; a new function on each render would make
 * React subscribe again.
 */
const subscribeToNothing = () => () => undefined

/** Renders again only when what is read changes, not on every frame. */
export function useSessionValue<Value>(
  editor: NativeEditorSession | undefined,
  read: () => Value,
): Value {
  return useSyncExternalStore(editor?.subscribe ?? subscribeToNothing, read)
}

/** In seconds. */
export function usePlayheadTime(editor: NativeEditorSession | undefined): number {
  return useSessionValue(editor, () => editor?.getObservation().time ?? 0)
}

export function observedTicksOf(editor: NativeEditorSession | undefined): Tick {
  return secondsToTicks(editor?.getObservation().time ?? 0)
}
