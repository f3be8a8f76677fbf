/*
 * Shows that a connection is being finished outside the page, and offers a way to cancel or to
 * check again. The state and both actions come from the BrowserConnection handed in; the notice
 * keeps none of its own. It does not look at isWaiting, so whoever renders it decides when it
 * appears.
 */
import { ExternalLinkIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../design-system/index.ts'
import type { SocialNetwork } from '../../foundation/api/index.ts'
import type { BrowserConnection } from './connection-handle.ts'
import { SOCIAL_NETWORK_NAMES } from './connection-rules.ts'

export type ConnectionWaitingNoticeProps = {
  platform: SocialNetwork
  connection: BrowserConnection
  className?: string
}

export function ConnectionWaitingNotice({
  platform,
  connection,
  className,
}: ConnectionWaitingNoticeProps) {
  const { t } = useTranslation('desktop')
  // The check button depends on recheck being given, and isChecking shows on that button alone.
  // Cancel stays usable during a check.
  const { cancel, recheck, isChecking } = connection
  return (
    <div
      role="status"
      className={cn('flex flex-col gap-3 rounded-panel bg-wash/5 p-4 text-left', className)}
    >
      <p className="flex gap-3 text-body-2">
        <ExternalLinkIcon aria-hidden className="mt-0.5 size-4 shrink-0 text-main" />
        {t('connect_social.waiting', { platform: SOCIAL_NETWORK_NAMES[platform] })}
      </p>
      <div className="flex flex-wrap justify-end gap-2">
        <Button size="sm" variant="ghost" intent="neutral" onClick={cancel}>
          {t('connect_social.cancel')}
        </Button>
        {recheck && (
          <Button size="sm" isLoading={isChecking} onClick={recheck}>
            {t('connect_social.done')}
          </Button>
        )}
      </div>
    </div>
  )
}
