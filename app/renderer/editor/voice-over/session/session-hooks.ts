/*
 * Connects the voice-over session to React. One hook creates the session for an editor, the
 * context hands it to components below, and useVoiceOverState subscribes them to parts of its
 * state. The toast hook turns error codes into translated messages.
 */
import {
  createContext,
  useCallback,
  useContext,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { useDisposable } from '../../../shell/use-disposable.ts'
import type { EditorHost } from '../../host/index.ts'
import { createVoiceOverSession, type VoiceOverSession } from './voice-over-session.ts'
import type { VoiceOverReporter, VoiceOverState } from './voice-over-state.ts'

export const VoiceOverSessionContext = createContext<VoiceOverSession | undefined>(undefined)

/** The session of an open editor, which ends with it. */
export function useOwnVoiceOverSession(host: EditorHost): VoiceOverSession {
  // The session is created once but outlives many renders, so it reaches the host through this
  // ref. Captured directly, the first render's editor and project would go stale.
  const newest = useRef(host)
  // Has no dependency list on purpose: it must run after every render to keep the ref current.
  useLayoutEffect(() => {
    newest.current = host
  })
  return useDisposable(() =>
    createVoiceOverSession({
      projectKey: host.storageProjectId,
      getEditor: () => newest.current.editor,
      getProject: () => newest.current.project,
      apply: (edit) => newest.current.apply(edit),
      record: (file) => newest.current.media.uploads.record(file),
    }),
  )
}

export function useVoiceOverSession(): VoiceOverSession {
  const session = useContext(VoiceOverSessionContext)
  if (!session) throw new Error('The voice-over panel is used outside the native editor')
  return session
}

/** The state changes twenty times a second during a take, so each reader picks what it shows. */
export function useVoiceOverState<Value>(
  session: VoiceOverSession,
  pick: (state: VoiceOverState) => Value,
): Value {
  // React compares the picked values by identity. A pick must therefore return something stable,
  // such as a field or a string; one that builds a new object each time would keep rendering
  // without end.
  return useSyncExternalStore(session.subscribe, () => pick(session.getState()))
}

export function useVoiceOverErrorToast(): VoiceOverReporter {
  const { t } = useTranslation('editor')
  // Memoized because effects list the reporter as a dependency; a new function on each render
  // would close and reopen the camera.
  return useCallback(
    (code) =>
      void showToast({
        title: t(`timeline.voice_over.errors.${code}`),
        status: code === 'too_short' ? 'neutral' : 'error',
      }),
    [t],
  )
}
