import type { EditorDocument, MediaReference } from '@kavrix/editor-document'
import { type EngineErrorReporter, openProjectMedia } from '@kavrix/engine/session'
import { useEffect, useMemo, useState } from 'react'

import type { MediaUrlResolver } from '../../media-resolution/index.ts'
import { logMediaFailures } from '../../session/index.ts'
import { keepMediaOpen, type MediaOutcome } from './keep-media-open.ts'

export function useOpenedDocumentMedia(
  { media }: EditorDocument,
  resolver: MediaUrlResolver,
  reporter: EngineErrorReporter,
) {
  // A new document with an equal list keeps what is open.
  const key = useMemo(() => JSON.stringify(media), [media])
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<MediaOutcome & { key: string; attempt: number }>()

  useEffect(() => {
    const references = JSON.parse(key) as MediaReference[]
    reporter.addMedia(references)
    return keepMediaOpen({
      references,
      resolver,
      openMedia: openProjectMedia,
      onFailures: (failures) => logMediaFailures(failures, reporter),
      onOutcome: (outcome) => setState({ ...outcome, key, attempt }),
    })
  }, [key, attempt, resolver, reporter])

  const { opened, failure }: MediaOutcome =
    state?.key === key && state.attempt === attempt ? state : {}
  return { opened, failure, retry: () => setAttempt((count) => count + 1) }
}
