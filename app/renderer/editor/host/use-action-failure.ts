import { SaveNotAppliedError } from '@kavrix/editor-document/drafts'
import { isPreviewInterruption } from '@kavrix/engine/playback'
import { isMissingMediaFailure } from '@kavrix/engine/preview'
import { useCallback, useState } from 'react'

import { isNetworkFailure } from '../../foundation/api/index.ts'

/** Stands for a request that got no answer, whose own text would mean nothing to the person. */
export const SERVICE_UNREACHABLE = 'service-unreachable'

/** Runs the person's actions and keeps the failure of the latest one. */
export function useActionFailure() {
  const [actionError, setActionError] = useState<string>()
  const run = useCallback((task: () => unknown): void => {
    setActionError(undefined)
    Promise.try(task).catch((error: unknown) => {
      if (isPreviewInterruption(error) || error instanceof SaveNotAppliedError) return
      // The preview goes on telling of it for as long as it shows that clip.
      if (isMissingMediaFailure(error)) return
      setActionError(isNetworkFailure(error) ? SERVICE_UNREACHABLE : String(error))
    })
  }, [])
  return { run, actionError, setActionError }
}
