import { createHash, randomBytes } from 'node:crypto'

import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { textIn } from '../server/fields.ts'
import { readFields, type ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { UserRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { readAccessToken, signAccessToken } from './access-token.ts'

export type Authentication = {
  /** A one-time code that signs the desktop application in as this user. */
  createHandoffCode: (userId: string) => string
  /** From now on every access token handed out so far is refused. */
  expireAccessTokens: () => void
  /** The route with the check of its caller in front. */
  guard: (route: UserRoute) => Route
  routes: Route[]
}

type RefreshToken = {
  id: string
  userId: string
  /** The token that this one replaced. */
  previous?: string
}
type Grant = Pick<RefreshToken, 'userId' | 'previous'>
type Handoff = { id: string; userId: string; expiresAt: number }

const ACCESS_LIFETIME_S = 15 * 60
const HANDOFF_LIFETIME_MS = 5 * 60_000

export function createAuthentication(
  store: RecordStore,
  {
    secret,
    now,
    isKnownUser,
  }: { secret: string; now: () => number; isKnownUser: (userId: string) => boolean },
): Authentication {
  const refreshTokens = store.table<RefreshToken>('refreshTokens')
  const generations = store.table<{ generation: number }>('tokenGenerations')
  const handoffs = store.table<Handoff>('handoffs')

  const generation = (): number => generations.get('access')?.generation ?? 0
  const seconds = (): number => Math.floor(now() / 1_000)

  const createSession = ({ userId, previous }: Grant) => {
    const refreshToken = randomText()
    const id = digestOf(refreshToken)
    refreshTokens.put(id, { id, userId, previous })
    const iat = seconds()
    const claims = { sub: userId, iat, exp: iat + ACCESS_LIFETIME_S, generation: generation() }
    return {
      t: randomText(),
      session: { accessToken: signAccessToken(claims, secret), refreshToken },
    }
  }

  const removeExpiredHandoffs = (): void => {
    for (const { id, expiresAt } of handoffs.all()) if (expiresAt <= now()) handoffs.remove(id)
  }

  const redeemHandoff = (code: string): Grant | undefined => {
    removeExpiredHandoffs()
    const handoff = handoffs.get(digestOf(code))
    if (handoff) handoffs.remove(handoff.id)
    return handoff && { userId: handoff.userId }
  }

  /**
   * A token works until its successor is used: an application that ends while it renews its session
   * never hears of the new one.
   */
  const redeemRefreshToken = (token: string): Grant | undefined => {
    const kept = refreshTokens.get(digestOf(token))
    if (kept?.previous) refreshTokens.remove(kept.previous)
    return kept && { userId: kept.userId, previous: kept.id }
  }

  const endSession = (refreshToken: string): void => {
    const kept = refreshTokens.get(digestOf(refreshToken))
    if (kept?.previous) refreshTokens.remove(kept.previous)
    if (kept) refreshTokens.remove(kept.id)
  }

  /** Google's identity tokens can't be checked here, so that grant is always refused. */
  const redeem = (grantType: string, code: string): Grant | undefined => {
    if (grantType === 'MEDIA_HANDOFF') return redeemHandoff(code)
    if (grantType === 'REFRESH_TOKEN') return redeemRefreshToken(code)
    return undefined
  }

  const userOf = ({ headers }: ServiceRequest): string => {
    const token = headers.authorization?.match(/^Bearer (.+)$/)?.[1] ?? ''
    const claims = readAccessToken(token, secret)
    const isCurrent = claims && claims.exp > seconds() && claims.generation === generation()
    if (!isCurrent || !isKnownUser(claims.sub)) throw new Refusal(401, 'UnauthorizedException')
    return claims.sub
  }

  return {
    createHandoffCode: (userId) => {
      const code = randomText()
      const id = digestOf(code)
      handoffs.put(id, { id, userId, expiresAt: now() + HANDOFF_LIFETIME_MS })
      return code
    },
    expireAccessTokens: () => void generations.put('access', { generation: generation() + 1 }),
    guard: ({ method, path, answer }) => ({
      method,
      path: `/api/${path}`,
      answer: (request) => answer(Object.assign(request, { userId: userOf(request) })),
    }),
    routes: [
      {
        method: 'POST',
        path: '/api/authentication/token',
        answer: async (request) => {
          const fields = await readFields(request)
          const grant = redeem(textIn(fields, 'grantType'), textIn(fields, 'code'))
          if (!grant) throw new Refusal(401, 'InvalidGrantException')
          return json(createSession(grant))
        },
      },
      {
        method: 'POST',
        path: '/api/authentication/logout',
        answer: async (request) => {
          endSession(textIn(await readFields(request), 'token'))
          return NO_CONTENT
        },
      },
    ],
  }
}

const randomText = (): string => randomBytes(24).toString('base64url')

const digestOf = (token: string): string => createHash('sha256').update(token).digest('hex')
