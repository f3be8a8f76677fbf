/*
 * Draws the open version questions through one shared dialog. Questions that a download or post
 * waits on go to a single dialog for all screens, and the others to the dialog of their
 * collection, so no question shows in both. The answers run the question's own callbacks, while
 * closing without an answer calls neither of them.
 */
import { endClipSaveWaits, HeadMovedDialog } from '../../features/clip-documents/index.ts'
import { useLive } from '../../foundation/live-value/index.ts'
import { type VersionQuestion, versionQuestions } from './version-questions.ts'

/** Asks which version counts, for any clip of the collection. Closing it keeps the copy. */
export function ClipVersionDialog({ collectionId }: { collectionId: string }) {
  // When several match, the one asked longest ago shows first, since a new or repeated question
  // goes to the end of the list.
  const question = useLive(versionQuestions).find(
    ({ project, isAwaited }) => project.collectionId === collectionId && !isAwaited,
  )
  return <VersionDialog question={question} />
}

/** Asks on every screen. Closing it ends the wait. */
export function AwaitedVersionDialog() {
  const question = useLive(versionQuestions).find(({ isAwaited }) => isAwaited)
  return <VersionDialog question={question} projectName={question?.project.title} />
}

type VersionDialogProps = { question: VersionQuestion | undefined; projectName?: string }

function VersionDialog({ question, projectName }: VersionDialogProps) {
  function dismiss({ project: { projectId } }: VersionQuestion): void {
    versionQuestions.close(projectId)
    endClipSaveWaits(projectId)
  }
  return (
    <HeadMovedDialog
      open={question !== undefined}
      projectName={projectName}
      onKeepMine={() => question?.keepMine()}
      onLoadLatest={() => question?.loadLatest()}
      onDismiss={() => question && dismiss(question)}
    />
  )
}
