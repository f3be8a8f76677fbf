import type { EditorDocument, MediaReference } from '@kavrix/editor-document'
import type { ProjectMedia } from '@kavrix/engine'
import { type EngineErrorReporter, openProjectMedia } from '@kavrix/engine/session'
import { useEffect, useMemo, useState } from 'react'

import { toError } from '../../../foundation/error-reporting/index.ts'
import type { MediaUrlResolver } from '../../media-resolution/index.ts'
import { logMediaFailures } from '../../session/index.ts'

type Outcome = { opened?: ProjectMedia; failure?: string }

/** Opens the media, and again whenever their URLs must be renewed, until the result is called. */
function keepOpen(
  references: readonly MediaReference[],
  resolver: MediaUrlResolver,
  reporter: EngineErrorReporter,
  onOutcome: (outcome: Outcome) => void,
): () => void {
  const replaced = new AbortController()
  const { signal } = replaced
  let renewal: ReturnType<typeof setTimeout> | undefined

  async function open(): Promise<void> {
    try {
      const { resolve, refreshAt } = await resolver.resolveReferences(references)
      const opened = await openProjectMedia(references, resolve, { signal })
      signal.throwIfAborted()
      logMediaFailures(opened.errors, reporter)
      onOutcome({ opened })
      if (refreshAt === undefined) return
      // A longer delay overflows the timer, which then fires at once.
      renewal = setTimeout(open, Math.min(refreshAt - Date.now(), 2 ** 31 - 1))
    } catch (error) {
      if (!signal.aborted) onOutcome({ failure: toError(error).message })
    }
  }

  reporter.addMedia(references)
  void open()
  return () => {
    replaced.abort()
    clearTimeout(renewal)
  }
}

export function useOpenedDocumentMedia(
  { media }: EditorDocument,
  resolver: MediaUrlResolver,
  reporter: EngineErrorReporter,
) {
  // A new document with an equal list keeps what is open.
  const key = useMemo(() => JSON.stringify(media), [media])
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<Outcome & { key: string; attempt: number }>()

  useEffect(() => {
    const references = JSON.parse(key) as MediaReference[]
    return keepOpen(references, resolver, reporter, (outcome) =>
      setState({ ...outcome, key, attempt }),
    )
  }, [key, attempt, resolver, reporter])

  const { opened, failure }: Outcome = state?.key === key && state.attempt === attempt ? state : {}
  return { opened, failure, retry: () => setAttempt((count) => count + 1) }
}
