/** What the page needs to lay editable letters over a drawn text. */

export { createTextSprite } from './clips/index.ts'
export { destroyTextLayout } from './raster/index.ts'
export type { RichTextStyleOptions } from './rich-text/index.ts'
