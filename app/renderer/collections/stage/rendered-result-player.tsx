/*
 * Plays the latest available render of a project and explains the wait or the failure when there
 * is none to play. The project query gives the head revision, the render hook turns that into a
 * view of the newest render and the render to show, and the playback hook drives the video at that
 * render's address. A retry goes to whichever of these three steps failed.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { PlayerControls, StudioPlayer } from '../../clip-tools/studio/player/index.ts'
import { Spinner } from '../../design-system/index.ts'
import { useProjectQuery } from '../../features/clip-documents/index.ts'
import { useLatestRender } from '../../publishing/renders/index.ts'
import { ResultPicture } from './result-picture.tsx'
import { ControlsRoom, FailureNotice, RenderWaitingState } from './stage-notices.tsx'
import type { StageProps } from './stage-props.ts'
import { useResultPlayback } from './use-result-playback.ts'

type RenderedResultPlayerProps = Omit<StageProps, 'editorHref'> & {
  projectId: string
  /** Shown when the service lacks media: this computer may have them. */
  unrendered: ReactNode
}

/** Plays the service's render of the newest revision, and the one before it until that is ready. */
export function RenderedResultPlayer({
  projectId,
  unrendered,
  ...frame
}: RenderedResultPlayerProps) {
  const { t } = useTranslation('collection_v2')
  const { data: project, isLoadingError, refetch } = useProjectQuery(projectId)
  // The revision is null until the project has loaded.
  const { view, shownRender, ...render } = useLatestRender(projectId, project?.headRevision ?? null)
  const videoUrl = shownRender?.videoUrl ?? null
  const playback = useResultPlayback(videoUrl, null)
  // Any of the three failures takes the controls away and shows the notice, even if an earlier
  // render could be shown.
  const hasFailed = isLoadingError || view.kind === 'failed' || playback.hasError
  const plays = shownRender !== null && !hasFailed

  // Stands below the hooks because React needs them called in the same order on each render.
  if (view.kind === 'failed' && view.reason === 'media-unreadable') return unrendered

  // Goes by the earliest step that failed: without the project there is no revision to render, and
  // without a render there is no video to reload. If only the playback failed, the link is renewed
  // as well as the element reloaded.
  function retry(): void {
    if (isLoadingError) return void refetch()
    if (view.kind === 'failed') return render.retry()
    render.renewShownLink()
    playback.reload()
  }

  return (
    <StudioPlayer
      {...frame}
      frameRef={playback.frameRef}
      display={project}
      controls={
        plays ? (
          <PlayerControls playback={playback} sound={playback} isCompact={frame.isCompact} />
        ) : (
          <ControlsRoom />
        )
      }
    >
      <ResultPicture
        playback={playback}
        videoUrl={videoUrl}
        thumbnailUrl={frame.result.thumbnailUrl}
        fit="object-contain"
      />
      {plays && view.kind !== 'ready' && (
        <p
          role="status"
          className="absolute top-3 left-3 flex items-center gap-2 rounded-full bg-black/65 px-3 py-1.5 text-caption text-white"
        >
          <Spinner size="xs" />
          {t('player.render_updating')}
        </p>
      )}
      {!shownRender && !hasFailed && <RenderWaitingState view={view} />}
      {hasFailed && <FailureNotice of="render_failed" onRetry={retry} />}
    </StudioPlayer>
  )
}
