/*
 * Draws the white picture of a clip's mask, or of its border, into a texture requested from the
 * compositor. A small display tree is built around the middle of the picture, holding either a
 * shape or a glyph, then replayed into the target and destroyed.
 */
import type { ClipMask, ClipStroke } from '@kavrix/editor-document'

import {
  type Compositor,
  type CompositorTexture,
  maxTextureSizeOf,
  replayDisplayTree,
  requestRaster,
  type Size,
} from '../../compositor/index.ts'
import { Container, Graphics, type Sprite } from '../../scene-graph/index.ts'
import { dashOutline } from './dash-outline.ts'
import { drawShapePath } from './draw-shape.ts'
import { renderGlyphMaskCanvas } from './glyph-mask.ts'

const WHITE = 0xffffff

/** A cached texture that is white inside the mask or, given a border, along its outline. */
export function renderFrameMask(
  compositor: Compositor,
  key: string,
  width: number,
  height: number,
  mask: ClipMask,
  borderWidth = 0,
  contentSize: Size = { width, height },
  borderStyle: ClipStroke['style'] = 'solid',
): CompositorTexture {
  const render = (target: CompositorTexture): void => {
    const root = new Container()
    try {
      // The shape is drawn at its own aspect ratio and then stretched to the content. With ratio 1
      // and content of 160 by 80 it is 80 wide and scaled by 2 across.
      const shapeWidth = mask.aspectRatio
        ? contentSize.height * mask.aspectRatio
        : contentSize.width
      root.position.set(width / 2, height / 2)
      root.scale.x = contentSize.width / shapeWidth
      // A glyph with a border adds nothing to the tree, so its texture stays empty.
      if (mask.shape !== 'glyph') {
        const shape = root.addChild(shapeOf(mask, shapeWidth, height, borderWidth))
        if (borderWidth > 0 && borderStyle !== 'solid') {
          dashOutline(shape, borderStyle, borderWidth, WHITE)
        }
      } else if (borderWidth === 0)
        root.addChild(glyphOf(compositor, mask.char, shapeWidth, contentSize, { width, height }))
      // The root has no parent, so it borrows one while the transforms are brought up to date for
      // the replay.
      const parent = root.enableTempParent()
      root.updateTransform()
      root.disableTempParent(parent)
      replayDisplayTree(
        compositor,
        root,
        target,
        { x: 0, y: 0, width, height, root: true },
        refuseText,
      )
    } finally {
      // Runs even when drawing throws, and also frees the canvas texture made for a glyph.
      root.destroy({ children: true, texture: true, baseTexture: true })
    }
  }
  const produce = () => ({ width, height, metadata: undefined, render })
  // Only the picture's size is added to the key. Mask, border, style and content size must be told
  // apart by the caller's key.
  return requestRaster(compositor, JSON.stringify([width, height, key]), produce).handle
}

/**
 * A border replaces the fill, so the inside of an outline stays transparent.
 */
function shapeOf(mask: ClipMask, width: number, height: number, borderWidth: number): Graphics {
  const graphics = new Graphics()
  drawShapePath(graphics, {
    shapeType: mask.shape,
    width,
    height,
    color: WHITE,
    ...(borderWidth > 0 && { borderWidth, borderColor: WHITE, skipFill: true }),
    ...(mask.shape === 'star' && { starPoints: mask.points, starInnerRadius: mask.innerRadius }),
  })
  return graphics
}

function glyphOf(
  { gl }: Compositor,
  char: string,
  shapeWidth: number,
  { width, height }: Size,
  picture: Size,
): Sprite {
  // Twice the box, so that a capital fills it.
  const shown = {
    width: Math.min(1, picture.width / (2 * width)),
    height: Math.min(1, picture.height / (2 * height)),
  }
  const largest = maxTextureSizeOf(gl)
  // The prefix is needed because the glyph renderer takes the character from what follows it.
  const sprite = renderGlyphMaskCanvas(`letter_${char}`, shapeWidth, height, largest, shown)
  // The sprite arrives at scale 0.5, where it covers the given size. At 1 it spans twice that.
  sprite.scale.set(1)
  return sprite
}

function refuseText(): never {
  throw new Error('A frame mask draws no text')
}
