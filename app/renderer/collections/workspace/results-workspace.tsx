import { useState } from 'react'

import { ToolContent } from '../../clip-tools/shell/index.ts'
import { cn, useMovable } from '../../design-system/index.ts'
import { MobileStudioLayout } from '../phone/index.ts'
import { ResultStage } from '../stage/index.ts'
import { WorkspaceLayout, type WorkspaceLayoutProps } from './workspace-layout.tsx'

type ResultsWorkspaceProps = Pick<WorkspaceLayoutProps, 'screen' | 'chat' | 'isArriving'> & {
  isNarrow: boolean
}

/** The stage, the open tool and the chat live on when the window gets narrow or wide. */
export function ResultsWorkspace({ screen, chat, isNarrow, isArriving }: ResultsWorkspaceProps) {
  const { selected, layout, toolContent } = screen
  const { panelTool } = layout
  const [outputsChoice, chooseOutputs] = useState(isArriving ? false : null)
  const [wasNarrow, setWasNarrow] = useState(isNarrow)
  if (isNarrow && !wasNarrow) setWasNarrow(true)
  const stage = useMovable(
    selected && (
      <ResultStage
        isCompact={isNarrow}
        result={selected}
        editorHref={screen.editorHref}
        stageClassName={cn(
          isNarrow && ['flex-initial', layout.tool ? 'h-[calc(48dvh-7rem)]' : 'h-[65dvh]'],
        )}
      />
    ),
    isNarrow,
  )
  const tool = useMovable(
    selected && panelTool && (
      <ToolContent key={panelTool} tool={panelTool} result={selected} {...toolContent} />
    ),
    isNarrow,
  )
  const places = { screen, chat, stage: stage.place, tool: tool.place }
  return (
    <>
      {stage.source}
      {tool.source}
      {isNarrow ? (
        <MobileStudioLayout {...places} />
      ) : (
        <WorkspaceLayout
          {...places}
          isArriving={isArriving}
          isFirstView={!wasNarrow}
          outputsChoice={outputsChoice}
          chooseOutputs={chooseOutputs}
        />
      )}
    </>
  )
}
