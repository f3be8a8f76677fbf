/*
 * Plays a result from the document of its project's head revision. The outer component loads the
 * project and the inner one its document, so the document hook runs only once there is a project
 * to ask about. While either is absent the error frame stands in, and it gets a retry only after a
 * failure.
 */
import { LastKnownPicture } from '../../clip-tools/posters/index.ts'
import { ClipDocumentPlayer } from '../../clip-tools/studio/canvas/index.ts'
import { PlayerErrorFrame, StudioPlayer } from '../../clip-tools/studio/player/index.ts'
import {
  OlderEditorProjectError,
  useHeadClipDocument,
  useProjectQuery,
} from '../../features/clip-documents/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { ControlsRoom, NotExportedNotice } from './stage-notices.tsx'
import type { StageProps } from './stage-props.ts'

export function ProjectDocumentPlayer({
  projectId,
  editorHref,
  ...frame
}: StageProps & { projectId: string }) {
  const { data: project, isError, refetch } = useProjectQuery(projectId)
  // Tests the data rather than the error, so a project already loaded stays on screen when a later
  // refetch fails.
  if (!project)
    return <PlayerErrorFrame {...frame} onRetry={isError ? () => void refetch() : undefined} />
  // The key remounts the player for another project, so no document kept from the previous one can
  // show through.
  return <HeadDocumentPlayer key={projectId} {...frame} project={project} editorHref={editorHref} />
}

function HeadDocumentPlayer({ project, editorHref, ...stage }: StageProps & { project: Project }) {
  const { data, error, refetch } = useHeadClipDocument(project, project.headRevision, {
    keepsPreviousRevision: true,
  })
  const frame = { ...stage, display: project }
  if (data)
    return (
      <ClipDocumentPlayer
        {...frame}
        project={project}
        editorHref={editorHref}
        editorDocument={data}
      />
    )
  // Reading such a document again would give the same error, so the way out is the editor and not
  // a retry.
  if (error instanceof OlderEditorProjectError) {
    return (
      <StudioPlayer {...frame} controls={<ControlsRoom />}>
        <LastKnownPicture result={frame.result} />
        <NotExportedNotice editorHref={editorHref} />
      </StudioPlayer>
    )
  }
  return <PlayerErrorFrame {...frame} onRetry={error ? () => void refetch() : undefined} />
}
