/*
 * Declares what the settings bar can offer and for which selection. Each entry pairs a rule with
 * either a control of its own or a side panel to open, and the bar filters the list on each
 * render. The order here is the order on screen, and entries of one group must stay next to each
 * other, because a divider appears wherever the group changes.
 */
import { isFramedClip, isVisualClip, type TimelineItem } from '@kavrix/editor-document'
import { CropIcon } from 'lucide-react'
import type { ComponentType } from 'react'

import type { TranslationKey } from '../../foundation/locale/index.ts'
import type { EditorHost, SidePanelId } from '../host/index.ts'
import { CaptionStyleToolbar } from '../panels/captions/caption-style-toolbar.tsx'
import { audioClipOfSelection, backgroundTarget } from '../panels/clip/index.ts'
import { hasLottieTargets, LottieToolbar } from '../panels/lottie/lottie-toolbar.tsx'
import { TextStyleToolbar } from '../panels/text/toolbar/index.ts'
import {
  AudioEntryControl,
  BackgroundButton,
  type BarControlProps,
  OpacityControl,
  RadiusControl,
} from './clip-controls.tsx'
import { StrokeControl } from './stroke-control.tsx'

/**
 * Rules receive the host as well, since some selections, such as captions, are recognised by it
 * and not by the items.
 */
type Rule = (items: readonly TimelineItem[], host: EditorHost) => boolean

/** A divider stands between entries of different groups. */
type Entry = { id: string; group: 'kind' | 'look' | 'place'; applies: Rule }

export type PanelEntry = Entry & { panel: SidePanelId; label: TranslationKey; icon?: ComponentType }

/**
 * The presence of Control tells the two kinds apart, in the type and in the bar alike.
 */
type SettingsBarEntry = PanelEntry | (Entry & { Control: ComponentType<BarControlProps> })

/**
 * The length is checked first, which is what makes reading items[0] valid for an empty selection.
 */
function singleItemOf(...kinds: TimelineItem['kind'][]): Rule {
  return (items) => items.length === 1 && kinds.includes(items[0]!.kind)
}

/**
 * One matching rule is enough. With captions selected and no items, the opacity entry fails its
 * first two rules and applies through the third.
 */
function anyOf(...rules: Rule[]): Rule {
  return (items, host) => rules.some((rule) => rule(items, host))
}

const isCaptionSelection: Rule = (_items, { selection }) => selection.kind === 'caption'
const isFramed: Rule = (items) => items.length === 1 && isFramedClip(items[0])
const isVisual: Rule = (items) => items.length === 1 && isVisualClip(items[0])

/**
 * A video with sound yields Filters, then Radius to Audio, then Crop and Editor: three groups with
 * two dividers.
 */
export const settingsBarEntries: readonly SettingsBarEntry[] = [
  { id: 'text', group: 'kind', applies: singleItemOf('text'), Control: TextStyleToolbar },
  {
    id: 'lottie',
    group: 'kind',
    // Decided by the host alone, so the number of selected items plays no part.
    applies: (_items, host) => hasLottieTargets(host),
    Control: LottieToolbar,
  },
  { id: 'captions', group: 'kind', applies: isCaptionSelection, Control: CaptionStyleToolbar },
  {
    id: 'filters',
    group: 'kind',
    applies: isFramed,
    panel: 'filters',
    label: 'editor:forms.labels.filters',
  },
  { id: 'radius', group: 'look', applies: isFramed, Control: RadiusControl },
  {
    id: 'opacity',
    group: 'look',
    applies: anyOf(isVisual, singleItemOf('group'), isCaptionSelection),
    Control: OpacityControl,
  },
  { id: 'stroke', group: 'look', applies: isFramed, Control: StrokeControl },
  {
    id: 'background',
    group: 'look',
    // The bar checks canOpenPanel only for panel entries. This one has a Control that opens a
    // panel, so it has to ask for itself.
    applies: (_items, host) =>
      host.canOpenPanel('background') && backgroundTarget(host) !== undefined,
    Control: BackgroundButton,
  },
  {
    id: 'audio',
    group: 'look',
    // Asks for an audio clip behind the item rather than for its kind, so a video with sound
    // qualifies too.
    applies: (items, { project }) =>
      items.length === 1 && audioClipOfSelection(project, [items[0]!.id]) !== undefined,
    Control: AudioEntryControl,
  },
  {
    id: 'crop',
    group: 'place',
    applies: isFramed,
    panel: 'crop',
    label: 'editor:forms.crop.title',
    icon: CropIcon,
  },
  {
    id: 'position',
    group: 'place',
    applies: anyOf((items) => items.length > 1, singleItemOf('text', 'group'), isCaptionSelection),
    panel: 'position',
    label: 'editor:forms.labels.position',
  },
  {
    id: 'editor',
    group: 'place',
    applies: isVisual,
    panel: 'editor',
    label: 'editor:forms.labels.editor',
  },
]
