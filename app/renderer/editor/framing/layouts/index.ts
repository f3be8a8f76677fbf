/** The sixteen layouts and their pictures. Loads neither the engine nor the editor. */

export {
  type FramingLayout,
  framingLayoutById,
  framingLayouts,
  LAYOUT_CANVAS,
  type LayoutRectangle,
  type LayoutShot,
} from './layout-table.ts'
export { LayoutThumbnail, shotColourOf } from './layout-thumbnail.tsx'
