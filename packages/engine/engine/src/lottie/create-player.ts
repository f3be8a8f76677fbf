/*
 * Turns a loaded Lottie asset into a player that draws single frames on an offscreen canvas.
 * Creation prepares fonts and images in a copy of the document, loads that copy into an animation
 * and then applies the overrides, gathering issues from these steps instead of failing on them.
 * The render function and destroy share that one animation and canvas, so each frame drawn
 * replaces the last. Whoever receives the player must call destroy to release the animation and
 * the image URLs.
 */
import type { LottieOverride, PaletteSlots } from '@kavrix/editor-document'

import type { Size } from '../compositor/index.ts'
import type { LoadedLottie } from '../opening/index.ts'
import {
  type LottieIssue,
  LottieLayerTree,
  lottieOverrideValue,
  type LottieProperty,
} from './document/index.ts'
import type { LottieFrame } from './frame-at.ts'
import {
  applyLottieOverride,
  createAnimation,
  destroyAnimation,
  errorOf,
  type LiveAnimation,
  loadDocument,
  loadPlayerModule,
  renderAgain,
  resizeAnimation,
} from './live/index.ts'
import { prepareFonts, stylesheetIssuesOf, unlistedFontIssuesOf } from './prepare-fonts.ts'
import { prepareImages } from './prepare-images.ts'
import { installLottieTextPatch } from './text/index.ts'

export type LottiePlayer = {
  canvas: OffscreenCanvas
  /** What is missing from the picture. */
  issues: LottieIssue[]
  /** Throws when the frame cannot be drawn. The size is the asset's own by default. */
  render(frame: LottieFrame, size?: Size): OffscreenCanvas
  destroy(): void
}

const PROPERTY_TYPES = {
  text: 'text',
  strokeWidth: 'stroke-width',
  fill: 'fill-color',
  stroke: 'stroke-color',
}

/**
 * A canvas needs at least one pixel each way: 0.4 becomes 1.
 */
const wholePixels = (length: number): number => Math.max(1, Math.round(length))

const applyOverride = (
  animation: LiveAnimation,
  properties: readonly LottieProperty[],
  override: LottieOverride,
  slots: PaletteSlots,
): LottieIssue[] => {
  const { path } = override
  const wanted = PROPERTY_TYPES[override.kind]
  // A fill or stroke may be a gradient in the document, so an override of kind fill matches both
  // `fill-color` and `gradient-fill-color` at its path.
  const type = properties.find(
    (property) => property.path === path && [wanted, `gradient-${wanted}`].includes(property.type),
  )?.type
  if (!type) {
    // An optional target that is absent is no issue.
    return override.optionalTarget
      ? []
      : [{ code: 'lottie-override-path', path, message: 'No editable property at path' }]
  }
  if (applyLottieOverride(animation, path, { type, value: lottieOverrideValue(override, slots) }))
    return []
  const message = `The player has no element at the path of this ${type} property`
  return [{ code: 'lottie-override-not-applied', path, message }]
}

const createRender = (
  animation: LiveAnimation,
  canvas: OffscreenCanvas,
  ownSize: Size,
): LottiePlayer['render'] => {
  // The player turns exceptions into events, and leaves the canvas in the middle of a drawing.
  let failure: Error | undefined
  let needsReset = true
  animation.addEventListener('error', ({ nativeError }) => (failure = errorOf(nativeError)))
  return (frame, size = ownSize) => {
    const [width, height] = [wholePixels(size.width), wholePixels(size.height)]
    // A reset is also due after an empty frame or a failed one, which both leave needsReset set.
    const isReset =
      needsReset || frame === 'empty' || canvas.width !== width || canvas.height !== height
    if (isReset) resizeAnimation(animation, width, height)
    // Set before drawing and cleared only at the end, so that a throw in between makes the next
    // call start from a clean canvas.
    needsReset = true
    // The resize above has already happened, and no frame is drawn after it.
    if (frame === 'empty') return canvas
    // An error of an earlier frame must not count against this one.
    failure = undefined
    animation.goToAndStop(frame, true)
    if (failure) throw failure
    // The player skips a frame that looks like the one before.
    if (isReset) renderAgain(animation)
    needsReset = false
    return canvas
  }
}

export const createLottiePlayer = async (
  asset: LoadedLottie,
  overrides: readonly LottieOverride[] = [],
  slots: PaletteSlots = {},
): Promise<LottiePlayer> => {
  const { properties } = LottieLayerTree.generatePropertiesFromLottie(asset.data)
  const player = await loadPlayerModule()
  installLottieTextPatch(player)
  // The preparation gets a copy, so that the asset's own data can serve other players and the
  // later check for unlisted fonts.
  const copy = structuredClone(asset.data)
  const canvas = new OffscreenCanvas(wholePixels(asset.width), wholePixels(asset.height))
  const animation = createAnimation(player, canvas)
  // prepareImages receives this list, and destroy revokes what is in it.
  const objectUrls: string[] = []
  const destroy = (): void => {
    destroyAnimation(animation)
    // Taking the URLs out of the list means that a second call does not revoke them again.
    for (const url of objectUrls.splice(0)) URL.revokeObjectURL(url)
  }
  try {
    const issues = (await Promise.all([prepareFonts(copy), prepareImages(copy, objectUrls)])).flat()
    await loadDocument(animation, copy)
    animation.setSubframe(true)
    issues.push(...unlistedFontIssuesOf(asset.data), ...stylesheetIssuesOf(animation))
    // Texts are at rest there, which tells how much room new words have.
    animation.goToAndStop(animation.totalFrames / 2, true)
    // Overrides come after loading, since they act on the elements of the live animation.
    issues.push(
      ...overrides.flatMap((override) => applyOverride(animation, properties, override, slots)),
    )
    return { canvas, issues, render: createRender(animation, canvas, asset), destroy }
  } catch (error) {
    // The caller gets no player to destroy in this case, so the resources are released here.
    destroy()
    throw error
  }
}
