/*
 * Lists the social networks on a settings page and ties each card to connecting and disconnecting.
 * The cards read their connection from the session's user, so a successful change asks for a
 * refresh of that user instead of keeping a local copy.
 */
import { useTranslation } from 'react-i18next'

import { type SettingsPageProps, SettingsSectionHeader } from '../../account/settings-kit/index.ts'
import { keepFocusWithin } from '../../design-system/index.ts'
import {
  ConnectionWaitingNotice,
  useConnectSocialNetwork,
  useDisconnectSocialNetwork,
  useRefreshUser,
} from '../../features/connections/index.ts'
import { SOCIAL_NETWORKS, type SocialNetwork } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { ConnectionCard } from './connection-card.tsx'
import { useInstagramConnectAvailable } from './use-instagram-connect-available.ts'

export function ConnectionsSettings({ isTitleInTopBar }: SettingsPageProps) {
  const { t } = useTranslation('settings', { keyPrefix: 'modal.connections' })
  // Instagram joins the list once this turns true; the other cards do not wait for it.
  const hasInstagram = useInstagramConnectAvailable()
  return (
    <div ref={keepFocusWithin} className="flex flex-col gap-5">
      <SettingsSectionHeader
        title={t('title')}
        description={t('description')}
        isTitleInTopBar={isTitleInTopBar}
      />
      <div className="flex flex-col gap-2">
        {SOCIAL_NETWORKS.filter((network) => network !== 'instagram' || hasInstagram).map(
          (network) => (
            <NetworkConnection key={network} network={network} />
          ),
        )}
      </div>
    </div>
  )
}

/**
 * A component per network gives each its own hooks and pending state. Called inside the `map`
 * above, the hooks would change in number when Instagram appears, which React does not allow.
 */
function NetworkConnection({ network }: { network: SocialNetwork }) {
  const { user } = useUser()
  const refreshUser = useRefreshUser()
  // By now the change itself has succeeded, so a failed refresh is swallowed and not reported as a
  // failed connection.
  const onSuccess = () => void refreshUser().catch(() => {})
  const { connect, isPending, browserConnection } = useConnectSocialNetwork(network, { onSuccess })
  const { mutate: disconnect } = useDisconnectSocialNetwork(network, { onSuccess })
  return (
    <>
      <ConnectionCard
        network={network}
        connection={user?.socialNetworks[network] ?? null}
        isPending={isPending}
        onConnect={connect}
        onDisconnect={() => disconnect()}
      />
      {browserConnection.isWaiting && (
        <ConnectionWaitingNotice platform={network} connection={browserConnection} />
      )}
    </>
  )
}
