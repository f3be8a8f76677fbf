import { allLayersOf, layerListsOf } from '../document/index.ts'
import { setOpacity } from './canvas-state.ts'
import type { MattedElement } from './player-internals.ts'

const INVERTED_MATTE = 2
/** Beyond all numbers that editors give to layers. */
const FREE_LAYER_NUMBER = 1_000_000
const LUMINANCE_FILTER = 'lottie-luminance'

/** A layer's matte is the one just above it, whatever their numbers; the player counts back by one. */
export const nameMattes = (document: unknown): void => {
  for (const layers of layerListsOf(document)) {
    for (const [index, layer] of layers.entries()) {
      if (!layer.tt || 'tp' in layer) continue
      const matte = layers[index - 1]
      if (matte) {
        matte.ind ??= FREE_LAYER_NUMBER + index
        layer.tp = matte.ind
      } else {
        // The player would fail on a matte that isn't there.
        delete layer.tt
      }
    }
  }
}

/** The player fails on a matte whose brightness counts, so it is told of an ordinary one. */
export const markLuminanceMattes = (document: unknown): void => {
  for (const layer of allLayersOf(document)) {
    if (layer.tt === 3 || layer.tt === 4)
      Object.assign(layer, { tt: layer.tt - 2, hasLuminanceMatte: true })
  }
}

/** Only the canvas of an element can use a filter, and only one of its own page. */
const createLuminanceContext = (): CanvasRenderingContext2D => {
  const create = (name: string, attributes: object, ...children: Element[]): Element => {
    const element = document.createElementNS('http://www.w3.org/2000/svg', name)
    for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, value)
    element.append(...children)
    return element
  }
  const matrix = create('feColorMatrix', { type: 'luminanceToAlpha' })
  const inBytes = { 'color-interpolation-filters': 'sRGB' }
  const filter = create('filter', { id: LUMINANCE_FILTER, ...inBytes }, matrix)
  document.body.append(create('svg', { display: 'none' }, filter))
  return document.createElement('canvas').getContext('2d')!
}

let luminanceContext: CanvasRenderingContext2D | undefined

const luminanceOf = (picture: OffscreenCanvas): HTMLCanvasElement => {
  luminanceContext ??= createLuminanceContext()
  const { canvas } = luminanceContext
  const { width, height } = Object.assign(canvas, { width: picture.width, height: picture.height })
  luminanceContext.fillRect(0, 0, width, height)
  luminanceContext.drawImage(picture, 0, 0)
  luminanceContext.globalCompositeOperation = 'copy'
  luminanceContext.filter = `url(#${LUMINANCE_FILTER})`
  luminanceContext.drawImage(canvas, 0, 0)
  return canvas
}

/**
 * Cuts a layer out by its matte and lays it over what the player has set aside. The player's own
 * way fades all of that together with the composition, and forgets how the layer blends.
 */
export function exitMattedLayer(this: MattedElement): void {
  const { buffers, canvasContext: context, comp, data, globalData } = this
  const [beneath, content] = buffers
  const { canvas, globalCompositeOperation: blending } = context
  const state = globalData.renderer.contextData
  const replaceCanvas = (draw: () => void): void => {
    context.save()
    context.resetTransform()
    context.clearRect(0, 0, canvas.width, canvas.height)
    draw()
    context.restore()
  }

  const contentContext = content.getContext('2d')!
  contentContext.globalCompositeOperation = 'copy'
  contentContext.drawImage(canvas, 0, 0)
  replaceCanvas(() => {})
  const { opacity } = state.stack[state.cArrPos]!
  setOpacity(state, 1)
  comp.getElementById(data.tp).renderFrame(true)
  contentContext.globalCompositeOperation =
    data.tt === INVERTED_MATTE ? 'destination-out' : 'destination-in'
  contentContext.drawImage(data.hasLuminanceMatte ? luminanceOf(canvas) : canvas, 0, 0)
  replaceCanvas(() => {
    context.globalCompositeOperation = 'source-over'
    context.drawImage(beneath, 0, 0)
    context.globalCompositeOperation = blending
    context.drawImage(content, 0, 0)
  })
  setOpacity(state, opacity)
  // The matte may have left another blend mode behind.
  globalData.blendMode = undefined
}
