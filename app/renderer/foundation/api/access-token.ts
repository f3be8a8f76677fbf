type Claims = { sub?: unknown; iat?: unknown; exp?: unknown }

/** Renewed after this part of its life, a token never ends on the way to the service. */
const USED_LIFE = 0.9

let newest: { accessToken: string; renewAt: number } | undefined

/** What an access token says of itself; nothing when only the service can read it. */
export function claimsOf(accessToken: string): Claims {
  try {
    const claims = (accessToken.split('.')[1] ?? '').replaceAll('-', '+').replaceAll('_', '/')
    return { ...JSON.parse(atob(claims)) }
  } catch {
    return {}
  }
}

/** Counts the life of a token from its arrival, since this computer's clock may be wrong. */
export function noteArrival(accessToken: string, now = Date.now()): void {
  const { iat, exp } = claimsOf(accessToken)
  const lifeMs = (Number(exp) - Number(iat)) * 1_000
  newest = { accessToken, renewAt: now + lifeMs * USED_LIFE }
}

/** Never true of a token that does not tell when it ends. */
export function isDueForRenewal(accessToken: string, now = Date.now()): boolean {
  if (newest?.accessToken === accessToken) return now >= newest.renewAt
  // When a token of an earlier start arrived is not known.
  return now >= Number(claimsOf(accessToken).exp) * 1_000
}
