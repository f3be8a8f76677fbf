/*
 * Offers the layouts as a grid of buttons, one of which can be marked as selected. The picker
 * looks up the layouts and their translated names and hands each to a `LayoutOptionButton`, which
 * knows nothing of layouts and takes any visual and label. Neither keeps the selection: a click
 * reports the id, and the mark moves when the owner passes a new `selectedId`.
 */
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import {
  framingLayoutById,
  framingLayouts,
  LayoutThumbnail,
} from '../../editor/framing/layouts/index.ts'

type LayoutOptionButtonProps = {
  visual: ReactNode
  label: string
  /**
   * The name then moves to `aria-label` and the tooltip, so the button still has one for screen
   * readers.
   */
  isLabelHidden?: boolean
  /**
   * Has no effect while the label is hidden.
   */
  labelClassName?: string
  isSelected: boolean
  /**
   * Called on each click, also when the option is selected already.
   */
  onSelect: () => void
  /** The pointer or the keyboard has come to the option, or has left it. */
  onHighlight?: (isHighlighted: boolean) => void
}

/**
 * Focus counts as a highlight only where the browser would show it or the pointer is over the
 * button; focus set by a script may thus report false. The unselected state keeps a transparent
 * border of the same width, so that selecting an option does not shift its content.
 */
export function LayoutOptionButton({
  visual,
  label,
  isLabelHidden = false,
  labelClassName,
  isSelected,
  onSelect,
  onHighlight,
}: LayoutOptionButtonProps) {
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      aria-label={isLabelHidden ? label : undefined}
      title={isLabelHidden ? label : undefined}
      className={cn(
        'focus-ring relative flex min-w-0 cursor-pointer flex-col gap-1.5 rounded-extra-large border-2 p-1 transition-colors',
        isSelected
          ? 'border-main-solid bg-main-container text-on-main-container'
          : 'border-transparent text-on-surface-muted hovered:bg-surface-variant hovered:text-on-surface',
      )}
      onClick={onSelect}
      onPointerEnter={() => onHighlight?.(true)}
      onPointerLeave={() => onHighlight?.(false)}
      onFocus={({ currentTarget }) =>
        onHighlight?.(currentTarget.matches(':focus-visible, :hover'))
      }
      onBlur={() => onHighlight?.(false)}
    >
      <span className="block w-full overflow-hidden rounded-large bg-layout-frame">{visual}</span>
      {!isLabelHidden && (
        <span
          className={cn(
            'line-clamp-2 w-full text-center text-small',
            isSelected && 'font-semibold',
            labelClassName,
          )}
        >
          {label}
        </span>
      )}
      {isSelected && (
        <span className="absolute -top-1 -right-1 grid size-5 place-items-center rounded-full bg-main-solid text-white">
          <Check aria-hidden className="size-3" strokeWidth={3} />
        </span>
      )}
    </button>
  )
}

type HighlightsLayoutPickerProps = {
  selectedId: string
  onSelect: (layoutId: string) => void
  /**
   * Both the choice and the order of what is shown. Without it all of `framingLayouts` appear; an
   * empty list shows none.
   */
  orderedIds?: readonly string[]
  /** A layout for which this gives nothing shows its thumbnail. */
  renderVisual?: (layoutId: string) => ReactNode
  className?: string
  isLabelHidden?: boolean
}

export function HighlightsLayoutPicker({
  selectedId,
  onSelect,
  orderedIds,
  renderVisual,
  className,
  isLabelHidden,
}: HighlightsLayoutPickerProps) {
  const { t } = useTranslation('results')
  // One call fetches the whole table of names, keyed by layout id, so a layout needs an entry
  // there to have a label.
  const names: Record<string, string> = t('results_layout_name', { returnObjects: true })
  // An id that finds no layout becomes an empty array, which `flatMap` drops.
  const layouts = orderedIds?.flatMap((id) => framingLayoutById(id) ?? []) ?? framingLayouts
  return (
    <div
      className={cn('grid max-w-100 auto-rows-max grid-cols-4 gap-1.5 md:grid-cols-3', className)}
    >
      {layouts.map((layout) => (
        <LayoutOptionButton
          key={layout.id}
          label={names[layout.id]!}
          isLabelHidden={isLabelHidden}
          isSelected={layout.id === selectedId}
          onSelect={() => onSelect(layout.id)}
          visual={
            renderVisual?.(layout.id) ?? (
              <LayoutThumbnail layout={layout} className="aspect-9/16 w-full dark:brightness-80" />
            )
          }
        />
      ))}
    </div>
  )
}
