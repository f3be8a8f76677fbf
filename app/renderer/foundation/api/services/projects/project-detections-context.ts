import type { DetectionSet, SignedDetections } from '@kavrix/service-records'

import type { ApiTransport } from '../../api-transport.ts'
import { path } from '../path.ts'
import { answerOnRefusal, isNotFound } from '../refusals.ts'
import { DetectionsUnreadableError } from './project-errors.ts'
import { readDocument } from './storage-documents.ts'

export function createProjectDetectionsContext({ http }: Pick<ApiTransport, 'http'>) {
  const context = {
    signedFor: (projectId: string): Promise<SignedDetections[]> =>
      http
        .get<{ detections: SignedDetections[] }>(path`projects/${projectId}/detections`)
        .then(({ data }) => data.detections)
        .catch(answerOnRefusal(isNotFound, [])),

    async forProject(projectId: string): Promise<DetectionSet[]> {
      const signed = await context.signedFor(projectId)
      return Promise.all(
        signed.map(async ({ mediaId, contentHash, url }) => ({
          mediaId,
          contentHash,
          detections: await readDocument(
            url,
            (status, cause) => new DetectionsUnreadableError(mediaId, status, cause),
          ),
        })),
      )
    },
  }
  return context
}
