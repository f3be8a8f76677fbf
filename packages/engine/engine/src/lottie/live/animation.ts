import { allLayersOf, layerNameOf } from '../document/index.ts'
import { forgetAppliedStyles } from './canvas-state.ts'
import { exitMattedLayer, markLuminanceMattes, nameMattes } from './mattes.ts'
import type { LayerElement, LiveAnimation, PlayerModule } from './player-internals.ts'

const LOAD_LIMIT_MS = 10_000

export const errorOf = (failure: unknown): Error =>
  failure instanceof Error ? failure : new Error(String(failure))

/** The light build: the full one runs code that it finds in documents. */
export const loadPlayerModule = async (): Promise<PlayerModule> => {
  // @ts-expect-error The package declares no types for its module builds.
  const build = await import('lottie-web/build/player/esm/lottie_light_canvas.min.js')
  return build.default
}

/** Only pictures are wanted, and the stand-in that the player has for a sound fails when used. */
const SILENCE = { volume() {}, pause() {}, rate() {} }

/** Without a document yet, so that listeners are in place before the first error. */
export const createAnimation = (player: PlayerModule, canvas: OffscreenCanvas): LiveAnimation =>
  player.loadAnimation({
    renderer: 'canvas',
    loop: false,
    autoplay: false,
    autoloadSegments: false,
    audioFactory: () => SILENCE,
    rendererSettings: {
      context: canvas.getContext('2d'),
      clearCanvas: true,
      progressiveLoad: false,
      preserveAspectRatio: 'none',
    },
  })

export const loadDocument = async (animation: LiveAnimation, document: unknown): Promise<void> => {
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  const giveUp = (): void => reject(new Error('Lottie data failed'))
  const timer = setTimeout(giveUp, LOAD_LIMIT_MS)
  animation.addEventListener('DOMLoaded', resolve)
  animation.addEventListener('data_failed', giveUp)
  animation.addEventListener('error', ({ nativeError }) => reject(errorOf(nativeError)))
  // Layers that waited for images or fonts are built in a callback, where nobody would catch.
  const checkLoaded = animation.checkLoaded.bind(animation)
  animation.checkLoaded = () => {
    try {
      checkLoaded()
    } catch (error) {
      animation.triggerConfigError(error)
    }
  }
  markLuminanceMattes(document)
  nameMattes(document)
  // Without a blend mode of its own, a layer would take that of the one before.
  for (const layer of allLayersOf(document)) layer.bm ??= 0
  try {
    animation.setupAnimation(document)
    if (animation.isLoaded) resolve()
  } catch (error) {
    reject(error)
  }
  await promise.finally(() => clearTimeout(timer))
  const matted = [...descendantsOf(animation.renderer)].filter(({ buffers }) => buffers)
  for (const element of matted) element.exitLayer = exitMattedLayer
  // The first frame has been drawn already.
  if (matted.length > 0) renderAgain(animation)
}

export const renderAgain = ({ renderer }: LiveAnimation): void =>
  renderer.renderFrame(renderer.renderedFrame, true)

function* descendantsOf({
  elements = [],
}: Pick<LayerElement, 'elements'>): Generator<LayerElement> {
  for (const element of elements) {
    if (!element) continue
    yield element
    yield* descendantsOf(element)
  }
}

/** Leaves an empty canvas in its first state, and a player that knows so. */
export const resizeAnimation = (animation: LiveAnimation, width: number, height: number): void => {
  const { renderer } = animation
  forgetAppliedStyles(renderer.contextData)
  renderer.contextData.currentOpacity = 1
  renderer.globalData.blendMode = undefined
  // Matte buffers keep the size they were made with and would crop a larger picture.
  for (const { buffers = [] } of descendantsOf(renderer)) {
    for (const buffer of buffers) Object.assign(buffer, { width, height })
  }
  // Spares a drawing of the old frame at the new size.
  renderer.renderedFrame = -1
  animation.resize(width, height)
}

export const destroyAnimation = (animation: LiveAnimation): void => {
  const fonts = animation.renderer?.globalData.fontManager?.fonts
  for (const font of Array.isArray(fonts) ? fonts : []) {
    // A font check that is still running leaves loaded fonts alone.
    font.loaded = true
    font.monoCase?.parent?.remove()
    font.sansCase?.parent?.remove()
  }
  // A layer that was only half built cannot take itself apart, and must not keep the rest alive.
  if (animation.renderer) animation.renderer.elements = []
  animation.destroy()
}

function* elementsAt(
  { elements = [] }: Pick<LayerElement, 'elements'>,
  path: string,
): Generator<LayerElement> {
  for (const element of elements) {
    if (!element) continue
    const name = layerNameOf(element.data)
    if (path !== name && !path.startsWith(`${name}/`)) continue
    const rest = path.slice(name.length + 1)
    if (rest && element.elements) yield* elementsAt(element, rest)
    else yield element
  }
}

/**
 * The deepest layer on a property's path; the rest of the path leads into that layer. Names may
 * hold slashes, and of layers with one name the first that `suits` is meant.
 */
export const findLottieElement = (
  { renderer }: LiveAnimation,
  path: string,
  suits: (element: LayerElement) => boolean,
): LayerElement | undefined => {
  const elements = [...elementsAt(renderer, path)]
  return elements.find(suits) ?? elements[0]
}
