import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'

import { clipQueryKeys } from '../../features/clip-documents/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { BlobPicture } from './blob-picture.tsx'
import { newestDrawnPoster } from './use-document-poster.ts'

const FILLS_THE_STAGE = 'absolute inset-0 size-full object-contain'

/** The picture that the result's card shows. A stored one of an edited clip would show the old cut. */
export function LastKnownPicture({ result }: { result: CollectionResult }) {
  const { projectId, thumbnailUrl, kind, isEdited } = result
  const client = useQueryClient()
  const [drawn] = useState(() => projectId && newestDrawnPoster(client, projectId))
  if (drawn) return <BlobPicture blob={drawn} className={FILLS_THE_STAGE} />

  const project = client.getQueryData<Project>(clipQueryKeys.project(projectId ?? ''))
  const isOutdated = kind === 'clip' && (isEdited || (project?.headRevision ?? 1) > 1)
  if (!thumbnailUrl || isOutdated) return null
  return (
    <img
      alt=""
      src={thumbnailUrl}
      decoding="sync"
      draggable={false}
      className={FILLS_THE_STAGE}
      onError={({ currentTarget }) => currentTarget.remove()}
    />
  )
}
