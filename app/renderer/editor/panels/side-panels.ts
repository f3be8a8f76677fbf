/*
 * Maps the id of a side panel to the component that draws it. The components share the same props,
 * so whoever opens a panel can render it without knowing which one it is.
 */
import type { ComponentType } from 'react'

import { FramingLayoutsPanel } from '../framing/index.ts'
import type { SidePanelId, SidePanelProps } from '../host/index.ts'
import { VoiceOverPanel } from '../voice-over/index.ts'
import { AssetsPanel } from './assets/index.ts'
import { AudioPanel } from './audio/index.ts'
import { CaptionAdvancedSettings, CaptionsPanel } from './captions/index.ts'
import {
  BackgroundPanel,
  ClipAudioPanel,
  CropPanel,
  EditorPanel,
  FiltersPanel,
  PositionPanel,
} from './clip/index.ts'
import { EffectsPanel } from './effects/index.ts'
import { EditTextPanel, LottieIconSwap, PalettePanel } from './lottie/index.ts'
import { MyMediaPanel } from './my-media/index.ts'
import { AdvancedTextSettings, TextAnimationPicker, TextSidebar } from './text/index.ts'
import { TransitionsPanel } from './transitions/index.ts'

/**
 * A Record over SidePanelId, so an id without a component, or an unknown key, fails the type
 * check.
 */
export type SidePanels = Record<SidePanelId, ComponentType<SidePanelProps>>

/**
 * Go by the entries and not by the sound of an id: 'text' leads to AssetsPanel, while 'stock'
 * leads to TextSidebar.
 */
export const sidePanels: SidePanels = {
  media: MyMediaPanel,
  stock: TextSidebar,
  'text-style': AdvancedTextSettings,
  'text-animation': TextAnimationPicker,
  'lottie-palette': PalettePanel,
  'lottie-text': EditTextPanel,
  'lottie-icon': LottieIconSwap,
  'caption-style': CaptionAdvancedSettings,
  subtitles: CaptionsPanel,
  text: AssetsPanel,
  audio: AudioPanel,
  background: BackgroundPanel,
  layout: FramingLayoutsPanel,
  effects: EffectsPanel,
  filters: FiltersPanel,
  transitions: TransitionsPanel,
  crop: CropPanel,
  position: PositionPanel,
  'clip-audio': ClipAudioPanel,
  editor: EditorPanel,
  voiceOver: VoiceOverPanel,
}
