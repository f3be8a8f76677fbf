import { EllipsisIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import { DeleteCollectionMenuItem } from './delete-collection-menu-item.tsx'
import { OPTIONS_BUTTON } from './tree-row-look.ts'

export type ProjectOptionsProps = {
  isGenerating: boolean
  onRename?: () => void
  onMove?: () => void
  onDelete: () => void
}

type Stage = 'plain' | 'ready' | 'ready-and-focused'

/**
 * A menu costs far more than all the rest of its row, and a fast scroll draws hundreds of rows. So
 * it is built once the pointer or the focus reaches its button.
 */
export function ProjectOptions({ isGenerating, onRename, onMove, onDelete }: ProjectOptionsProps) {
  const { t } = useTranslation('workspace')
  const [stage, setStage] = useState<Stage>('plain')
  const button = {
    'aria-label': t('sidebar.options'),
    className: cn(
      OPTIONS_BUTTON,
      'top-[5px] right-1.5 size-5.5 opacity-0 group-focus-within/row:opacity-100 group-hover/row:opacity-100',
    ),
    children: <EllipsisIcon className="size-3.5" />,
  }
  if (stage === 'plain') {
    return (
      <button
        type="button"
        aria-haspopup="menu"
        onPointerEnter={() => setStage('ready')}
        onFocus={() => setStage('ready-and-focused')}
        {...button}
      />
    )
  }
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger autoFocus={stage === 'ready-and-focused'} {...button} />
      <DropdownMenuContent side="right" align="start" className="min-w-50">
        {onRename && <DropdownMenuItem onSelect={onRename}>{t('sidebar.rename')}</DropdownMenuItem>}
        {onMove && <DropdownMenuItem onSelect={onMove}>{t('sidebar.move')}</DropdownMenuItem>}
        <DeleteCollectionMenuItem isGenerating={isGenerating} onDelete={onDelete} />
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
