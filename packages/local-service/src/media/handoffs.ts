import { randomBytes, randomUUID } from 'node:crypto'

import { json, NO_CONTENT } from '../server/answer.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'

const LIFETIME_MS = 10 * 60_000

/** Hand-offs name what another device sends; the uploads carry their ids. */
export const createHandoffRoutes = (now: () => number): UserRoute[] => [
  userRoute('POST', 'media/handoffs', () =>
    json({
      handoffId: randomUUID(),
      code: randomBytes(4).toString('hex').toUpperCase(),
      expiresAt: new Date(now() + LIFETIME_MS).toISOString(),
    }),
  ),
  userRoute('DELETE', 'media/handoffs/:handoffId', () => NO_CONTENT),
]
