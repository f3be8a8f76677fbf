import { ArrowLeftIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { IconButton } from '../../design-system/index.ts'

export function BackLink({ to }: { to: string }) {
  const { t } = useTranslation('collection_v2')
  return (
    <IconButton asChild size="sm" variant="ghost" aria-label={t('header.back')}>
      <Link to={to}>
        <ArrowLeftIcon />
      </Link>
    </IconButton>
  )
}
