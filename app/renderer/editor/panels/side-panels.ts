import type { ComponentType } from 'react'

import { FramingLayoutsPanel } from '../framing/index.ts'
import type { SidePanelId, SidePanelProps } from '../host/index.ts'

export type SidePanels = Partial<Record<SidePanelId, ComponentType<SidePanelProps>>>

export const sidePanels: SidePanels = {
  layout: FramingLayoutsPanel,
}
