import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import { clipQueryKeys, flushClipSaves } from '../../features/clip-documents/index.ts'
import type { Project } from '../../foundation/api/index.ts'

/** Makes a message about a clip refer to the clip as the person sees it. */
export function useFlushBeforeSending() {
  const client = useQueryClient()
  return useCallback(
    async <Ref extends { projectId: string; revision: number }>(ref: Ref): Promise<Ref> => {
      await flushClipSaves(ref.projectId)
      const project = client.getQueryData<Project>(clipQueryKeys.project(ref.projectId))
      return project ? { ...ref, revision: project.headRevision } : ref
    },
    [client],
  )
}
