/*
 * Joins the document, the playback and the source frames into what the framing tool shows. The
 * draft of a canvas drag reaches the layout choices for display, while the clips and the display
 * aspect come from the shown document. Edits go back through the clip document's change function,
 * together with an adjustment of the hook text.
 */
import type { EditorDocument, EditorDocumentStore } from '@kavrix/editor-document'
import { useSyncExternalStore } from 'react'

import type { Project } from '../../foundation/api/index.ts'
import { useClipDocument } from '../document/index.ts'
import { sceneTrackClips, useSourceFrameReader } from '../framing/source/index.ts'
import { hookTextRef, replaceHookTextIfHigh, textHookRef } from '../hook/index.ts'
import { useClipsStudio } from '../studio/index.ts'
import { useAgentRevisionDocument } from './use-agent-revision-document.ts'
import { useClipScenes } from './use-clip-scenes.ts'
import { useFramingPlayback } from './use-framing-playback.ts'
import { useLayoutChoices } from './use-layout-choices.ts'

export type FramingSource = { mediaId: string; url: string; aspect: number }

/**
 * Subscribes to nothing. Being a constant, it does not make React subscribe again on each render.
 */
const NEVER_CHANGING = () => () => {}

/** While something is dragged on the player's canvas, the document as it would become. */
function useDraftedDocument(shown: EditorDocument, canvas?: EditorDocumentStore | null) {
  const draft = useSyncExternalStore(canvas?.subscribeDraft ?? NEVER_CHANGING, () =>
    canvas?.getDraft(),
  )
  // The draft replaces only the project; the other fields stay those of the shown document.
  return draft ? { ...shown, project: draft } : shown
}

export function useFramingTool(project: Project, document: EditorDocument, source: FramingSource) {
  const studio = useClipsStudio()
  const playback = useFramingPlayback(studio?.playback)
  const { shown, change } = useClipDocument(project, document)
  const clips = sceneTrackClips(shown)

  const choices = useLayoutChoices({
    document: useDraftedDocument(shown, studio?.canvasDraft),
    agentDocument: useAgentRevisionDocument(project),
    scenes: useClipScenes(project.projectId, source.mediaId, clips, document),
    clips,
    playback,
    sourceAspect: source.aspect,
    change: (edit) =>
      change((before) => {
        const after = edit(before)
        // An edit that returns the very object it got has changed nothing, so the hook text is
        // left alone too.
        if (after === before) return before
        return replaceHookTextIfHigh(before, after, hookTextRef(after, textHookRef(project)))
      }),
  })
  const { width, height } = shown.project.display
  const live = useSourceFrameReader(source.url, clips, playback)
  return { choices, live, displayAspect: width / height }
}
