import { z } from 'zod/mini'

const nonEmptyText = z.string().check(z.minLength(1))

/** The answer of the authentication endpoint "token". */
export const tokenAnswerSchema = z.object({
  t: nonEmptyText,
  session: z.object({ accessToken: nonEmptyText, refreshToken: nonEmptyText }),
})

export const GRANT_TYPES = ['AUTHORIZATION_CODE', 'MEDIA_HANDOFF', 'REFRESH_TOKEN'] as const
export type GrantType = (typeof GRANT_TYPES)[number]

export type TokenRequest = { clientId: string; grantType: GrantType; code: string }

export type Session = { t: string; accessToken: string; refreshToken: string }
