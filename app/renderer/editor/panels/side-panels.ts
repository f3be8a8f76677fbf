import type { ComponentType } from 'react'

import { FramingLayoutsPanel } from '../framing/index.ts'
import type { SidePanelId, SidePanelProps } from '../host/index.ts'
import { VoiceOverPanel } from '../voice-over/index.ts'
import { AssetsPanel } from './assets/index.ts'
import { AudioPanel } from './audio/index.ts'
import { MyMediaPanel } from './my-media/index.ts'

export type SidePanels = Partial<Record<SidePanelId, ComponentType<SidePanelProps>>>

export const sidePanels: SidePanels = {
  media: MyMediaPanel,
  text: AssetsPanel,
  audio: AudioPanel,
  layout: FramingLayoutsPanel,
  voiceOver: VoiceOverPanel,
}
