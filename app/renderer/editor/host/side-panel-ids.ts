/**
 * Names the side panels and tells which tools are hidden in project mode. Outside it nothing is
 * hidden.
 */
export type SidePanelId =
  | 'media'
  | 'text'
  | 'stock'
  | 'audio'
  | 'background'
  | 'subtitles'
  | 'voiceOver'
  | 'layout'
  | 'transitions'
  | 'effects'
  | 'text-animation'
  | 'caption-style'
  | 'text-style'
  | 'lottie-palette'
  | 'lottie-text'
  | 'lottie-icon'
  | 'filters'
  | 'clip-audio'
  | 'crop'
  | 'position'
  | 'editor'

const hiddenToolsInProjectMode: ReadonlySet<SidePanelId> = new Set([
  'text',
  'audio',
  'subtitles',
  'voiceOver',
  'transitions',
  'effects',
  'background',
  'text-animation',
  'caption-style',
])

/**
 * One shared set, so repeated calls return the same reference and do not upset memos.
 */
const NO_TOOLS: ReadonlySet<SidePanelId> = new Set()

export function hiddenToolsFor(isProjectMode: boolean): ReadonlySet<SidePanelId> {
  return isProjectMode ? hiddenToolsInProjectMode : NO_TOOLS
}
