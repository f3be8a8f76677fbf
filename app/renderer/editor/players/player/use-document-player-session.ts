import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { missingMediaUsesOf } from '@kavrix/engine/preview'
import type { EngineErrorReporter } from '@kavrix/engine/session'
import { useEffect, useState } from 'react'

import { toError } from '../../../foundation/error-reporting/index.ts'
import { type PreviewTrace, warnMissingMedia } from '../../session/index.ts'
import { createDocumentPlayer, type DocumentPlayer } from './create-document-player.ts'
import { reportPlayerFailure } from './player-controls.ts'

type SessionInputs = {
  reporter: EngineErrorReporter
  trace: PreviewTrace
  snapshot: CompositionSnapshot | undefined
  canvas: HTMLCanvasElement | null
}

type Start = Pick<SessionInputs, 'reporter' | 'trace'> & {
  session?: DocumentPlayer
  startFailure?: string
}

function startPlayer(reporter: EngineErrorReporter, trace: PreviewTrace): Start {
  try {
    return { reporter, trace, session: createDocumentPlayer(reporter, trace) }
  } catch (error) {
    reporter.previewFailure(error)
    return { reporter, trace, startFailure: toError(error).message }
  }
}

function show(
  session: DocumentPlayer,
  snapshot: CompositionSnapshot,
  reporter: EngineErrorReporter,
) {
  if (session.show(snapshot)) reportPlayerFailure(session.preview.seek(0))
  try {
    warnMissingMedia(missingMediaUsesOf(snapshot), reporter)
  } catch {
    // The next pass fails for the same reason, and that is shown in the player.
  }
}

export function useDocumentPlayerSession({ reporter, trace, snapshot, canvas }: SessionInputs) {
  const [start, setStart] = useState<Start>()
  const isCurrent = start?.reporter === reporter && start.trace === trace
  const session = isCurrent ? start.session : undefined

  useEffect(() => {
    const started = startPlayer(reporter, trace)
    // oxlint-disable-next-line react/set-state-in-effect -- the player lives as long as the effect
    setStart(started)
    return () => started.session?.dispose()
  }, [reporter, trace])

  useEffect(() => {
    if (session && snapshot) show(session, snapshot, reporter)
  }, [session, snapshot, reporter])

  const isShowing = snapshot !== undefined
  useEffect(() => {
    if (!session || !canvas || !isShowing) return undefined
    session.preview.setOutput(canvas)
    return () => session.preview.setOutput(null)
  }, [session, canvas, isShowing])

  return { session, startFailure: isCurrent ? start.startFailure : undefined }
}
