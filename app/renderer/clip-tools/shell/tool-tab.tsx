/*
 * Draws one tool's tab, its loading skeleton and the styles both share with the results button. A
 * tab shows an icon, or for quality the score ring, above its name. While its tool is being
 * prepared, it stays focusable, does nothing on a click and explains itself in a tooltip. The
 * tab's id is built here, because the tool panel refers to it for its name.
 */
import { Captions, Crop, ScissorsLineDashed, Zap } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'

import { Skeleton, Tooltip, TooltipContent, TooltipTrigger, tv } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { ScoreRing, useQualityReport } from '../quality/index.ts'
import type { ClipsStudioTool } from '../studio/index.ts'

/**
 * Quality has no entry, because its tab shows the score itself. A new tool needs an icon here or a
 * case of its own.
 */
const ICONS = { sentences: ScissorsLineDashed, captions: Captions, framing: Crop, hook: Zap }

/**
 * The selected colours are marked important so that the hover colours cannot win over them.
 */
export const toolTabVariants = tv({
  base: [
    'focus-ring flex flex-col items-center justify-center gap-1 rounded-field py-2 text-small font-medium whitespace-nowrap text-on-surface-muted transition-colors',
    'not-aria-disabled:cursor-pointer not-aria-disabled:hover:bg-surface-variant not-aria-disabled:hover:text-on-surface',
    'aria-selected:bg-main-container! aria-selected:text-on-main-container! aria-disabled:opacity-dim-2',
  ],
  variants: {
    look: {
      rail: 'w-full shrink-0',
      bar: 'min-w-14 flex-1 px-1.5 max-[360px]:min-w-0 max-[360px]:px-1 max-[360px]:text-[10px]',
    },
  },
})

/** Of the tab that opens a tool, and names its panel. */
export const toolTabIdOf = (tool: ClipsStudioTool): string => `tool-tab-${tool}`

type ToolTabProps = {
  tool: ClipsStudioTool
  result: CollectionResult
  look: 'rail' | 'bar'
  /**
   * Sets the selected state only; a click on an active tab is still reported through onOpen, and
   * the owner decides that it closes.
   */
  isActive: boolean
  isPreparing: boolean
  /** Only the arrow keys lead to it, so that its panel follows the open tool's tab. */
  isPassedOver?: boolean
  onOpen: () => void
}

export function ToolTab(props: ToolTabProps) {
  const { tool, result, look, isActive, isPreparing, isPassedOver = false, onOpen } = props
  const { t } = useTranslation('collection_v2')
  const Glyph = tool === 'quality' ? null : ICONS[tool]

  // A click event's detail counts pointer presses: 1 for a single click, 0 when Enter or Space
  // made it. So keyboard users keep their focus on the tab, and only a pointer press gives it up.
  function open({ detail, currentTarget }: MouseEvent<HTMLElement>): void {
    // After a press of the pointer the keys are the panel's: here, Enter would close it again.
    if (detail > 0) currentTarget.blur()
    onOpen()
  }

  // Uses aria-disabled and not the disabled attribute, since a disabled button would take no focus
  // and could not bring up the tooltip. The click handler is therefore removed by hand.
  const tab = (
    <button
      type="button"
      role="tab"
      id={toolTabIdOf(tool)}
      tabIndex={isPassedOver ? -1 : 0}
      aria-selected={isActive}
      aria-disabled={isPreparing || undefined}
      className={toolTabVariants({ look })}
      onClick={isPreparing ? undefined : open}
    >
      {Glyph ? (
        <Glyph aria-hidden className="m-0.5 size-5" strokeWidth={look === 'rail' ? 1.6 : 2} />
      ) : (
        <QualityRing result={result} />
      )}
      {t(`tools.${tool}`)}
      {isPreparing && <span className="text-[10px] font-normal">{t('tools.preparing')}</span>}
    </button>
  )
  if (!isPreparing) return tab
  return (
    <Tooltip>
      <TooltipTrigger asChild>{tab}</TooltipTrigger>
      <TooltipContent side={look === 'rail' ? 'left' : 'top'}>
        {t('tools.unavailable_reason.while_preparing')}
      </TooltipContent>
    </Tooltip>
  )
}

/**
 * Takes the same room as a real tab: the block is as large as an icon of size 5 with its margin of
 * 0.5 on each side, and the thin bar sits inline so that its line keeps the height of the text.
 */
export function ToolTabSkeleton({ look }: Pick<ToolTabProps, 'look'>) {
  return (
    <div aria-hidden className={toolTabVariants({ look, class: 'pointer-events-none' })}>
      <Skeleton className="size-6" />
      <div>
        <Skeleton className="inline-block h-2 w-10 rounded-full" />
      </div>
    </div>
  )
}

/**
 * A component of its own, so that only the quality tab subscribes to the report; a hook could not
 * be called for one tool and skipped for the others.
 */
function QualityRing({ result }: { result: CollectionResult }) {
  const { score } = useQualityReport(result)
  return <ScoreRing aria-hidden score={score} className="size-6 text-[10px] leading-none" />
}
