import {
  type Composition,
  compositionDurationTicks,
  type EditorDocument,
  secondsToTicks,
  ticksToSeconds,
} from '@kavrix/editor-document'
import { onTraceBreach } from '@kavrix/engine'
import type { CompositionSnapshot } from '@kavrix/engine/planning'
import { createEngineErrorReporter } from '@kavrix/engine/session'
import { useEffect, useMemo, useState } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'
import { usePlatformMediaStorage } from '../../../foundation/desktop-app/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { createPlayerMediaResolver, type ResolveMediaPaths } from '../../media-resolution/index.ts'
import type { PreviewTrace, ReportUser } from '../../session/index.ts'
import { type PlayerControls, usePlayerControls } from './player-controls.ts'
import { useDocumentPlayerSession } from './use-document-player-session.ts'
import { useOpenedDocumentMedia } from './use-opened-document-media.ts'

type PlayerInputs = {
  document: EditorDocument
  /** Drawn in place of the document's project, with the document's media. */
  shownProject?: Composition
  /** Another function opens the media anew. */
  resolveMedia: ResolveMediaPaths
  projectId?: string
  user?: Partial<ReportUser> | null
}

export type DocumentPlayerState = PlayerControls & {
  setCanvas: (canvas: HTMLCanvasElement | null) => void
  size: { width: number; height: number }
  /** The ids of the media that did not open. */
  missingMedia: readonly string[]
  snapshot: CompositionSnapshot | undefined
  retry: () => void
}

function usePlayerErrorReporter({ projectId, user }: PlayerInputs) {
  const { id, email } = user ?? {}
  const reporter = useMemo(
    () =>
      createEngineErrorReporter({
        send: reportError,
        projectId,
        user: () => (id && email ? { id, email } : undefined),
        media: [],
      }),
    [projectId, id, email],
  )
  useEffect(() => onTraceBreach(reporter.breach), [reporter])
  return reporter
}

/** Plays a saved document, read-only. */
export function useDocumentPlayer(inputs: PlayerInputs): DocumentPlayerState {
  const { document, shownProject: project = document.project, resolveMedia, projectId } = inputs
  const { domain } = useDomain()
  const [canvas, setCanvas] = useState<HTMLCanvasElement | null>(null)
  const storage = usePlatformMediaStorage()
  const resolver = useMemo(
    () => createPlayerMediaResolver(resolveMedia, storage),
    [resolveMedia, storage],
  )
  const reporter = usePlayerErrorReporter(inputs)
  const trace = useMemo(
    (): PreviewTrace => ({ domain, surface: 'document-player', projectId }),
    [domain, projectId],
  )
  const { opened, failure, retry } = useOpenedDocumentMedia(document, resolver, reporter)
  const snapshot = useMemo(
    () => opened && { project, media: opened.media, missingMedia: opened.missingMedia },
    [opened, project],
  )
  const { session, startFailure } = useDocumentPlayerSession({ reporter, trace, snapshot, canvas })
  const controls = usePlayerControls(
    session && snapshot && { ...session.preview, playback: session.playback },
    ticksToSeconds(compositionDurationTicks(project)),
    startFailure ?? failure,
  )
  return {
    ...controls,
    setCanvas,
    size: project.display,
    missingMedia: [...(opened?.missingMedia.keys() ?? [])],
    snapshot,
    retry() {
      // A failure of the preview stands until the next command, one of a file until the next seek.
      const { playback } = session ?? {}
      playback?.setPosition(secondsToTicks(playback.getObservation().time), false)
      retry()
    },
  }
}
