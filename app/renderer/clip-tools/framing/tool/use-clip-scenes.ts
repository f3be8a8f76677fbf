import type { EditorDocument } from '@kavrix/editor-document'
import { faceDetectionsSchema } from '@kavrix/service-records'
import { useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'

import { clipQueryKeys } from '../../../features/clip-documents/index.ts'
import { useDomain } from '../../../foundation/api/index.ts'
import { peopleScenesFromDocument } from '../edits/index.ts'
import { type DetectedFaces, detectedFacesOf } from '../faces/index.ts'
import { facesPerScene, type SceneFraming, type SourceSpan } from '../scenes/index.ts'
import { type SceneClip, sceneSpanOf } from '../source/index.ts'

const DETECTIONS_STALE_MS = 1_800_000

/** A detection file that is missing, unreadable or damaged counts as none. */
function useDetections(projectId: string, mediaId: string): DetectedFaces | undefined {
  const { domain } = useDomain()
  const { data } = useQuery({
    queryKey: clipQueryKeys.detections(projectId),
    queryFn: () => domain.getProjectDetectionsContext().forProject(projectId),
    staleTime: DETECTIONS_STALE_MS,
  })
  const file = data?.find((entry) => entry.mediaId === mediaId)?.detections
  return useMemo(() => {
    const parsed = faceDetectionsSchema.safeParse(file)
    return parsed.success ? detectedFacesOf(parsed.data) : undefined
  }, [file])
}

/** Who is seen in each scene. */
export function useClipScenes(
  projectId: string,
  mediaId: string,
  clips: readonly SceneClip[],
  headDocument: EditorDocument,
): SceneFraming[] {
  const detected = useDetections(projectId, mediaId)
  // Later heads hold this tool's own layouts, whose cells say nothing about people.
  const [opened] = useState(headDocument)
  // Every move of a drag gives a new document, but the same spans.
  const spansText = JSON.stringify(clips.map(sceneSpanOf))
  return useMemo(() => {
    const spans = JSON.parse(spansText) as SourceSpan[]
    return detected ? facesPerScene(spans, detected) : peopleScenesFromDocument(opened, spans)
  }, [spansText, detected, opened])
}
