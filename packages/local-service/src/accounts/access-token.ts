import { createHmac, timingSafeEqual } from 'node:crypto'

import { isFields } from '../server/fields.ts'
import { parseJson } from '../server/request.ts'

export type AccessClaims = {
  /** The user's id. */
  sub: string
  /** Seconds since 1970. */
  iat: number
  exp: number
  /** Tokens of an earlier generation no longer count. */
  generation: number
}

const HEADER = encoded({ alg: 'HS256', typ: 'JWT' })

export function signAccessToken(claims: AccessClaims, secret: string): string {
  const content = `${HEADER}.${encoded(claims)}`
  return `${content}.${signatureOf(content, secret).toString('base64url')}`
}

export function readAccessToken(token: string, secret: string): AccessClaims | undefined {
  const [header, claims = '', signature = ''] = token.split('.')
  const expected = signatureOf(`${header}.${claims}`, secret)
  const given = Buffer.from(signature, 'base64url')
  if (header !== HEADER || given.length !== expected.length) return undefined
  if (!timingSafeEqual(given, expected)) return undefined
  const value = parseJson(Buffer.from(claims, 'base64url').toString())
  return isFields(value) ? (value as AccessClaims) : undefined
}

function encoded(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url')
}

const signatureOf = (content: string, secret: string): Buffer =>
  createHmac('sha256', secret).update(content).digest()
