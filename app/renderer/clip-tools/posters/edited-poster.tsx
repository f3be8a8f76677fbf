import { useCallback, useState } from 'react'

import { useProjectQuery } from '../../features/clip-documents/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { BlobPicture } from './blob-picture.tsx'
import { useDocumentPoster, useRestingRevision } from './use-document-poster.ts'

type PosterProps = { projectId: string; className: string }

/** Covers the stored poster, which shows the video as it was first made. */
export function EditedPoster({ isEdited, ...poster }: PosterProps & { isEdited?: boolean }) {
  // Asks for nothing, but hears of the saves made in the studio.
  const { data: known } = useProjectQuery(poster.projectId, { enabled: false })
  const revision = useRestingRevision(known?.headRevision ?? (isEdited ? 2 : 1))
  return revision > 1 && <PosterOnceInView {...poster} />
}

export function PosterOnceInView(poster: PosterProps) {
  const [wasSeen, setSeen] = useState(false)
  const watch = useCallback((box: HTMLElement) => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setSeen(true)
    })
    observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return wasSeen ? <ProjectPoster {...poster} /> : <span ref={watch} className="absolute inset-0" />
}

function ProjectPoster({ projectId, className }: PosterProps) {
  const { data: project } = useProjectQuery(projectId)
  return project && <DocumentPoster project={project} className={className} />
}

function DocumentPoster({ project, className }: { project: Project; className: string }) {
  const poster = useDocumentPoster(project)
  return poster && <BlobPicture blob={poster} className={className} />
}
