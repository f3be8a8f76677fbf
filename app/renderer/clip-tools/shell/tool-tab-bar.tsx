/*
 * Lays out the tools of a result as tabs, in a column beside the stage or in a scrolling row on a
 * phone. Each tool's availability decides its form: left out, a skeleton, a disabled tab or a
 * working one. The open tool is the caller's state; a click only reports which tool was chosen.
 */
import { LayoutGrid } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { CollectionResult } from '../../features/collection-results/index.ts'
import { HorizontalScroller } from '../../features/scroller/index.ts'
import { moveAlongRail } from '../../shell/rail-keys.ts'
import {
  CLIPS_STUDIO_TOOLS,
  type ClipsStudioTool,
  type ToolInputs,
  toolUnavailableReason,
} from '../studio/index.ts'
import { ToolTab, ToolTabSkeleton, toolTabVariants } from './tool-tab.tsx'

type ResultsEntry = { count: number; onOpen: () => void }

type ToolTabBarProps = {
  result: CollectionResult
  tool: ClipsStudioTool | null
  inputs: ToolInputs
  onOpenTool: (tool: ClipsStudioTool) => void
  /** A phone's row, not the rail beside the stage. */
  isBar?: boolean
  /**
   * Read in the phone's row only; the rail ignores it.
   */
  results?: ResultsEntry
}

export function ToolTabBar(props: ToolTabBarProps) {
  const { result, tool, inputs, onOpenTool, isBar = false, results } = props
  const { t } = useTranslation('collection_v2')
  // Only tools that can never apply to this result are dropped. Those still loading or being
  // prepared stay in the list, each in its final place.
  const tools = CLIPS_STUDIO_TOOLS.map((id) => ({
    id,
    reason: toolUnavailableReason(id, result, inputs),
  })).filter(({ reason }) => reason !== 'not_for_this_result')
  const look = isBar ? 'bar' : 'rail'
  // The rail is one stop for the Tab key while a tool is open: the other tabs leave the Tab order
  // and are reached with the arrow keys. With no tool open, none is passed over, or the keyboard
  // could not get in. The phone's row has no arrow handling, so its tabs all stay in the Tab
  // order.
  const tabs = (
    <div
      role="tablist"
      aria-label={t('tools.title')}
      aria-orientation={isBar ? 'horizontal' : 'vertical'}
      onKeyDown={isBar ? undefined : moveAlongRail}
      className={
        isBar
          ? 'flex flex-1'
          : 'scrollbar-hidden flex w-20 shrink-0 flex-col gap-1 overflow-y-auto border-l border-outline p-1.5'
      }
    >
      {tools.map(({ id, reason }) =>
        // A tab that came late would push the others from under the pointer.
        reason === 'while_loading' ? (
          <ToolTabSkeleton key={id} look={look} />
        ) : (
          <ToolTab
            key={id}
            tool={id}
            result={result}
            look={look}
            isActive={id === tool}
            isPreparing={reason === 'while_preparing'}
            isPassedOver={!isBar && tool !== null && id !== tool}
            onOpen={() => onOpenTool(id)}
          />
        ),
      )}
    </div>
  )
  // The rail scrolls by itself and needs no wrapper.
  if (!isBar) return tabs
  return (
    <div className="shrink-0 border-t border-outline p-1">
      <HorizontalScroller
        arrows="never"
        contentKey={tools.length}
        previousLabel={t('tools.previous')}
        nextLabel={t('tools.next')}
      >
        <div className="flex w-max min-w-full">
          {results && <ResultsCountButton {...results} />}
          {results && <span className="mx-1 my-3 w-px shrink-0 bg-outline" />}
          {tabs}
        </div>
      </HorizontalScroller>
    </div>
  )
}

/**
 * Looks like a tab but is a plain button outside the tab list, since it opens the results and no
 * tool panel. Below 360 pixels the count gives way to the shorter title.
 */
function ResultsCountButton({ count, onOpen }: ResultsEntry) {
  const { t } = useTranslation('collection_v2')
  return (
    <button
      type="button"
      className={toolTabVariants({ look: 'bar', class: 'flex-none' })}
      onClick={onOpen}
    >
      <LayoutGrid aria-hidden className="m-0.5 size-5" />
      <span className="max-[360px]:hidden">{t('results.count', { count })}</span>
      <span className="min-[360px]:hidden">{t('results.title')}</span>
    </button>
  )
}
