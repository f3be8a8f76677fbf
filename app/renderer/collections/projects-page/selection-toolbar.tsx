/*
 * Draws a floating bar with the number of checked items and the buttons that clear, move or delete
 * them. It holds no state: the count and the three callbacks come from the caller. The caller also
 * decides when the bar is mounted, since nothing here tests for a count of zero.
 */
import { FolderInputIcon, Trash2Icon, XIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, IconButton } from '../../design-system/index.ts'

export type SelectionToolbarProps = {
  /**
   * Printed as digits and also handed to the translation, which can pick the plural form of the
   * words after it; the number itself doesn't come from the translation.
   */
  count: number
  onClear: () => void
  onMove: () => void
  /**
   * Called at the first click, with no question asked here, so a confirmation has to come from the
   * caller.
   */
  onDelete: () => void
}

/** Floats above the list for as long as something is checked. */
export function SelectionToolbar({ count, onClear, onMove, onDelete }: SelectionToolbarProps) {
  const { t } = useTranslation('workspace')
  return (
    <div
      role="toolbar"
      aria-label={t('projects.selection_label')}
      className="toasts-above absolute inset-x-4 bottom-4 mx-auto flex w-fit max-w-full flex-wrap items-center justify-center gap-1 rounded-panel border border-outline bg-surface-variant-2 p-1.5 shadow-medium transition-[opacity,translate] duration-150 motion-safe:starting:translate-y-3 starting:opacity-0"
    >
      <p className="px-2.5 text-body-2 font-semibold tabular-nums" aria-live="polite">
        {count} {t('projects.selected_suffix', { count })}
      </p>
      <Button
        variant="ghost"
        intent="neutral"
        size="sm"
        // Narrow windows have only room for the cross, which does the same.
        className="max-md:hidden"
        onClick={onClear}
      >
        {t('projects.clear_selection')}
      </Button>
      <Button variant="ghost" intent="neutral" size="sm" onClick={onMove}>
        <FolderInputIcon />
        <span className="max-md:sr-only">{t('sidebar.move')}</span>
      </Button>
      <Button variant="ghost" intent="danger" size="sm" onClick={onDelete}>
        <Trash2Icon />
        <span className="max-md:sr-only">{t('sidebar.delete')}</span>
      </Button>
      <IconButton
        variant="ghost"
        intent="neutral"
        size="sm"
        aria-label={t('projects.close_selection')}
        onClick={onClear}
      >
        <XIcon />
      </IconButton>
    </div>
  )
}
