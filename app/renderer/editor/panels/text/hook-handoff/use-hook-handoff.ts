/*
 * Reads the hook waiting for the stored project once there is an editor, and starts placing it.
 * The placing outlives this render because it awaits an import, so it gets a function that looks
 * up the newest host each time. After cleanup that function throws, which stops a placing still
 * under way.
 */
import { type RefObject, useEffect } from 'react'

import type { EditorHost } from '../../../host/index.ts'
import { readHookHandoff } from './hook-handoff.ts'
import { placeHookRecording } from './place-hook-recording.ts'

/** Places the project's waiting hook as soon as the editor is open. */
export function useHookHandoff(
  { editor, storageProjectId }: EditorHost,
  newestHost: RefObject<EditorHost | undefined>,
): void {
  useEffect(() => {
    const handoff = editor && readHookHandoff(storageProjectId)
    if (!handoff) return undefined
    let isOpen = true
    const currentHost = () => {
      if (!isOpen || !newestHost.current) throw new Error('The editor closed')
      return newestHost.current
    }
    currentHost().run(() => placeHookRecording(currentHost(), handoff, currentHost))
    return () => {
      isOpen = false
    }
  }, [editor, storageProjectId, newestHost])
}
