/** An access token that makes these claims; nobody has signed it. */
export function accessTokenOf(claims: object | null): string {
  return `header.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`
}
