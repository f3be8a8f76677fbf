/**
 * Builds the address at which Google asks for consent, from an endpoint and the facts of one
 * attempt. The challenge and the state go into the query; the code verifier stays out of it.
 */
export type GoogleConsent = {
  scopes: readonly string[]
  accessType: 'online' | 'offline'
  prompt?: 'select_account' | 'consent'
}

export type AuthorizationRequest = {
  clientId: string
  redirectUri: string
  codeChallenge: string
  state: string
  consent: GoogleConsent
}

export const authorizationUrlOf = (
  endpoint: string,
  { clientId, redirectUri, codeChallenge, state, consent }: AuthorizationRequest,
): string => {
  const url = new URL(endpoint)
  // Replaces a query that the endpoint already has. An undefined `prompt` spreads to nothing, so
  // the parameter is left out instead of being sent as the text 'undefined'.
  url.search = new URLSearchParams({
    client_id: clientId,
    redirect_uri: redirectUri,
    response_type: 'code',
    scope: consent.scopes.join(' '),
    code_challenge: codeChallenge,
    code_challenge_method: 'S256',
    state,
    access_type: consent.accessType,
    ...(consent.prompt && { prompt: consent.prompt }),
  }).toString()
  return url.href
}
