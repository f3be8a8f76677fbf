/*
 * Picks one of three ways to connect a network and gives them the same handle. YouTube uses the
 * native consent when it is available, other connections in the desktop app go through the system
 * browser, and the web uses a popup. The three share onConnected, so success looks the same
 * whichever way was taken. In the popup way, authorize obtains a grant and the mutation exchanges
 * it through the connections context.
 */
import { useMutation } from '@tanstack/react-query'
import { useContext, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { type SocialNetwork, useDomain } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { oauthStateOf } from './authorization-pages.ts'
import { type AuthorizationGrant, authorizeInPopup } from './authorization-popup.ts'
import type { SocialConnectionHandle } from './connection-handle.ts'
import { requestGoogleCode } from './google-code-client.ts'
import { OfferRepublishContext } from './republish-offer.ts'
import { useBrowserReconnect } from './use-browser-reconnect.ts'
import { CONNECTION_TOAST, useConnectionErrorToast } from './use-connection-error-toast.ts'
import { useDesktopYoutubeAuthorization } from './use-desktop-youtube-authorization.ts'

/** Connects a network in the way that fits where the page runs. */
export function useConnectSocialNetwork(
  network: SocialNetwork,
  { onSuccess }: { onSuccess?: () => void } = {},
): SocialConnectionHandle {
  const { t } = useTranslation('settings')
  const offerRepublish = useContext(OfferRepublishContext)

  function onConnected(): void {
    const title = t('modal.connections.connect_success')
    const description = t('modal.connections.connect_success_description')
    showToast({ status: 'success', title, description }, CONNECTION_TOAST)
    onSuccess?.()
    // Twitch is left out of the offer to send failed posts again.
    if (network !== 'twitch') offerRepublish(network)
  }

  // The three hooks run on every render, as React requires, and the choice is made afterwards.
  // handOver comes first because the native way falls back on it.
  const handOver = useBrowserReconnect(network, onConnected)
  const native = useDesktopYoutubeAuthorization(onConnected, handOver)
  const popup = usePopupConnection(network, onConnected)
  if (network === 'youtube' && native.isAvailable) return native.connection
  // The pending and error flags still come from the popup mutation, which stays idle while
  // connecting is handed over.
  return {
    ...popup,
    connect: handOver.isAvailable ? handOver.start : popup.connect,
    browserConnection: handOver.browserConnection,
  }
}

function usePopupConnection(network: SocialNetwork, onConnected: () => void) {
  const { domain } = useDomain()
  const { user } = useUser()
  const showFailure = useConnectionErrorToast()
  const attempt = useRef<AbortController>(null)
  // Leaving the screen drops the listener for the popup's answer, so a late one is not exchanged.
  useEffect(() => () => attempt.current?.abort(), [])

  const { mutate, isPending, isError, error } = useMutation({
    // The state is required here although a grant may lack it; authorize fills it in.
    mutationFn: ({ code, state, codeVerifier }: AuthorizationGrant & { state: string }) =>
      domain.getConnectionsContext().connect(network, code, state, codeVerifier),
    onSuccess: () => onConnected(),
    onError: (failure) => showFailure(failure),
  })

  async function authorize(): Promise<void> {
    if (!user) return
    const { config } = domain
    // An aborted popup attempt never settles, so pressing twice leads to one exchange, for the
    // later popup.
    attempt.current?.abort()
    attempt.current = new AbortController()
    // Google's own code client serves YouTube when no relay is configured. With a relay, YouTube
    // goes through the same popup as the rest.
    const grant =
      network === 'youtube' && !config.OAUTH_RELAY_BASE
        ? await requestGoogleCode(config)
        : await authorizeInPopup(network, {
            config,
            userId: user.id,
            signal: attempt.current.signal,
          })
    // A null grant, from a refusal or a failed Google login, ends quietly here. Grants from
    // Google's client and from Twitch bring no state, so one is built from the user id.
    if (grant) mutate({ ...grant, state: grant.state ?? btoa(oauthStateOf(user.id)) })
  }

  return { connect: () => void authorize(), isPending, isError, error }
}
