/*
 * Runs one OAuth attempt in a popup and turns the message posted back to this page into a grant.
 * authorizeInPopup opens the page described in AUTHORIZATION_PAGES and then waits in postedCode,
 * which listens for this network's answer from this page's own origin. TikTok takes a longer path,
 * because its address depends on an asynchronous digest of a fresh verifier. Aborting the signal
 * removes the listener and leaves the promise pending, so nothing after the wait runs.
 */
import type { SocialNetwork } from '../../foundation/api/index.ts'
import { type AppConfig, parseSocialAuthMessage } from '../../foundation/configuration/index.ts'
import { AUTHORIZATION_PAGES, oauthRedirectOf } from './authorization-pages.ts'
import { SOCIAL_NETWORK_NAMES } from './connection-rules.ts'

const TIKTOK_CODE_VERIFIER_KEY = 'tiktok_code_verifier'

export type AuthorizationGrant = { code: string; state?: string; codeVerifier?: string }

export type PopupAttempt = {
  config: AppConfig
  userId: string
  /** Ends the wait for the popup's answer. */
  signal: AbortSignal
  /**
   * Replaceable so that tests can watch the call without opening a window.
   */
  openWindow?: typeof window.open
}

/** Call it inside the click. Answers null when the network refuses, and never when the popup is just closed. */
export async function authorizeInPopup(
  network: SocialNetwork,
  { config, userId, signal, openWindow = (...given) => window.open(...given) }: PopupAttempt,
): Promise<AuthorizationGrant | null> {
  const { height, addressOf } = AUTHORIZATION_PAGES[network]
  const redirect = oauthRedirectOf(network, userId, config.OAUTH_RELAY_BASE)
  const open = (address: string) =>
    openWindow(address, `${SOCIAL_NETWORK_NAMES[network]} Login`, `width=500,height=${height}`)

  if (network !== 'tiktok') {
    // Nothing is awaited before this call, which keeps it inside the click, nor between it and the
    // listener in postedCode.
    open(addressOf(config, redirect, ''))
    const code = await postedCode(network, signal)
    // A Twitch grant leaves the state out, and the caller fills in its own.
    return code === null ? null : { code, state: network === 'twitch' ? undefined : redirect.state }
  }

  // After the digest the click is over, and a popup would be blocked.
  const popup = open('')
  // 32 random bytes become a verifier of 64 hex characters.
  const verifier = hexOf(crypto.getRandomValues(new Uint8Array(32)))
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier))
  sessionStorage.setItem(TIKTOK_CODE_VERIFIER_KEY, verifier)
  const address = addressOf(config, redirect, hexOf(new Uint8Array(digest)))
  // The window opened empty is now sent to the real address. Without a window, one more attempt is
  // made with the full address.
  if (popup) popup.location.href = address
  else open(address)
  const code = await postedCode(network, signal)
  // The verifier in memory stands in when the stored copy has been cleared during the wait.
  const codeVerifier = sessionStorage.getItem(TIKTOK_CODE_VERIFIER_KEY) ?? verifier
  // Removed after a refusal too, so the next attempt does not find an old verifier.
  sessionStorage.removeItem(TIKTOK_CODE_VERIFIER_KEY)
  return code === null ? null : { code, state: redirect.state, codeVerifier }
}

/**
 * Padding keeps two characters for each byte: 10 becomes '0a', not 'a'.
 */
const hexOf = (bytes: Uint8Array): string =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

function postedCode(network: SocialNetwork, signal: AbortSignal): Promise<string | null> {
  return new Promise((resolve) => {
    function listen({ origin, data }: MessageEvent): void {
      const message = origin === location.origin ? parseSocialAuthMessage(data) : null
      // Answers are told apart by prefix: a wait for instagram accepts types starting with
      // 'INSTAGRAM_' and keeps listening through 'TWITCH_CODE'.
      if (!message?.type.startsWith(`${network.toUpperCase()}_`)) return
      window.removeEventListener('message', listen)
      if (message.type === 'TIKTOK_ERROR') console.error('TikTok OAuth error:', message.error)
      // An answer without a code is a refusal and resolves to null rather than rejecting.
      resolve('code' in message ? message.code : null)
    }
    window.addEventListener('message', listen, { signal })
  })
}
