import { parseAsStringLiteral, useQueryState } from 'nuqs'
import { useEffect, useEffectEvent, useState } from 'react'

import type { CollectionResult } from '../../../features/collection-results/index.ts'
import {
  CLIPS_STUDIO_TOOLS,
  type ClipsStudioTool,
  type ToolInputs,
  toolUnavailableReason,
} from './tool-availability.ts'

const toolParser = parseAsStringLiteral(CLIPS_STUDIO_TOOLS).withOptions({ history: 'replace' })

export const useToolParameter = () => useQueryState('tool', toolParser)

export function useActiveTool() {
  const [tool, setTool] = useToolParameter()
  const [lastTool, setLastTool] = useState(tool)
  const [isCollapsed, setCollapsed] = useState(false)
  // Framing needs the room; the list returns as it was when that tool is left, by whatever way.
  const [isCollapsedInFraming, setCollapsedInFraming] = useState(true)
  const isFraming = tool === 'framing'
  if (tool !== null && tool !== lastTool) setLastTool(tool)
  if (!isFraming && !isCollapsedInFraming) setCollapsedInFraming(true)

  return {
    tool,
    isPanelOpen: tool !== null,
    /** A closing panel keeps its content. */
    panelTool: tool ?? lastTool,
    openTool: (next: ClipsStudioTool | null) => void setTool(next === tool ? null : next),
    closeTool: () => void setTool(null),
    isResultsCollapsed: isFraming ? isCollapsedInFraming : isCollapsed,
    toggleResults: () => (isFraming ? setCollapsedInFraming : setCollapsed)((was) => !was),
  }
}

export function useCloseUnavailableTool(
  tool: ClipsStudioTool | null,
  result: CollectionResult | null | undefined,
  inputs: ToolInputs,
  close: () => void,
): void {
  const reason = tool && result && toolUnavailableReason(tool, result, inputs)
  const unavailable = reason === 'not_for_this_result' ? tool : null
  const closeTool = useEffectEvent(close)
  useEffect(() => {
    if (unavailable) closeTool()
  }, [unavailable])
}
