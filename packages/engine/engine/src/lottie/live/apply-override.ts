/*
 * Applies one property change to an animation that is already loaded, then redraws it. The path
 * picks a layer, the value is fitted to the kind of property, and the layer's own type decides
 * whether the shape setters or the text update receive it. Both write into the player's live
 * elements, so the current frame has to be rendered again afterwards.
 */
import {
  isLottieGradient,
  LOTTIE_SHAPE_LAYER,
  LOTTIE_TEXT_LAYER,
  type LottiePropertyType,
  type LottiePropertyValue,
} from '../document/index.ts'
import { findLottieElement, renderAgain } from './animation.ts'
import type { LiveAnimation, ShapeElement, TextElement } from './player-internals.ts'
import { retypeText } from './retype-text.ts'
import { recolourShapes, setGradients, setStrokeWidths } from './shape-overrides.ts'

type Change = { type: LottiePropertyType; value: LottiePropertyValue }

const changeShapes = (element: ShapeElement, path: string, { type, value }: Change): void => {
  if (isLottieGradient(value)) {
    if (type === 'gradient-fill-color') setGradients(element, 'gf', path, value)
    if (type === 'gradient-stroke-color') setGradients(element, 'gs', path, value)
  } else if (Array.isArray(value)) {
    recolourShapes(element, type === 'fill-color' ? 'fl' : 'st', path, value)
  } else if (type === 'stroke-width') {
    setStrokeWidths(element, Number(value))
  }
}

/**
 * `Title/t/d/k/2/s/fc` gives keyframe 2. A path of this form also marks the change as one for a
 * text layer.
 */
const TEXT_COLOUR_PATH = /\/t\/d\/k\/(\d+)\/s\/fc$/

const TEXT_FIELDS: Partial<Record<LottiePropertyType, string>> = {
  'fill-color': 'fc',
  'stroke-color': 'sc',
  'stroke-width': 'sw',
}

const changeText = (element: TextElement, path: string, { type, value }: Change): void => {
  if (type === 'text') return retypeText(element, String(value))
  const field = TEXT_FIELDS[type]
  if (!field) return
  // A path of any other form means the first keyframe.
  const keyframe = Number(TEXT_COLOUR_PATH.exec(path)?.[1] ?? 0)
  if (keyframe === 0) return element.updateDocumentData({ [field]: value }, 0)
  // The player's own update would give a later keyframe the words of the first.
  const { textProperty } = element
  // For a keyframe that doesn't exist, the value goes into a throwaway object and the data stays
  // as it was.
  Object.assign(textProperty.data.d.k[keyframe]?.s ?? {}, { [field]: value })
  textProperty['_isFirstFrame'] = true
}

/** One colour for a gradient paints it evenly; a gradient for one colour gives its first stop. */
const suitedTo = ({ type, value }: Change): Change => {
  if (!type.startsWith('gradient-')) {
    return { type, value: isLottieGradient(value) ? value.colorValues[0]! : value }
  }
  if (!Array.isArray(value)) return { type, value }
  // Red `[1, 0, 0]` becomes red at stop 0 and at stop 1, with no alpha stops.
  const even = { colorStops: [0, 1], colorValues: [value, value], alphaStops: [], alphaValues: [] }
  return { type, value: even }
}

/** A colour reaches every fill, or every stroke, of the layer on the path. False without a layer. */
export const applyLottieOverride = (
  animation: LiveAnimation,
  path: string,
  change: Change,
): boolean => {
  const isOfText = change.type === 'text' || TEXT_COLOUR_PATH.test(path)
  // Layers of different types may share a name. If none suits, the first on the path still comes
  // back, so the type is checked again below.
  const element = findLottieElement(
    animation,
    path,
    ({ data }) => (data.ty === LOTTIE_TEXT_LAYER) === isOfText,
  )
  if (!element) return false
  if (element.data.ty === LOTTIE_SHAPE_LAYER)
    changeShapes(element as ShapeElement, path, suitedTo(change))
  if (element.data.ty === LOTTIE_TEXT_LAYER)
    changeText(element as TextElement, path, suitedTo(change))
  renderAgain(animation)
  return true
}
