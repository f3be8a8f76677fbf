/*
 * Fetches a project's face detections and arranges those of one media file for reading by frame.
 * The query holds the raw records; validation and arranging happen on first use and are remembered
 * per record.
 */
import { type DetectionSet, faceDetectionsSchema } from '@kavrix/service-records'
import { useQuery } from '@tanstack/react-query'

import { clipQueryKeys } from '../../features/clip-documents/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { SILENT_QUERY } from '../silent-query.ts'
import { type DetectedFaces, detectedFacesOf } from './faces/index.ts'

const DETECTIONS_STALE_MS = 1_800_000

export function useDetections(projectId: string) {
  const { domain } = useDomain()
  return useQuery({
    queryKey: clipQueryKeys.detections(projectId),
    queryFn: () => domain.getProjectDetectionsContext().forProject(projectId),
    enabled: projectId !== '',
    ...SILENT_QUERY,
    staleTime: DETECTIONS_STALE_MS,
  }).data
}

/**
 * Keyed by the record object, so an entry can go once the record is no longer held. A record that
 * fails validation is stored as undefined, hence the test with has: asking get would parse it
 * again each time.
 */
const arranged = new WeakMap<DetectionSet, DetectedFaces | undefined>()

/** A detection file that is missing, unreadable or damaged counts as none. */
export function detectedFacesIn(
  files: readonly DetectionSet[] | undefined,
  mediaId: string,
): DetectedFaces | undefined {
  const file = files?.find((entry) => entry.mediaId === mediaId)
  if (!file) return undefined
  // Of a long video it holds tens of thousands of faces.
  if (!arranged.has(file)) {
    const { data } = faceDetectionsSchema.safeParse(file.detections)
    arranged.set(file, data && detectedFacesOf(data))
  }
  return arranged.get(file)
}
