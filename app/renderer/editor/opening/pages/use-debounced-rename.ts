import { useEffect, useRef } from 'react'

import { useProjectRename } from '../../../features/clip-documents/index.ts'

const RENAME_DELAY_MS = 500

/** Sends the name once the typing pauses, and at the latest when the caller goes away. */
export function useDebouncedRename(projectId: string): (name: string) => void {
  const rename = useProjectRename(projectId)
  const pending = useRef<{ timer: number; send: () => Promise<void> }>(undefined)
  useEffect(() => () => void pending.current?.send(), [])

  return (name) => {
    function send(): Promise<void> {
      clearTimeout(pending.current?.timer)
      pending.current = undefined
      return rename(name)
    }
    clearTimeout(pending.current?.timer)
    pending.current = { timer: window.setTimeout(() => void send(), RENAME_DELAY_MS), send }
  }
}
