import { type DetectionSet, faceDetectionsSchema } from '@kavrix/service-records'
import { useQuery } from '@tanstack/react-query'

import { clipQueryKeys } from '../../features/clip-documents/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { type DetectedFaces, detectedFacesOf } from './faces/index.ts'

const DETECTIONS_STALE_MS = 1_800_000

export function useDetectionFiles(projectId: string) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: clipQueryKeys.detections(projectId),
    queryFn: () => domain.getProjectDetectionsContext().forProject(projectId),
    enabled: projectId !== '',
    staleTime: DETECTIONS_STALE_MS,
  }).data
}

/** A detection file that is missing, unreadable or damaged counts as none. */
export function detectedFacesIn(
  files: readonly DetectionSet[] | undefined,
  mediaId: string,
): DetectedFaces | undefined {
  const file = files?.find((entry) => entry.mediaId === mediaId)?.detections
  const parsed = faceDetectionsSchema.safeParse(file)
  return parsed.success ? detectedFacesOf(parsed.data) : undefined
}
