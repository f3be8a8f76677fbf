import { ShareIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'

export function ShareButton({
  onShare,
  isDisabled,
}: {
  onShare: () => void
  isDisabled?: boolean
}) {
  const { t } = useTranslation('workspace')
  return (
    <Button size="sm" disabled={isDisabled} onClick={onShare}>
      <ShareIcon />
      {t('project.share')}
    </Button>
  )
}
