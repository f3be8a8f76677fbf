import type { EditorDocument } from '@kavrix/editor-document'

import type { MediaRecord, Project } from '../../../foundation/api/index.ts'
import { hookTextRef, replaceHookTextIfHigh, textHookRef } from '../../hook/index.ts'
import { detectedFacesIn, useDetections } from '../detections.ts'
import { frameNewMoments } from './frame-new-moments.ts'

type Step = (before: EditorDocument, after: EditorDocument) => EditorDocument

/** Frames what an edit takes in from outside a clip. Only those narrower than a wide video need it. */
export function useNewMomentFraming(
  project: Pick<Project, 'projectId' | 'hook'> | undefined,
  source: MediaRecord | null | undefined,
): Step {
  const files = useDetections(project?.projectId ?? '')
  return (before, after) => {
    const { width, height } = after.project.display
    const sourceAspect = (source?.width ?? 0) / (source?.height || 1)
    if (!project || !source || sourceAspect <= 1 || width / height >= sourceAspect) return after
    const detected = detectedFacesIn(files, source.mediaId)
    if (!detected) return after
    const framed = frameNewMoments(before, after, { detected, sourceAspect })
    // Without layouts, a headline has nothing new to keep clear of.
    if (framed === after || width >= height) return framed
    return replaceHookTextIfHigh(before, framed, hookTextRef(framed, textHookRef(project)))
  }
}
