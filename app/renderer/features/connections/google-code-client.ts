import type { AppConfig } from '../../foundation/configuration/index.ts'
import { YOUTUBE_WEB_SCOPE } from './authorization-pages.ts'
import type { AuthorizationGrant } from './authorization-popup.ts'

type CodeClientOptions = {
  client_id: string
  scope: string
  redirect_uri: string
  callback: (answer: { code?: string; error?: string }) => void
  error_callback: (failure: unknown) => void
}

/** What Google's script, loaded by the session's provider, adds to the window. */
type GoogleIdentity = {
  accounts: {
    oauth2: { initCodeClient: (options: CodeClientOptions) => { requestCode: () => void } }
  }
}

/** Google's own popup. Its React hook would need the provider on every screen, also on the desktop. */
export function requestGoogleCode(config: AppConfig): Promise<AuthorizationGrant | null> {
  const { google } = window as { google?: GoogleIdentity }
  return new Promise<AuthorizationGrant>((resolve, reject) => {
    if (!google) throw new Error("Google's sign-in script has not loaded")
    google.accounts.oauth2
      .initCodeClient({
        client_id: config.GOOGLE_CLIENT_ID,
        scope: YOUTUBE_WEB_SCOPE,
        redirect_uri: `${config.WEB_URL}/auth/youtube/callback`,
        callback: ({ code, error }) => (code ? resolve({ code }) : reject(error)),
        error_callback: reject,
      })
      .requestCode()
  }).catch((failure: unknown) => {
    console.error('Google login failed:', failure)
    return null
  })
}
