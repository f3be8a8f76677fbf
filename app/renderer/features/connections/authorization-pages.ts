/*
 * Builds the address of each network's consent page, together with the redirect address and state
 * that go into it. A caller first gets an OAuthRedirect from oauthRedirectOf, then passes it to
 * the addressOf of the network's entry in AUTHORIZATION_PAGES. The redirect address and state have
 * to be made together, because with a relay the state carries the page's real callback address.
 */
import type { SocialNetwork } from '../../foundation/api/index.ts'
import {
  type AppConfig,
  INSTAGRAM_AUTH_SCOPES,
  TIKTOK_AUTH_SCOPES,
} from '../../foundation/configuration/index.ts'

export const YOUTUBE_SCOPES = [
  'https://www.googleapis.com/auth/youtube.upload',
  'https://www.googleapis.com/auth/youtube.readonly',
]
/**
 * Scopes are joined with spaces, as OAuth expects, and withQuery encodes them later.
 */
export const YOUTUBE_WEB_SCOPE = ['openid', 'profile', 'email', ...YOUTUBE_SCOPES].join(' ')
/**
 * Already percent-encoded, because the Twitch address is put together as plain text. Passing it
 * through withQuery would turn %20 into %2520.
 */
const TWITCH_SCOPE = 'user:read:email%20user:read:broadcast'

export type OAuthRedirect = { redirectUri: string; state: string }

/**
 * Reads the address of the page at the moment of the call, so two calls can differ if the person
 * has navigated in between.
 */
export const oauthStateOf = (userId: string): string => `u=${userId}&o=${location.href}`

/** Where a relay is configured the network answers there, and the state tells it the way on. */
export function oauthRedirectOf(
  network: SocialNetwork,
  userId: string,
  relayBase: string,
): OAuthRedirect {
  const path = `/auth/${network}/callback`
  const callbackUrl = location.origin + path
  // An empty relay base means the network answers directly to this page's origin.
  if (!relayBase) return { redirectUri: callbackUrl, state: btoa(oauthStateOf(userId)) }
  return {
    redirectUri: relayBase.replace(/\/+$/, '') + path,
    state: btoa(`${oauthStateOf(userId)}&r=${encodeURIComponent(callbackUrl)}`),
  }
}

const withQuery = (address: string, query: Record<string, string>): string =>
  `${address}?${new URLSearchParams(query)}`

/**
 * The challenge is read by the TikTok entry alone; callers pass an empty string for the others.
 */
type AddressOf = (config: AppConfig, redirect: OAuthRedirect, codeChallenge: string) => string

/**
 * The Record type makes a new SocialNetwork member fail to compile until it has an entry here.
 */
export const AUTHORIZATION_PAGES: Record<SocialNetwork, { height: number; addressOf: AddressOf }> =
  {
    youtube: {
      height: 600,
      // Offline access asks for a refresh token, and the forced consent makes Google issue one
      // again for a person who has agreed before.
      addressOf: (config, { redirectUri, state }) =>
        withQuery('https://accounts.google.com/o/oauth2/v2/auth', {
          client_id: config.GOOGLE_CLIENT_ID,
          redirect_uri: redirectUri,
          response_type: 'code',
          scope: YOUTUBE_WEB_SCOPE,
          access_type: 'offline',
          prompt: 'consent',
          include_granted_scopes: 'true',
          state,
        }),
    },
    instagram: {
      height: 700,
      addressOf: (config, { redirectUri, state }) =>
        withQuery('https://www.instagram.com/oauth/authorize', {
          client_id: config.INSTAGRAM_CLIENT_ID,
          redirect_uri: redirectUri,
          response_type: 'code',
          scope: INSTAGRAM_AUTH_SCOPES,
          state,
        }),
    },
    tiktok: {
      height: 700,
      // TikTok names the client parameter client_key, and S256 announces that the challenge is a
      // SHA-256 digest of the verifier.
      addressOf: (config, { redirectUri, state }, codeChallenge) =>
        withQuery('https://www.tiktok.com/v2/auth/authorize/', {
          client_key: config.TIKTOK_CLIENT_ID,
          scope: TIKTOK_AUTH_SCOPES,
          response_type: 'code',
          redirect_uri: redirectUri,
          state,
          code_challenge: codeChallenge,
          code_challenge_method: 'S256',
        }),
    },
    twitch: {
      height: 600,
      addressOf: (config, { redirectUri, state }) =>
        `https://id.twitch.tv/oauth2/authorize?client_id=${config.TWITCH_CLIENT_ID}&redirect_uri=${redirectUri}&response_type=code&scope=${TWITCH_SCOPE}&state=${state}`,
    },
  }
