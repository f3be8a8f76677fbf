/*
 * Reads the editor session's state through `useSyncExternalStore`, giving an empty object while
 * there is no session.
 */
import type { PlaybackState } from '@kavrix/engine/playback'
import { useSyncExternalStore } from 'react'

import type { NativeEditorSession } from '../session/index.ts'

const NEVER_CHANGES = () => () => {}

export function usePlaybackState(editor: NativeEditorSession | undefined): Partial<PlaybackState> {
  return useSyncExternalStore(editor?.subscribe ?? NEVER_CHANGES, () => editor?.getState()) ?? {}
}
