import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import { AccountAvatar, type PublishingAccount } from '../forms/index.ts'
import { doneTextsOf, type PublishTarget } from '../publications/index.ts'
import { OutcomeBadge, StepHeading } from './step-heading.tsx'

export type PublishDoneViewProps = {
  isScheduled: boolean
  platform: PublishTarget
  account: PublishingAccount
  /** Goes to the calendar after scheduling, else closes. */
  onFinish: () => void
  onPublishAgain: () => void
}

export function PublishDoneView({
  isScheduled,
  platform,
  account,
  onFinish,
  onPublishAgain,
}: PublishDoneViewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  return (
    <div role="status" className="flex flex-col gap-4 pt-4 pb-2">
      <OutcomeBadge kind={isScheduled ? 'scheduled' : 'done'} />
      <StepHeading {...doneTextsOf(isScheduled, platform)} />
      {platform === 'tiktok' && (
        <p className="flex items-center justify-center gap-2 text-body-2">
          <AccountAvatar account={account} />
          {t('tiktok.publishing_as', { nickname: account.name })}
        </p>
      )}
      <div className="mt-2 flex flex-col gap-2">
        <Button onClick={onFinish}>{t(isScheduled ? 'go_to_calendar' : 'done')}</Button>
        <Button variant="ghost" intent="neutral" onClick={onPublishAgain}>
          {t('publish_again')}
        </Button>
      </div>
    </div>
  )
}
