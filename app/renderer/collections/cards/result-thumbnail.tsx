import { ImageOffIcon } from 'lucide-react'
import { useCallback, useState } from 'react'

import {
  BlobPicture,
  useDocumentPoster,
  useRestingRevision,
} from '../../clip-tools/posters/index.ts'
import { cn, Spinner } from '../../design-system/index.ts'
import { useProjectQuery } from '../../features/clip-documents/index.ts'
import { type CollectionResult, isBusyResult } from '../../features/collection-results/index.ts'
import type { Project } from '../../foundation/api/index.ts'

const SIZES = {
  card: { vertical: 'h-16 w-9', horizontal: 'h-9 w-16' },
  rail: { vertical: 'h-10 w-[22.5px]', horizontal: 'h-[22.5px] w-10' },
}
const PICTURE = 'absolute inset-0 size-full object-cover'

type ResultThumbnailProps = { result: CollectionResult; size: keyof typeof SIZES }

export function ResultThumbnail({ result, size }: ResultThumbnailProps) {
  return (
    <span
      className={cn(
        'relative grid shrink-0 place-items-center overflow-hidden rounded-medium',
        SIZES[size][result.orientation],
        isBusyResult(result) ? 'bg-main-container' : 'bg-wash/8',
      )}
    >
      <Picture result={result} />
      {hasStoredClipPoster(result) && (
        <EditedPoster projectId={result.projectId!} isEdited={result.isEdited} />
      )}
    </span>
  )
}

function Picture({ result }: { result: CollectionResult }) {
  const { thumbnailUrl, kind, projectId, status } = result
  const [brokenUrl, setBrokenUrl] = useState<string>()
  if (isBusyResult(result)) return <Spinner size="sm" intent="main" />
  if (thumbnailUrl) {
    if (thumbnailUrl === brokenUrl) return null
    return (
      <img
        alt=""
        src={thumbnailUrl}
        loading="lazy"
        draggable={false}
        className={PICTURE}
        onError={() => setBrokenUrl(thumbnailUrl)}
      />
    )
  }
  if (status === 'failed')
    return <ImageOffIcon aria-hidden className="size-4 text-on-surface-muted" />
  return kind === 'clip' && projectId && <PosterOnceInView projectId={projectId} />
}

const hasStoredClipPoster = (result: CollectionResult): boolean =>
  result.kind === 'clip' &&
  Boolean(result.projectId && result.thumbnailUrl) &&
  !isBusyResult(result)

/** Covers the stored poster, which shows the clip as it was first made. */
function EditedPoster({ projectId, isEdited }: { projectId: string; isEdited?: boolean }) {
  // Asks for nothing, but hears of the saves made in the studio.
  const { data: known } = useProjectQuery(projectId, { enabled: false })
  const revision = useRestingRevision(known?.headRevision ?? (isEdited ? 2 : 1))
  return revision > 1 && <PosterOnceInView projectId={projectId} />
}

function PosterOnceInView({ projectId }: { projectId: string }) {
  const [wasSeen, setSeen] = useState(false)
  const watch = useCallback((box: HTMLElement) => {
    const observer = new IntersectionObserver((entries) => {
      if (entries.some(({ isIntersecting }) => isIntersecting)) setSeen(true)
    })
    observer.observe(box)
    return () => observer.disconnect()
  }, [])
  return wasSeen ? (
    <ProjectPoster projectId={projectId} />
  ) : (
    <span ref={watch} className={PICTURE} />
  )
}

function ProjectPoster({ projectId }: { projectId: string }) {
  const { data: project } = useProjectQuery(projectId)
  return project && <DocumentPoster project={project} />
}

function DocumentPoster({ project }: { project: Project }) {
  const poster = useDocumentPoster(project)
  return poster && <BlobPicture blob={poster} className={PICTURE} />
}
