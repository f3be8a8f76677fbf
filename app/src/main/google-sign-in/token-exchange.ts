/*
 * Trades an authorization code for an identity token at the token endpoint. A request that gets no
 * full answer is a 'network' failure, and an answer without a usable token is 'google-refused'. An
 * abort passes through with its own reason.
 */
import { z } from 'zod'

import { GoogleSignInError } from './google-sign-in-error.ts'

export type TokenExchange = {
  code: string
  codeVerifier: string
  clientId: string
  clientSecret: string
  redirectUri: string
  signal: AbortSignal
}

const tokenAnswerSchema = z.object({ id_token: z.string().min(1) })

/**
 * Gives undefined for text that is not JSON, so a 502 with 'Bad gateway' ends as a refusal with
 * its status and not as a network failure.
 */
const jsonOf = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

const sendToTokenEndpoint = async (
  endpoint: string,
  { code, codeVerifier, clientId, clientSecret, redirectUri, signal }: TokenExchange,
): Promise<{ response: Response; body: unknown }> => {
  try {
    const response = await fetch(endpoint, {
      method: 'POST',
      body: new URLSearchParams({
        grant_type: 'authorization_code',
        code,
        code_verifier: codeVerifier,
        client_id: clientId,
        client_secret: clientSecret,
        redirect_uri: redirectUri,
      }),
      signal,
    })
    return { response, body: jsonOf(await response.text()) }
  } catch (error) {
    // An abort makes `fetch` reject as well. Rethrowing its reason first keeps 'cancelled' or
    // 'timeout' from being reported as 'network'.
    signal.throwIfAborted()
    const message = 'Could not reach Google to finish signing in'
    throw new GoogleSignInError('network', message, { cause: error })
  }
}

export const exchangeCodeForIdToken = async (
  endpoint: string,
  exchange: TokenExchange,
): Promise<string> => {
  const { response, body } = await sendToTokenEndpoint(endpoint, exchange)
  const answer = tokenAnswerSchema.safeParse(body)
  if (response.ok && answer.success) return answer.data.id_token
  const message = `Google refused the sign-in code (HTTP ${response.status})`
  throw new GoogleSignInError('google-refused', message, { cause: body })
}
