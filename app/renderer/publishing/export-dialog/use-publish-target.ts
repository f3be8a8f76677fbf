import { useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import {
  canPublishTo,
  isImportOnly,
  useConnectSocialNetwork,
  useRefreshUser,
} from '../../features/connections/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { networkOf, type PublishNetwork, type PublishTarget } from '../publications/index.ts'

export type PublishConnections = ReturnType<typeof usePublishTarget>['connections']

const PERMISSION_HINTS = {
  tiktok: 'settings:modal.connections.import_only_hint',
  youtube: 'editor:export_form.errors.youtube_scope_missing_description',
  instagram: 'settings:modal.connections.publish_not_allowed_hint',
} as const

/** Leads to a target's form, through connecting its network where that is needed first. */
export function usePublishTarget(onReady: (target: PublishTarget) => void) {
  const { t } = useTranslation()
  const { user } = useUser()
  const refreshUser = useRefreshUser()
  const pending = useRef<PublishTarget>(null)

  const tellOfMissingPermission = (network: PublishNetwork) =>
    showToast({
      status: 'alert',
      title: t('editor:export_form.errors.youtube_scope_missing_title'),
      description: t(PERMISSION_HINTS[network]),
    })

  const afterConnecting = (network: PublishNetwork) => ({
    onSuccess: async () => {
      const connection = (await refreshUser().catch(() => null))?.socialNetworks[network]
      const target = pending.current
      if (!target || networkOf(target) !== network) return
      pending.current = null
      if (canPublishTo(connection)) onReady(target)
      else if (isImportOnly(connection)) tellOfMissingPermission(network)
    },
  })
  const connections = {
    tiktok: useConnectSocialNetwork('tiktok', afterConnecting('tiktok')),
    youtube: useConnectSocialNetwork('youtube', afterConnecting('youtube')),
    instagram: useConnectSocialNetwork('instagram', afterConnecting('instagram')),
  }

  const publishTo = (target: PublishTarget) => {
    const network = networkOf(target)
    const connection = user?.socialNetworks[network]
    pending.current = null
    if (canPublishTo(connection)) return onReady(target)
    if (isImportOnly(connection)) tellOfMissingPermission(network)
    pending.current = target
    connections[network].connect()
  }
  return { publishTo, connections }
}
