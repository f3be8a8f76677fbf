/*
 * Writes new colours, stroke widths and gradients into a shape layer that the player has already
 * built. The layer's data and the player's live items are walked side by side to find the styles
 * of one kind, each with its path of names. A setter then changes the live value, and the data
 * where later copies need it. Where the property's path names a keyframe of a style, that keyframe
 * can be changed instead of the whole animation.
 */
import { layerNameOf, type LottieGradient } from '../document/index.ts'
import type { LiveProperty, ShapeData, ShapeElement, ShapeItem } from './player-internals.ts'

/** The player's mark for a property that has not been computed for any frame. */
const NO_FRAME = -999_999

type Style = { shape: ShapeData; item: ShapeItem; path: string }

type KeyframeEnd = { index: number; end: string }

/**
 * Both lists must run in parallel, as a shape finds its item by index alone. Groups are entered
 * but not yielded themselves.
 */
function* stylesAmong(
  shapes: ShapeData[],
  items: ShapeItem[],
  parentPath: string,
): Generator<Style> {
  for (const [index, shape] of shapes.entries()) {
    const item = items[index]
    if (!item) continue
    const path = `${parentPath}/${shape.nm || 'Shape'}`
    if (shape.ty === 'gr') yield* stylesAmong(shape.it ?? [], item.it, path)
    else yield { shape, item, path }
  }
}

const stylesOf = ({ shapesData, itemsData, data }: ShapeElement, kind: string): Style[] =>
  [...stylesAmong(shapesData, itemsData, `/${layerNameOf(data)}`)].filter(
    ({ shape }) => shape.ty === kind,
  )

/** The keyframe of a style that a property's path names, if it names one of this style. */
const keyframeEndOf = (propertyPath: string, style: Style): KeyframeEnd | undefined => {
  // `Box/Group/Fill/c/k/2/s` splits into owner `/Box/Group/Fill`, index 2 and end `s`.
  const [, owner, index, end] =
    /^(.*)\/(?:c|g\/k)\/k\/(\d+)\/([se])$/s.exec(`/${propertyPath}`) ?? []
  // The owner may start with the names of outer compositions, so only its end is compared. The
  // leading slash keeps `Box` from matching `BigBox`.
  return owner?.endsWith(style.path) ? { index: Number(index), end: end! } : undefined
}

const writeKeyframe = (
  property: LiveProperty<unknown>,
  { index, end }: KeyframeEnd,
  value: number[],
): void => {
  const keyframe = property.keyframes?.[index]
  if (!keyframe) return
  keyframe[end] = value
  // Without this reset the player could reuse what it computed for the same frame from the old
  // keyframe.
  Object.assign(property['_caching'] ?? {}, { lastFrame: NO_FRAME, lastIndex: 0 })
}

/** From now on the property keeps its value, whatever its keyframes say. */
const hold = <Value>(property: LiveProperty<Value>, value: Value): void => {
  // An empty sequence also tells `setGradients` that the property no longer moves.
  property.effectsSequence = []
  property.v = value
}

// Values also go into the layer's data, from which a repeater makes its later copies.

export const recolourShapes = (
  element: ShapeElement,
  kind: 'fl' | 'st',
  path: string,
  [red = 0, green = 0, blue = 0, alpha]: number[],
): void => {
  // Data and keyframes take channels from 0 to 1, live values from 0 to 255: 0.5 is 127.5 live and
  // 127 in the CSS colour. A missing or zero alpha becomes 1.
  const channels = [red, green, blue, alpha || 1]
  const live = channels.map((channel) => channel * 255)
  for (const style of stylesOf(element, kind)) {
    const { shape, item } = style
    item.style.co = `rgb(${live.slice(0, 3).map(Math.floor).join(',')})`
    item.c.v = Float32Array.from(live)
    if (!item.c.keyframes) shape.c = { k: channels }
    const keyframeEnd = keyframeEndOf(path, style)
    if (keyframeEnd) writeKeyframe(item.c, keyframeEnd, channels)
  }
}

export const setStrokeWidths = (element: ShapeElement, width: number): void => {
  for (const { shape, item } of stylesOf(element, 'st')) {
    shape.w = { k: width }
    item.style.wi = width
    hold(item.w, width)
  }
}

const replaceGradient = (
  { shape, item }: Style,
  gradient: LottieGradient,
  numbers: number[],
): void => {
  const { colorStops, alphaStops } = gradient
  Object.assign(shape.g!, { p: colorStops.length, k: { k: numbers } })
  // Four numbers for each colour stop come first, then two for each alpha stop: two of both make 8
  // + 4 = 12.
  const colours = numbers.slice(0, colorStops.length * 4)
  const opacities = numbers.slice(colours.length)
  hold(item.g.prop, numbers)
  Object.assign(item.g, {
    c: Uint8ClampedArray.from(colours, (number, index) => number * (index % 4 === 0 ? 100 : 255)),
    o: Float32Array.from(opacities, (number, index) => number * (index % 2 === 0 ? 100 : 1)),
    _hasOpacity: alphaStops.length > 0,
    _collapsable: alphaStops.length === colorStops.length,
  })
  // Drops the gradient built from the old stops, so that a new one is made.
  item.style.grd = undefined
}

export const setGradients = (
  element: ShapeElement,
  kind: 'gf' | 'gs',
  path: string,
  gradient: LottieGradient,
): void => {
  const { colorStops, colorValues, alphaStops, alphaValues } = gradient
  const numbers = [
    ...colorStops.flatMap((offset, index) => [offset, ...colorValues[index]!.slice(0, 3)]),
    ...alphaStops.flatMap((offset, index) => [offset, alphaValues[index]!]),
  ]
  for (const style of stylesOf(element, kind)) {
    const { prop } = style.item.g
    const keyframeEnd = keyframeEndOf(path, style)
    const isMoving = prop.effectsSequence.length > 0
    // An animated gradient changes only through a path that names one of its keyframes.
    if (isMoving && !keyframeEnd) continue
    // Keyframes can only be blended with ones of as many stops.
    const fitsKeyframes = style.shape.g?.p === colorStops.length && prop.v.length === numbers.length
    // A moving gradient whose stops don't fit loses its animation and holds the new one
    // throughout.
    if (isMoving && keyframeEnd && fitsKeyframes) writeKeyframe(prop, keyframeEnd, numbers)
    else replaceGradient(style, gradient, numbers)
  }
}
