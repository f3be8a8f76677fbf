/*
 * Asks the person to connect the account of one network before videos can be imported from it. The
 * button starts the connection through useConnectSocialNetwork, and a waiting notice takes its
 * place while the browser connection is pending. Success leaves only through onConnected, so the
 * parent decides which page comes next.
 */
import { useTranslation } from 'react-i18next'

import { Button } from '../../../../design-system/index.ts'
import {
  ConnectionWaitingNotice,
  SOCIAL_NETWORK_NAMES,
  useConnectSocialNetwork,
} from '../../../connections/index.ts'
import type { VideoLinkSource } from '../../links/index.ts'

type ImportConnectStepProps = {
  network: VideoLinkSource
  /**
   * Changes only the button's label; the click runs the same connect either way.
   */
  needsImportPermission?: boolean
  onConnected: () => void
  /**
   * Without this callback the link for uploading instead is not rendered.
   */
  onUploadInstead?: () => void
}

export function ImportConnectStep({
  network,
  needsImportPermission,
  onConnected,
  onUploadInstead,
}: ImportConnectStepProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet.connect' })
  const { connect, isPending, browserConnection } = useConnectSocialNetwork(network, {
    onSuccess: onConnected,
  })
  const platform = SOCIAL_NETWORK_NAMES[network]
  return (
    <div className="flex flex-col items-center gap-4 py-4 text-center">
      <p className="text-body-2">{t('body', { platform })}</p>
      {browserConnection.isWaiting ? (
        <ConnectionWaitingNotice
          platform={network}
          connection={browserConnection}
          className="w-full"
        />
      ) : (
        <Button isLoading={isPending} onClick={connect}>
          {needsImportPermission ? t('allow_import') : t('action', { platform })}
        </Button>
      )}
      {onUploadInstead && (
        <Button variant="link" size="sm" onClick={onUploadInstead}>
          {t('upload_instead')}
        </Button>
      )}
    </div>
  )
}
