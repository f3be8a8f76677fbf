import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'

import { clipQueryKeys } from '../../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../../foundation/api/index.ts'

const RENAME_DELAY_MS = 500

/** Sends the name once the typing pauses, and at the latest when the caller goes away. */
export function useDebouncedRename(projectId: string): (name: string) => void {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const pending = useRef<{ timer: number; send: () => Promise<void> }>(undefined)
  useEffect(() => () => void pending.current?.send(), [])

  return (name) => {
    async function send(): Promise<void> {
      clearTimeout(pending.current?.timer)
      pending.current = undefined
      try {
        await domain.getProjectContext().updateProject(projectId, { name })
        cache.setQueryData<Project>(
          clipQueryKeys.project(projectId),
          (project) => project && { ...project, title: name },
        )
      } catch (error) {
        console.error('Failed to rename project:', error)
      }
    }
    clearTimeout(pending.current?.timer)
    pending.current = { timer: window.setTimeout(() => void send(), RENAME_DELAY_MS), send }
  }
}
