/*
 * Heads a page of a dialog with its title and description, and with a back button if there is
 * somewhere to go back to. Title and description are dialog parts, so the header belongs inside a
 * dialog, which takes its accessible name and description from them.
 */
import { ArrowLeftIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { DialogDescription, DialogTitle, IconButton } from '../../../design-system/index.ts'

/**
 * Leaving out `onBack` removes the button altogether; it is not shown disabled.
 */
type ImportStepHeaderProps = { title: string; description: string; onBack?: () => void }

export function ImportStepHeader({ title, description, onBack }: ImportStepHeaderProps) {
  const { t } = useTranslation('workspace')
  return (
    <header className="flex items-start gap-3">
      {onBack && (
        <IconButton size="sm" shape="pill" aria-label={t('home.import.back')} onClick={onBack}>
          <ArrowLeftIcon />
        </IconButton>
      )}
      <div className="min-w-0">
        <DialogTitle>{title}</DialogTitle>
        <DialogDescription className="mt-0.5">{description}</DialogDescription>
      </div>
    </header>
  )
}
