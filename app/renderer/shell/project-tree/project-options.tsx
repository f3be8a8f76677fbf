import { type MouseEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import { DeleteCollectionMenuItem } from './delete-collection-menu-item.tsx'
import { OptionsIcon } from './options-icon.tsx'
import { OPTIONS_BUTTON } from './tree-row-look.ts'

export type ProjectOptionsProps = {
  isGenerating: boolean
  onRename?: () => void
  onMove?: () => void
  onDelete: () => void
  isOpen: boolean
  onOpenChange: (isOpen: boolean) => void
  className?: string
}

/** A menu costs more than all the rest of its row, so rows get theirs when it is first opened. */
export function ProjectOptions({
  isGenerating,
  onRename,
  onMove,
  onDelete,
  isOpen,
  onOpenChange,
  className,
}: ProjectOptionsProps) {
  const { t } = useTranslation('workspace')
  const [hasMenu, setHasMenu] = useState(isOpen)
  if (isOpen && !hasMenu) setHasMenu(true)
  const trigger = useRef<HTMLButtonElement>(null)
  const openFirstTime = ({ detail: pressedTimes }: MouseEvent) => {
    // The plain button is replaced, and the focus must have a place to return to.
    flushSync(() => setHasMenu(true))
    trigger.current?.focus()
    // Only a menu that is opened from the keyboard itself begins at its first entry.
    if (pressedTimes > 0) onOpenChange(true)
    else trigger.current?.click()
  }
  const button = {
    'aria-label': t('sidebar.options'),
    className: cn(OPTIONS_BUTTON, className),
    children: <OptionsIcon />,
  }
  if (!hasMenu) {
    return <button type="button" aria-haspopup="menu" onClick={openFirstTime} {...button} />
  }
  return (
    <DropdownMenu open={isOpen} onOpenChange={onOpenChange} modal={false}>
      <DropdownMenuTrigger ref={trigger} {...button} />
      <DropdownMenuContent side="right" align="start" className="min-w-50">
        {onRename && <DropdownMenuItem onSelect={onRename}>{t('sidebar.rename')}</DropdownMenuItem>}
        {onMove && <DropdownMenuItem onSelect={onMove}>{t('sidebar.move')}</DropdownMenuItem>}
        <DeleteCollectionMenuItem isGenerating={isGenerating} onDelete={onDelete} />
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
