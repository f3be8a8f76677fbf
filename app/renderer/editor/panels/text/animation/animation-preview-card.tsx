/*
 * Draws one choice of the animation picker: a square preview with its name beneath, covered by a
 * label while selected.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { PreviewTile } from '../../parts/index.ts'

type AnimationPreviewCardProps = {
  name: string
  thumbnail?: string
  video?: string
  /** Stands in the place of a picture. */
  mark?: ReactNode
  selected: boolean
  onSelect: () => void
}

/**
 * The visible name is hidden from screen readers because the tile receives the same name through
 * face, and it would be read twice.
 */
export function AnimationPreviewCard({ selected, onSelect, ...face }: AnimationPreviewCardProps) {
  const { t } = useTranslation('editor')
  return (
    <div className="flex min-w-0 flex-col gap-1.5">
      <PreviewTile
        {...face}
        className="aspect-square"
        selected={selected}
        cover={selected && t('transition_sidebar.selected')}
        onClick={onSelect}
      />
      <span aria-hidden className="truncate text-center text-caption text-on-surface-muted">
        {face.name}
      </span>
    </div>
  )
}
