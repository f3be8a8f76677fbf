/*
 * Gives the small dialogs of this folder one frame: a title, a translated close label and the
 * caller's content.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { ResponsiveDialog } from '../../design-system/index.ts'

export type OpenState = { open: boolean; onOpenChange: (open: boolean) => void }

export function SimpleDialog({
  title,
  children,
  ...state
}: OpenState & { title: string; children: ReactNode }) {
  const { t } = useTranslation('common')
  // The title also goes to the dialog itself, so the visible copy is hidden from assistive
  // technology.
  return (
    <ResponsiveDialog {...state} contentSize="sm" title={title} closeButtonAriaLabel={t('close')}>
      <p aria-hidden className="pr-10 pb-4 text-headline-2">
        {title}
      </p>
      {children}
    </ResponsiveDialog>
  )
}
