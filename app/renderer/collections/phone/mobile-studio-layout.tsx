import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ToolsSheet, ToolTabBar } from '../../clip-tools/shell/index.ts'
import { TitledBottomSheet, useCallout } from '../../clip-tools/studio/index.ts'
import { cn, CompactButton } from '../../design-system/index.ts'
import {
  allResultsOf,
  isReadyResult,
  isVerticalResult,
} from '../../features/collection-results/index.ts'
import { ResultsRail } from '../results/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { CollectionMoreSheet, RenameSheet } from './collection-sheets.tsx'
import { MobileChatLauncher } from './mobile-chat-launcher.tsx'
import { MobileCollectionHeader } from './mobile-collection-header.tsx'
import { ResultsPanel } from './results-panel.tsx'

type Sheet = 'results' | 'menu' | 'rename'

type MobileStudioLayoutProps = {
  screen: CollectionScreen
  chat: ReactNode
  stage: ReactNode
  /** The body of the open tool. */
  tool: ReactNode
}

/** A collection's page in a narrow window. */
export function MobileStudioLayout({ screen, chat, stage, tool }: MobileStudioLayoutProps) {
  const { t } = useTranslation('collection_v2')
  const { collection, selected, layout } = screen
  const [sheet, setSheet] = useState<Sheet | null>(null)
  const { isCalledOut, callOut } = useCallout()
  const showResults = () => setSheet('results')
  const tools = { tool: layout.tool, inputs: screen.toolInputs, onOpenTool: layout.openTool }
  function closeTool(): void {
    layout.closeTool()
    callOut()
  }
  return (
    <main className="flex h-dvh flex-col overflow-hidden">
      <MobileCollectionHeader
        screen={screen}
        name={collection.name || t('header.untitled')}
        isShareCalledOut={isCalledOut}
        onOpenMenu={() => setSheet('menu')}
      />
      {collection.status === 'BUILDING' && (
        <div className="mx-3 mb-2 flex items-center gap-2 rounded-field bg-main-container py-1 pr-1 pl-3 text-caption text-on-main-container">
          <span className="size-2 rounded-full bg-main motion-safe:animate-pulse" />
          <span className="flex-1">{t('mobile.generating')}</span>
          <CompactButton tone="ghost" onClick={showResults}>
            {t('mobile.see')}
          </CompactButton>
        </div>
      )}
      {selected && (
        <div
          className={cn(
            'toasts-within flex min-h-0 flex-col',
            isVerticalResult(selected) ? 'px-4' : 'bg-surface-variant',
          )}
        >
          {stage}
        </div>
      )}
      <div className="min-h-0 flex-1 overflow-y-auto">
        {!selected && <ResultsPanel screen={screen} onSeeAll={showResults} />}
      </div>
      {selected && (
        <>
          <MobileChatLauncher chat={chat} />
          <ToolTabBar
            isBar
            result={selected}
            {...tools}
            results={{ count: allResultsOf(screen.keptResults).length, onOpen: showResults }}
          />
          <ToolsSheet result={selected} {...tools} onClose={closeTool}>
            {tool}
          </ToolsSheet>
        </>
      )}
      <Sheets screen={screen} sheet={sheet} onSheet={setSheet} />
    </main>
  )
}

type SheetsProps = {
  screen: CollectionScreen
  sheet: Sheet | null
  onSheet: (sheet: Sheet | null) => void
}

function Sheets({ screen, sheet, onSheet }: SheetsProps) {
  const { t } = useTranslation('collection_v2')
  const { selected } = screen
  const stateOf = (own: Sheet) => ({
    open: sheet === own,
    onOpenChange: (open: boolean) => onSheet(open ? own : null),
  })
  return (
    <>
      <TitledBottomSheet
        {...stateOf('results')}
        title={t('results.count', { count: allResultsOf(screen.keptResults).length })}
      >
        <ResultsRail screen={screen} isSheet onPicked={() => onSheet(null)} />
      </TitledBottomSheet>
      <CollectionMoreSheet
        {...stateOf('menu')}
        onDownload={() => selected && isReadyResult(selected) && screen.downloadResult(selected)}
        onRename={() => onSheet('rename')}
        onMove={() => screen.setDialog('move')}
        onDelete={() => screen.setDialog('delete')}
      />
      <RenameSheet
        {...stateOf('rename')}
        name={screen.collection.name}
        onSave={(name) => void screen.rename(name)}
      />
    </>
  )
}
