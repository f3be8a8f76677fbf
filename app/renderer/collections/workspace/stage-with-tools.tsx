import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { ToolPanelHeader, ToolTabBar } from '../../clip-tools/shell/index.ts'
import { availableTools } from '../../clip-tools/studio/index.ts'
import { cn } from '../../design-system/index.ts'
import { useNeedsEditor } from '../../features/clip-documents/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

type StageWithToolsProps = {
  screen: CollectionScreen
  result: CollectionResult
  stage: ReactNode
  /** The body of the open tool. */
  tool: ReactNode
}

export function StageWithTools({ stage, ...tools }: StageWithToolsProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'stage' })
  const { screen, result } = tools
  const { tool } = screen.layout
  const needsEditor = useNeedsEditor(result.projectId)
  const hasTools =
    result.status !== 'failed' &&
    !needsEditor &&
    availableTools(result, screen.toolInputs).length > 0
  return (
    <>
      <section className="toasts-within flex min-w-0 flex-1 flex-col px-4 pt-5">
        {stage}
        <div className="grid min-h-[calc(var(--toast-room,0px)+1.5rem)] shrink-0">
          {hasTools && (
            <p className="grid min-h-11 [body:has([data-sonner-toast])_&]:invisible place-items-center pb-2 text-center text-caption text-on-surface-muted">
              {tool ? tool === 'sentences' && t('no_timeline') : t('pick_tool')}
            </p>
          )}
        </div>
      </section>
      {hasTools && <ToolAside {...tools} />}
    </>
  )
}

function ToolAside({
  screen: { layout, toolInputs },
  result,
  tool: panel,
}: Omit<StageWithToolsProps, 'stage'>) {
  const { tool, panelTool } = layout
  return (
    // The keyboard goes on from a tool's tab to its panel, which stands on the other side.
    <aside className="flex shrink-0 flex-row-reverse [--panel:22.5rem] @5xl:[--panel:26rem]">
      <ToolTabBar result={result} tool={tool} inputs={toolInputs} onOpenTool={layout.openTool} />
      <div
        inert={!tool}
        className={cn(
          'overflow-hidden duration-200 ease-out motion-safe:transition-[width]',
          tool ? 'w-(--panel)' : 'w-0',
        )}
      >
        <div className="flex h-full w-(--panel) flex-col border-l border-outline">
          {panelTool && <ToolPanelHeader tool={panelTool}>{panel}</ToolPanelHeader>}
        </div>
      </div>
    </aside>
  )
}
