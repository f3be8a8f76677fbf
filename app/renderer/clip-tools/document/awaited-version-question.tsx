import { lazy, Suspense } from 'react'

import { useLive } from '../../foundation/live-value/index.ts'
import { versionQuestions } from './version-questions.ts'

const AwaitedVersionDialog = lazy(async () => ({
  default: (await import('./clip-version-dialog.tsx')).AwaitedVersionDialog,
}))

/** Whoever waits for a download or a post may have left the clip that it waits for. */
export function AwaitedVersionQuestion() {
  const isAsked = useLive(versionQuestions).some(({ isAwaited }) => isAwaited)
  return isAsked && <Suspense>{<AwaitedVersionDialog />}</Suspense>
}
