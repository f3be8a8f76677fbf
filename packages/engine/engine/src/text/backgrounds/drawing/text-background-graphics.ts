/*
 * Draws the layered backgrounds of a text into two containers, one for what lies behind the glyphs
 * and one for what lies before them. Each `draw` empties both, pads a box for each layer, lets
 * `drawLook` make the parts, and wraps them in a group that turns about the centre of the box.
 * Groups that can move later are kept in `tracked`, which `animate` poses and `offsetFragment`
 * shifts. A picture that is still loading yields no texture; its arrival only calls
 * `onPictureArrived`, and drawing again is up to the owner.
 */
import { Container, Graphics, type Texture } from '../../../scene-graph/index.ts'
import {
  type BackgroundLayer,
  layerTargetOf,
  type Pair,
  type TextureFit,
} from '../background-layer.ts'
import { centreOf, type Rect } from '../geometry/rectangles.ts'
import { paddedBackgroundBox } from '../geometry/shapes.ts'
import {
  type BackgroundPicture,
  pictureTextureOf,
  registeredPictureOf,
} from './background-pictures.ts'
import { CanvasTextureCache } from './canvas-texture-cache.ts'
import { drawLook } from './looks.ts'
import { poseLayer, type TrackedBackgroundLayer } from './pose-layer.ts'

/** Layers around one line, word or run. */
export type BackgroundFragment = {
  key: string
  rect: Rect
  spec: readonly BackgroundLayer[]
  /**
   * Handed to `drawLook`; layers around the whole block get 0 instead.
   */
  index: number
  count: number
  time?: unknown
}

export type BackgroundDrawRequest = {
  textBounds: Rect
  /**
   * Padding and offset of a layer's box are multiples of this, so a background grows with its
   * text.
   */
  fontSizePx: number
  spec?: readonly BackgroundLayer[] | null
  /** A plain rounded box, drawn only when there are no layers. */
  legacy?: { color: string | number; opacity: number; radiusPx: number } | null
  fragments?: readonly BackgroundFragment[]
}

/** Draws the backgrounds of one text: `view` goes behind its glyphs, `frontView` before them. */
export class TextBackgroundGraphics {
  private back?: Container
  private front?: Container
  private tracked: TrackedBackgroundLayer[] = []
  private destroyed = false
  private readonly cache = new CanvasTextureCache()
  /** By address; without a picture while it loads and after it has failed. */
  private readonly requested = new Map<string, BackgroundPicture | undefined>()
  private readonly onPictureArrived: () => void

  constructor(onPictureArrived: () => void) {
    this.onPictureArrived = onPictureArrived
  }

  /** Made anew when the owner has destroyed it with its other children. */
  get view(): Container {
    if (!this.back || this.back.destroyed) this.back = new Container()
    return this.back
  }

  get frontView(): Container {
    if (!this.front || this.front.destroyed) this.front = new Container()
    return this.front
  }

  draw({ textBounds, fontSizePx, spec, legacy, fragments = [] }: BackgroundDrawRequest): void {
    this.clear()
    if (this.destroyed) return
    for (const layer of spec ?? []) {
      // Layers with another target are passed over here and appear only where a fragment carries
      // them in its own `spec`.
      if (layerTargetOf(layer) === 'block') this.drawLayer(layer, textBounds, fontSizePx)
    }
    // An empty `spec` counts as no layers, so the plain box still shows; a `spec` whose layers all
    // have other targets hides it.
    if (legacy && !spec?.length) {
      const { x, y, width, height } = textBounds
      const box = this.view.addChild(new Graphics())
      box.beginFill(legacy.color).drawRoundedRect(x, y, width, height, legacy.radiusPx).endFill()
      box.alpha = legacy.opacity
    }
    for (const fragment of fragments) {
      for (const layer of fragment.spec) this.drawLayer(layer, fragment.rect, fontSizePx, fragment)
    }
    // Without this, tracked groups would stay unposed until the owner next calls `animate`.
    this.animate()
  }

  /** Moves every layer to the pose that it carries. */
  animate(): void {
    // The owner can destroy a group together with its parent while it is still listed here.
    for (const tracked of this.tracked) if (!tracked.group.destroyed) poseLayer(tracked)
  }

  /** Takes effect at the next `animate`. */
  offsetFragment(fragmentKey: string, offset: Pair): void {
    // One key can match several groups: one for each layer of the fragment, and a second where a
    // layer also has a front part.
    for (const tracked of this.tracked) {
      if (tracked.fragmentKey === fragmentKey) tracked.offset = offset
    }
  }

  destroy(): void {
    // Set first, so that a picture still on its way is ignored when it arrives and a later `draw`
    // adds nothing.
    this.destroyed = true
    this.clear()
    this.cache.destroy()
    this.requested.clear()
    this.view.destroy()
    this.frontView.destroy()
  }

  protected pictureOf(address: string): BackgroundPicture | undefined {
    // Asks `has` and not for the value: a stored `undefined` means already requested, so a loading
    // or failed address is not fetched again at every draw.
    if (this.requested.has(address)) return this.requested.get(address)
    this.requested.set(address, undefined)
    const image = new Image()
    // Has to precede `src`, which starts the request; without it, an image from another origin
    // would taint a canvas and be refused by WebGL.
    image.crossOrigin = 'anonymous'
    image.onload = () => {
      if (this.destroyed) return
      this.requested.set(address, image)
      this.onPictureArrived()
    }
    image.src = address
    return undefined
  }

  private textureOf(address: string, fit: TextureFit): Texture | undefined {
    const picture = this.pictureOf(address)
    return picture && pictureTextureOf(picture, fit)
  }

  private clear(): void {
    for (const view of [this.view, this.frontView]) {
      for (const child of view.removeChildren()) child.destroy({ children: true })
    }
    this.tracked = []
  }

  private drawLayer(
    layer: BackgroundLayer,
    around: Rect,
    fontSizePx: number,
    fragment?: BackgroundFragment,
  ): void {
    const box = paddedBackgroundBox(around, fontSizePx, layer.box)
    // Negative padding can use up the whole box: a text 100 wide at font size 50 with -1 on the
    // left and right is left with a width of 0.
    if (box.width <= 0 || box.height <= 0) return
    const { behind, front, redraw } = drawLook({
      layer,
      box,
      fontSizePx,
      // Two layers may carry one id, but no two have one place.
      key: String(this.view.children.length),
      index: fragment?.index ?? 0,
      cache: this.cache,
      pictureOf: (address, fit) => this.textureOf(address, fit),
    })
    if (behind.length === 0) return

    const placement = {
      layer,
      box,
      fontSizePx,
      fragmentKey: fragment?.key,
      offset: [0, 0] as const,
      drawnAt: 1,
    }
    // Only the back group carries `redraw`; the front group shares the rest of the placement.
    this.addGroup(this.view, behind, { ...placement, redraw })
    if (front) this.addGroup(this.frontView, [front], placement)
  }

  private addGroup(
    view: Container,
    parts: Container[],
    placement: Omit<TrackedBackgroundLayer, 'group'>,
  ): void {
    const { layer, box, fragmentKey } = placement
    const group = view.addChild(new Container())
    group.addChild(...parts)
    // With pivot and position both at the centre, the parts keep the coordinates they were drawn
    // in, and rotation leaves the centre in place. For a 100 by 40 box at 0, 0 both are 50, 20.
    group.pivot.copyFrom(centreOf(box))
    group.position.copyFrom(group.pivot)
    group.angle = layer.box?.rotation ?? 0
    // Other groups keep the pose set above for as long as they live, so `animate` need not visit
    // them.
    if (layer.animation?.state || fragmentKey !== undefined || layer.box?.crop) {
      this.tracked.push({ ...placement, group })
    }
  }
}

/** Takes its pictures from the registry, so that a frame never shows one missing. */
export class PictureTextBackgroundGraphics extends TextBackgroundGraphics {
  /**
   * Bypasses the loading and the `requested` map, so `onPictureArrived` is not called from here.
   */
  protected override pictureOf(key: string): BackgroundPicture {
    return registeredPictureOf(key)
  }
}
