import { HeadMovedDialog } from '../../features/clip-documents/index.ts'
import { useLive } from '../../foundation/live-value/index.ts'
import { versionQuestions } from './version-questions.ts'

/** Asks which version counts, for any clip of the collection. Closing it keeps the copy. */
export function ClipVersionDialog({ collectionId }: { collectionId: string }) {
  const questions = useLive(versionQuestions)
  const question = questions.find(({ project }) => project.collectionId === collectionId)
  return (
    <HeadMovedDialog
      open={question !== undefined}
      onKeepMine={() => question?.keepMine()}
      onLoadLatest={() => question?.loadLatest()}
      onDismiss={() => question && versionQuestions.close(question.project.projectId)}
    />
  )
}
