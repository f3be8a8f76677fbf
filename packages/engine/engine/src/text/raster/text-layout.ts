/*
 * Walks a built text's display tree, parents before children, and frees that tree together with
 * its filters and textures.
 */
import { Container, type DisplayObject, type Filter } from '../../scene-graph/index.ts'
import type { RichTextObject } from '../rich-text/index.ts'

export type TextBounds = { x: number; y: number; width: number; height: number }

/** A built text and its local bounds at the time when it was built. */
export type TextLayout<Sprite extends RichTextObject = RichTextObject> = {
  sprite: Sprite
  bounds: TextBounds
}

export function forEachNode(root: DisplayObject, visit: (node: DisplayObject) => void): void {
  visit(root)
  if (root instanceof Container) for (const child of root.children) forEachNode(child, visit)
}

export function destroyTextLayout({ sprite }: TextLayout): void {
  // Gathered first, while the tree can still be walked, and in a set, so that a filter shared by
  // several nodes is destroyed once.
  const filters = new Set<Filter>()
  forEachNode(sprite, (node) => node.filters?.forEach((filter) => filters.add(filter)))
  for (const filter of filters) filter.destroy()
  sprite.destroy({ children: true, texture: true, baseTexture: true })
}
