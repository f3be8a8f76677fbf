import { DownloadIcon, UploadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  ButtonExport,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../../design-system/index.ts'
import { type InteractionLock, LOCKED_LOOK, lockedButtonOf } from '../../parts/index.ts'

export type ExportOption = {
  id: string
  label: string
  description?: string
  disabled?: boolean
  onSelect: () => void
}

type ExportButtonProps = InteractionLock & {
  options?: readonly ExportOption[]
  onOpenExportForm?: () => void
  onOpen?: () => void
  /** Beside the button that shares through the service, this one steps back and says "Export". */
  isSecondary?: boolean
}

export function ExportButton(props: ExportButtonProps) {
  const { options = [], onOpenExportForm, onOpen, isSecondary } = props
  const lock = lockedButtonOf(props)
  const { t } = useTranslation()
  const hasMenu = options.length > 0
  if (!hasMenu && !onOpenExportForm) return null
  const button = (
    <ButtonExport
      size="sm"
      {...(isSecondary && { variant: 'tinted', intent: 'basic' })}
      className={LOCKED_LOOK}
      onClick={hasMenu ? undefined : onOpenExportForm}
      {...lock}
    >
      {isSecondary ? <DownloadIcon /> : <UploadIcon />}
      {isSecondary ? (
        // The bar holds the longest words up to there.
        <span className="@max-[56rem]/bar:sr-only">{t('common:export')}</span>
      ) : (
        t('editor:navbar.export')
      )}
    </ButtonExport>
  )
  if (!hasMenu || lock) return button
  return (
    <DropdownMenu modal={false} onOpenChange={(isOpen) => isOpen && onOpen?.()}>
      <DropdownMenuTrigger asChild>{button}</DropdownMenuTrigger>
      <DropdownMenuContent align="end">
        {options.map(({ id, label, description, disabled, onSelect }) => (
          <DropdownMenuItem key={id} disabled={disabled} onSelect={onSelect}>
            <span className="flex flex-col">
              {label}
              {description && (
                <span className="text-caption text-on-surface-muted">{description}</span>
              )}
            </span>
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
