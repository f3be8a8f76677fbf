/*
 * Swaps methods of the player for the engine's own, so that text, fonts, masks and opacity are
 * handled here. It plays a tiny document with one text layer, reaches the classes through the
 * objects this builds, and writes the new methods on their prototypes. Afterwards the probe
 * animation is destroyed and its leftovers are taken out of the page, whether or not the swap
 * succeeded.
 */
import {
  clipToMasks,
  createAnimation,
  destroyAnimation,
  multiplyOpacity,
  type PlayerModule,
  type TextElement,
} from '../live/index.ts'
import { glyphOrMeasured, loadLottieFonts } from './font-registration.ts'
import {
  buildLottieTextStyle,
  fillTextCached,
  measureLottieTextBounds,
  rendererFillText,
  rendererStrokeText,
  renderLottieTextLetters,
  strokeTextCached,
} from './letters.ts'

let lottieTextPatchInstalled = false

/**
 * A Lottie property without keyframes: with a at 0, k is the value itself.
 */
const still = (k: number | number[]) => ({ a: 0, k })

/** The player exports none of its classes; one text layer makes it build all that are needed. */
const probeDocument = () => ({
  v: '5.12.2',
  w: 1,
  h: 1,
  fr: 1,
  ip: 0,
  op: 1,
  assets: [],
  fonts: { list: [{ fName: 'probe', fFamily: 'sans-serif', fStyle: 'Regular', ascent: 75 }] },
  layers: [
    {
      ty: 5,
      ind: 1,
      ip: 0,
      op: 1,
      st: 0,
      sr: 1,
      ks: {
        o: still(100),
        r: still(0),
        p: still([0, 0, 0]),
        a: still([0, 0, 0]),
        s: still([100, 100, 100]),
      },
      t: {
        d: { k: [{ t: 0, s: { s: 1, f: 'probe', t: '', j: 0, tr: 0, lh: 1, ls: 0 } }] },
        p: {},
        m: { g: 1, a: still([0, 0]) },
        a: [],
      },
    },
  ],
})

/**
 * Writing to the prototype reaches every object that shares it, including those made before the
 * patch.
 */
const replaceMethods = (instance: object, methods: object): void => {
  Object.assign(Object.getPrototypeOf(instance), methods)
}

/** Makes the player draw text in the page's fonts. By itself it draws only a document's glyphs. */
export const installLottieTextPatch = (player: PlayerModule): void => {
  if (lottieTextPatchInstalled) return
  // Remembers where the body ended, so the cleanup can remove just what the probe appended after
  // it. This must be read before the animation is created.
  const lastOfPage = document.body.lastChild
  const probe = createAnimation(player, new OffscreenCanvas(1, 1))
  try {
    probe.setupAnimation(probeDocument())
    const { renderer } = probe
    const [textElement] = renderer.elements as (TextElement | undefined)[]
    // Checked before the first replacement, so a probe without a text element leaves the player as
    // it was.
    if (!textElement) throw new Error("The Lottie player's probe built no text element")
    replaceMethods(renderer.globalData.fontManager, {
      addFonts: loadLottieFonts,
      getCharData: glyphOrMeasured,
    })
    replaceMethods(textElement, {
      buildNewText: buildLottieTextStyle,
      renderInnerContent: renderLottieTextLetters,
      sourceRectAtTime: measureLottieTextBounds,
    })
    replaceMethods(renderer.contextData, { fillText: fillTextCached, strokeText: strokeTextCached })
    replaceMethods(renderer.contextData, { opacity: multiplyOpacity })
    replaceMethods(textElement.maskManager, { renderFrame: clipToMasks })
    // These pass the call on to the context data, whose own text methods were replaced above.
    replaceMethods(renderer, { fillText: rendererFillText, strokeText: rendererStrokeText })
    // Set last, so an installation that threw on the way can be tried again.
    lottieTextPatchInstalled = true
  } finally {
    destroyAnimation(probe)
    // The player's own font registration leaves a measuring element in the page.
    while (document.body.lastChild !== lastOfPage) document.body.lastChild?.remove()
  }
}
