import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo, useState } from 'react'

import { detectedFacesIn, useDetections } from '../framing/detections.ts'
import { peopleScenesFromDocument } from '../framing/edits/index.ts'
import { facesPerScene, type SceneFraming, type SourceSpan } from '../framing/scenes/index.ts'
import { type SceneClip, sceneSpanOf } from '../framing/source/index.ts'

/** Who is seen in each scene. */
export function useClipScenes(
  projectId: string,
  mediaId: string,
  clips: readonly SceneClip[],
  headDocument: EditorDocument,
): SceneFraming[] {
  const detected = detectedFacesIn(useDetections(projectId), mediaId)
  // Later heads hold this tool's own layouts, whose cells say nothing about people.
  const [opened] = useState(headDocument)
  // Every move of a drag gives a new document, but the same spans.
  const spansText = JSON.stringify(clips.map(sceneSpanOf))
  return useMemo(() => {
    const spans = JSON.parse(spansText) as SourceSpan[]
    return detected ? facesPerScene(spans, detected) : peopleScenesFromDocument(opened, spans)
  }, [spansText, detected, opened])
}
