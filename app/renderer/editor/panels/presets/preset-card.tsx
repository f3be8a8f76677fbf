/*
 * Frames the controls of one preset, passed as children, under a header with its title and a
 * remove button. The title also names the group for assistive technology, which tells apart
 * several cards whose remove buttons share one label.
 */
import { Trash2Icon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../../design-system/index.ts'

/**
 * `onRemove` runs on the click itself; the card asks no question first.
 */
type PresetCardProps = { title: string; onRemove: () => void; children: ReactNode }

export function PresetCard({ title, onRemove, children }: PresetCardProps) {
  const { t } = useTranslation('editor')
  return (
    <div
      role="group"
      aria-label={title}
      className="flex flex-col gap-2 rounded-extra-large border border-outline bg-wash/3 p-3"
    >
      <div className="flex items-center justify-between gap-2">
        <h4 className="truncate text-body-2 font-semibold">{title}</h4>
        <IconButton
          size="xs"
          variant="ghost"
          intent="neutral"
          aria-label={t('effects_sidebar.remove')}
          title={t('effects_sidebar.remove')}
          onClick={onRemove}
        >
          <Trash2Icon />
        </IconButton>
      </div>
      {children}
    </div>
  )
}
