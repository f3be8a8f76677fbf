import { json } from '../server/answer.ts'
import { numbersIn, textsIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import { DOCUMENT_BUCKET, type Storage } from '../storage/storage.ts'

/** Where the editor leaves the traces of its sessions. */
export const createEditorTraceRoutes = (storage: Storage): UserRoute[] => [
  userRoute('POST', 'engine-sessions/:sessionId/upload-urls', async (request) => {
    const { userId, params, addresses } = request
    const fields = await readFields(request)
    const pieces = 'pieces' in fields ? numbersIn(fields, 'pieces') : []
    const targetOf = (name: string) => {
      const path = `${DOCUMENT_BUCKET}/traces/${userId}/${params.sessionId}/${name}`
      return storage.documentTarget(addresses, path)
    }
    const snapshots = 'snapshots' in fields ? textsIn(fields, 'snapshots') : []
    return json({
      expiresAt: targetOf('session').expiresAt,
      pieces: pieces.map((n) => ({ n, ...targetOf(`piece-${n}.gz`) })),
      snapshots: snapshots.map((hash) => ({ projectHash: hash, ...targetOf(`${hash}.json.gz`) })),
    })
  }),
]
