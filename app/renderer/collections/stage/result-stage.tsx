/*
 * Chooses how a result is shown and hands the shared frame props to the player for it. An edited
 * result without a video plays its render for advanced users; other results without a video play
 * their project's document. Results with a video, and those still generating or failed, go to the
 * player at the end of the file. What remains has neither video nor project and gets a notice.
 */
import { LastKnownPicture } from '../../clip-tools/posters/index.ts'
import { useClipsStudio } from '../../clip-tools/studio/index.ts'
import {
  PlayerControls,
  PlayerErrorFrame,
  PlayerSpinner,
  StudioPlayer,
} from '../../clip-tools/studio/player/index.ts'
import { isEditedResult, resultProjectId } from '../../features/collection-results/index.ts'
import { ProjectDocumentPlayer } from './project-document-player.tsx'
import { RenderedResultPlayer } from './rendered-result-player.tsx'
import { ResultPicture } from './result-picture.tsx'
import {
  ControlsRoom,
  FailureNotice,
  NotExportedNotice,
  PreparingNotice,
} from './stage-notices.tsx'
import type { StageProps } from './stage-props.ts'
import { useResultPlayback } from './use-result-playback.ts'

/** Plays a result from its render, from its document or from its own video, or says why it cannot. */
export function ResultStage({ editorHref, ...frame }: StageProps) {
  const studio = useClipsStudio()
  const { result } = frame
  // False for generating and failed results even when they have no address, so that they reach the
  // player with the notices for those states.
  const lacksVideo =
    !result.videoUrl && result.status !== 'generating' && result.status !== 'failed'
  // Null unless the result is edited and lacks a video, so the two checks below need not repeat
  // that.
  const editedProjectId = lacksVideo && isEditedResult(result) ? resultProjectId(result) : null
  if (editedProjectId && studio?.isAdvanced) {
    // Only an element so far: the document is not read unless the render player returns it.
    const unrendered = (
      <ProjectDocumentPlayer {...frame} editorHref={editorHref} projectId={editedProjectId} />
    )
    return (
      <RenderedResultPlayer
        key={editedProjectId}
        {...frame}
        projectId={editedProjectId}
        unrendered={unrendered}
      />
    )
  }
  // Waits without a retry until the edit level is known, so the document player is not mounted
  // only to be swapped for the render.
  if (editedProjectId && studio?.isEditLevelPending) return <PlayerErrorFrame {...frame} />
  if (lacksVideo && result.projectId) {
    return <ProjectDocumentPlayer {...frame} editorHref={editorHref} projectId={result.projectId} />
  }
  if (!lacksVideo) return <OwnVideoPlayer {...frame} />
  return (
    <StudioPlayer {...frame} controls={<ControlsRoom />}>
      <LastKnownPicture result={result} />
      <NotExportedNotice editorHref={editorHref} />
    </StudioPlayer>
  )
}

function OwnVideoPlayer(frame: Omit<StageProps, 'editorHref'>) {
  const { status, range, thumbnailUrl } = frame.result
  // A failed result never plays, even if it has an address.
  const videoUrl = status === 'failed' ? null : frame.result.videoUrl
  const playback = useResultPlayback(videoUrl, range)
  // Two kinds of failure share one notice, but only a playback error gets a retry, since reloading
  // the element cannot mend a failed result.
  const hasFailed = status === 'failed' || playback.hasError
  const isPreparing = status === 'generating'
  return (
    <StudioPlayer
      {...frame}
      frameRef={playback.frameRef}
      controls={
        videoUrl ? (
          <PlayerControls playback={playback} sound={playback} isCompact={frame.isCompact} />
        ) : (
          <ControlsRoom />
        )
      }
    >
      <ResultPicture
        playback={playback}
        videoUrl={videoUrl}
        thumbnailUrl={thumbnailUrl}
        fit="object-cover"
      />
      {playback.isLoading && !hasFailed && !isPreparing && <PlayerSpinner />}
      {isPreparing && !hasFailed && <PreparingNotice />}
      {hasFailed && (
        <FailureNotice of="error" onRetry={playback.hasError ? playback.reload : undefined} />
      )}
    </StudioPlayer>
  )
}
