import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo } from 'react'
import { useNavigate } from 'react-router'

import { useDocumentCanvas } from '../../../editor/players/canvas/index.ts'
import { type Project, useDomain } from '../../../foundation/api/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { useClipDocument } from '../../document/index.ts'
import type { PlayerFrameProps } from '../player/index.ts'
import { CanvasPlayer } from './canvas-player.tsx'
import { editorPanelHref } from './editor-panel-href.ts'
import { usePublishCanvasDraft, usePublishCanvasImport } from './studio-publications.ts'
import { useAgentHookPlacement } from './use-agent-hook-placement.ts'
import { useBrollSelectionFollow } from './use-broll-selection-follow.ts'

type ClipDocumentPlayerProps = PlayerFrameProps & {
  project: Project
  editorHref?: string | null
  editorDocument: EditorDocument
}

/** Plays a clip's document live, for the tools to act on. Key it by the project's id. */
export function ClipDocumentPlayer(props: ClipDocumentPlayerProps) {
  const { project, editorHref, editorDocument, ...frame } = props
  const { projectId } = project
  const { domain } = useDomain()
  const { user } = useUser()
  const navigate = useNavigate()
  const clip = useClipDocument(project, editorDocument)

  const onOpenPanel = useMemo(() => {
    if (!editorHref) return undefined
    return (tool: string, itemIds: readonly string[]) =>
      void navigate(editorPanelHref(editorHref, tool, itemIds), { viewTransition: true })
  }, [editorHref, navigate])

  const state = useDocumentCanvas({
    document: clip.shown,
    onChange: (changed) => clip.change(() => changed),
    onTyped: clip.keepTyped,
    resolveMediaPaths: useMemo(() => domain.getMediaContext().resolve, [domain]),
    projectId,
    user,
    onOpenPanel,
  })
  const { store, host } = state.canvas
  useAgentHookPlacement(project, editorDocument, clip)
  usePublishCanvasDraft(store)
  usePublishCanvasImport(projectId, host.media.import)
  useBrollSelectionFollow(host.selection, clip.shown)
  return <CanvasPlayer {...frame} state={state} />
}
