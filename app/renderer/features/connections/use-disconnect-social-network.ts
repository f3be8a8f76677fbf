/*
 * Ends the connection to one social network through the API and says in a toast how that went. The
 * caller's own follow-up runs after a success alone.
 */
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { type SocialNetwork, useDomain } from '../../foundation/api/index.ts'
import { CONNECTION_TOAST } from './use-connection-error-toast.ts'

export function useDisconnectSocialNetwork(
  network: SocialNetwork,
  { onSuccess }: { onSuccess?: () => void } = {},
) {
  const { t } = useTranslation('settings')
  const { domain } = useDomain()
  // The status picks the words as well: 'error' reads disconnect_error and
  // disconnect_error_description, so a further status would need both of its texts.
  const tell = (status: 'success' | 'error') =>
    showToast(
      {
        status,
        title: t(`modal.connections.disconnect_${status}`),
        description: t(`modal.connections.disconnect_${status}_description`),
      },
      CONNECTION_TOAST,
    )
  return useMutation({
    mutationFn: () => domain.getConnectionsContext().disconnect(network),
    onSuccess() {
      tell('success')
      onSuccess?.()
    },
    onError: () => tell('error'),
  })
}
