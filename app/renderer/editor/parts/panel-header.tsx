import { ChevronLeftIcon, XIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'

/** Only one panel is open at a time, so its title can name it. */
export const PANEL_TITLE_ID = 'editor-panel-title'

type PanelHeaderProps = {
  title: ReactNode
  onClose?: () => void
  onBack?: () => void
  trailing?: ReactNode
}

export function PanelHeader({ title, onClose, onBack, trailing }: PanelHeaderProps) {
  const { t } = useTranslation('editor')
  const look = { variant: 'ghost', intent: 'neutral', size: 'sm' } as const
  return (
    <header className="flex h-13 shrink-0 items-center gap-1 pr-2 pl-4">
      {onBack && (
        <IconButton {...look} className="-ml-2" aria-label={t('panels.back')} onClick={onBack}>
          <ChevronLeftIcon />
        </IconButton>
      )}
      <h2 id={PANEL_TITLE_ID} className="min-w-0 flex-1 truncate text-body-1 font-semibold">
        {title}
      </h2>
      {trailing}
      {onClose && (
        <IconButton {...look} aria-label={t('panels.close')} onClick={onClose}>
          <XIcon />
        </IconButton>
      )}
    </header>
  )
}
