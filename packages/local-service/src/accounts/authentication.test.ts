import { tokenAnswerSchema, userViewSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { startTestService } from '../testing/test-service.ts'

const refreshTokenIn = async (answer: Response): Promise<string> =>
  tokenAnswerSchema.parse(await answer.json()).session.refreshToken

test('a hand-off code works once, a refresh token until its successor is used', async () => {
  await using service = await startTestService()
  const code = await service.handoffCode('a@b.test')
  const signedIn = await service.token('MEDIA_HANDOFF', code)
  expect((await service.token('MEDIA_HANDOFF', code)).status).toBe(401)

  const renewed = async (token: string) =>
    refreshTokenIn(await service.token('REFRESH_TOKEN', token))
  const first = await refreshTokenIn(signedIn)
  await renewed(first)
  const second = await renewed(first)
  const third = await renewed(second)
  expect((await service.token('REFRESH_TOKEN', first)).status).toBe(401)

  const logout = { method: 'POST', body: JSON.stringify({ token: third }) }
  await fetch(`${service.address}/api/authentication/logout`, logout)
  expect((await service.token('REFRESH_TOKEN', third)).status).toBe(401)
  expect((await service.token('REFRESH_TOKEN', second)).status).toBe(401)
})

test('an identity token that nobody can check signs nobody in', async () => {
  await using service = await startTestService()
  expect((await service.token('AUTHORIZATION_CODE', 'x.y.z')).status).toBe(401)
})

test('expired, forged and deleted users’ tokens are refused', async () => {
  await using service = await startTestService()
  const client = await service.signIn()

  const [header, , signature] = client.accessToken.split('.')
  const claims = JSON.stringify({ sub: client.userId, exp: 9_999_999_999, generation: 0 })
  const forged = [header, Buffer.from(claims).toString('base64url'), signature].join('.')
  const headers = { authorization: `Bearer ${forged}` }
  expect((await fetch(`${service.address}/api/users/me`, { headers })).status).toBe(401)

  await service.control('expire-tokens')
  expect(await client.outcome('GET', 'users/me')).toBe('401 UnauthorizedException')

  const renewed = await service.signIn()
  expect(await renewed.outcome('PATCH', 'users/me/preferences', { language: 'fr' })).toBe('204')
  expect(await renewed.outcome('DELETE', 'users/me')).toBe('204')
  expect(await renewed.outcome('GET', 'users/me')).toBe('401 UnauthorizedException')
  const { preferences } = await (await service.signIn()).ask(userViewSchema, 'GET', 'users/me')
  expect(preferences).toBeNull()
})
