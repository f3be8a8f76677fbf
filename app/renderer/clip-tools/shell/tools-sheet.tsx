/*
 * Shows the open tool on a phone in a bottom sheet, with tabs to change to another tool and a
 * button to close. Whether it is open follows from the caller's tool: closing only calls back, and
 * the sheet goes once that tool is null. The last tool is remembered, so the selected tab and the
 * height hold still while the sheet slides away.
 */
import { X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { BottomSheet, cn, IconButton, TabList } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { HorizontalScroller } from '../../features/scroller/index.ts'
import { availableTools, type ClipsStudioTool, type ToolInputs } from '../studio/index.ts'

type ToolsSheetProps = {
  result: CollectionResult
  tool: ClipsStudioTool | null
  inputs: ToolInputs
  onOpenTool: (tool: ClipsStudioTool) => void
  /**
   * Has to set the tool to null, or the sheet stays open.
   */
  onClose: () => void
  /** The open tool. */
  children: ReactNode
}

/** The tools on a phone. The clip above the sheet stays in reach. */
export function ToolsSheet({
  result,
  tool,
  inputs,
  onOpenTool,
  onClose,
  children,
}: ToolsSheetProps) {
  const { t } = useTranslation('collection_v2')
  // A closing sheet keeps its content.
  const [shown, setShown] = useState(tool ?? 'sentences')
  // Setting state during render makes React render again at once, before the old tab is painted
  // with the new content. The comparison ends the loop, and null is skipped: when framing closes,
  // "framing" stays shown and the sheet keeps its 75 percent of the height.
  if (tool && tool !== shown) setShown(tool)
  const isTall = shown === 'framing' || shown === 'quality'
  // Tools in preparation are left out here; the bar below the sheet still lists them as disabled.
  const tabs = availableTools(result, inputs)
    .filter(({ isPreparing }) => !isPreparing)
    .map(({ id }) => ({ value: id, label: t(`tools.${id}`) }))

  // The sheet is not modal, so the page above it still takes presses. A press on the tab of the
  // open tool is dropped, because opening a tool that is already open closes it. The content is
  // keyed by the shown tool and fades in on a change, but not on closing.
  return (
    <BottomSheet
      open={tool !== null}
      onOpenChange={(isOpen) => !isOpen && onClose()}
      isModal={false}
      title={t('tools.title')}
      className={cn(
        // Beside a narrower sheet the bar below would show.
        'max-w-none transition-[height,transform,translate] duration-300',
        isTall ? 'h-[75dvh]' : 'h-[52dvh]',
      )}
    >
      {/* Between the sheet and the picture are the buttons of the player. */}
      <div aria-hidden className="toasts-above absolute -top-11" />
      <div className="flex shrink-0 items-center gap-1 px-2 pt-1">
        <div className="min-w-0 flex-1">
          <HorizontalScroller
            arrows="never"
            contentKey={tabs.length}
            previousLabel={t('tools.previous')}
            nextLabel={t('tools.next')}
          >
            <TabList
              tabs={tabs}
              value={shown}
              onChange={(next) => next !== tool && onOpenTool(next)}
              ariaLabel={t('tools.title')}
              className="w-max min-w-full"
            />
          </HorizontalScroller>
        </div>
        <IconButton
          size="sm"
          variant="ghost"
          intent="neutral"
          aria-label={t('tools.done')}
          onClick={onClose}
        >
          <X />
        </IconButton>
      </div>
      <div
        key={shown}
        className="flex min-h-0 flex-1 flex-col pt-2 duration-200 motion-safe:transition-opacity starting:opacity-0"
      >
        {children}
      </div>
    </BottomSheet>
  )
}
