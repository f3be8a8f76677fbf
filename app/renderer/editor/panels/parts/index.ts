/** What the side panels are laid out with. */

export { PanelBody, PanelFrame, PanelSection, TILE_RING } from './panel-layout.tsx'
export { ScrollingRow } from './scrolling-row.tsx'
export { useCloseWithout } from './use-close-without.ts'
