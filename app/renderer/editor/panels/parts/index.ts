/** What the side panels are laid out with. */

export { PanelBody, PanelFrame, PanelSection, TILE_RING } from './panel-layout.tsx'
export { ScrollingRow } from './scrolling-row.tsx'
export { useCloseWithout } from './use-close-without.ts'
export { CatalogNote } from './catalog-note.tsx'
export { NamedTile, TileGrid, TilePicture } from './tiles.tsx'
export { PreviewTile } from './preview-tile.tsx'
export { LoadFailure } from './load-failure.tsx'
export { PanelOpener } from './panel-opener.tsx'
