import { projectRenderSchema } from '@kavrix/service-records'

import { checkedBy } from '../../answer.ts'
import type { ApiTransport } from '../../api-transport.ts'
import { path } from '../path.ts'

export function createProjectRendersContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    request: (projectId: string, request: { revision: number; fps: number }) =>
      http.post(path`projects/${projectId}/renders`, request).then(checkedBy(projectRenderSchema)),

    get: (projectId: string, renderId: string) =>
      http
        .get(path`projects/${projectId}/renders/${renderId}`)
        .then(checkedBy(projectRenderSchema)),
  }
}
