/** The one door to the 2D scene-graph library. Its renderer is never used: we replay its trees. */
export {
  ALPHA_MODES,
  BaseTexture,
  BLEND_MODES,
  Color,
  DRAW_MODES,
  Filter,
  Matrix,
  MIPMAP_MODES,
  Point,
  Rectangle,
  SCALE_MODES,
  settings,
  Texture,
  WRAP_MODES,
} from '@pixi/core'
export { Container, DisplayObject, type IDestroyOptions } from '@pixi/display'
export { BlurFilter } from '@pixi/filter-blur'
export { Graphics, LINE_CAP, LINE_JOIN } from '@pixi/graphics'
export { Mesh, MeshMaterial } from '@pixi/mesh'
export { NineSlicePlane, SimplePlane } from '@pixi/mesh-extras'
export { Sprite } from '@pixi/sprite'
export { type ITextStyle, Text, TEXT_GRADIENT, TextStyle } from '@pixi/text'
