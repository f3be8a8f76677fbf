/*
 * Registers the fonts of a Lottie document with a font manager and finds the width of letters,
 * from a glyph or by measuring. Each listed font gets a measurer and two hidden probes in the
 * page, then is requested according to its origin. The loaded flags on the font objects decide
 * whether the manager counts as loaded at once or looks again after a short delay. Glyph lookup
 * reads the chars and fonts of the same manager, so it relies on the fonts having been added.
 */
import type { FontManager, FontProbe, Glyph, LottieFont } from '../live/index.ts'
import { hasFontFace, loadFontFile } from './font-files.ts'
import { fontOriginOf, lottieFontMeasurer } from './font-style.ts'

const FIRST_CHECK_MS = 100

/** Hidden letters whose width changes when the family arrives. */
const createFontProbe = (families: string, fallback: string): FontProbe => {
  // The outer span holds the fallback font and the place off screen; the inner one inherits both
  // until the named family is set on it alone.
  const parent = document.createElement('span')
  parent.setAttribute('aria-hidden', 'true')
  Object.assign(parent.style, {
    position: 'absolute',
    left: '-10000px',
    top: '-10000px',
    font: `normal normal normal 300px ${fallback}`,
    letterSpacing: '0',
  })
  const node = parent.appendChild(document.createElement('span'))
  node.textContent = 'giItT1WQy@!-/#'
  document.body.append(parent)
  // Has to be read before the family is set below, so that w is the width in the fallback font
  // alone.
  const w = node.offsetWidth
  // A generic name in front of the fallback would match first and hide it: 'Roboto,monospace' with
  // the fallback sans-serif becomes 'Roboto, sans-serif'.
  const named = families.split(',').filter((name) => name !== 'sans-serif' && name !== 'monospace')
  node.style.fontFamily = `${named.join(',')}, ${fallback}`
  return { node, w, parent }
}

const stylesheetLinkOf = ({ fPath, fOrigin, origin }: LottieFont): HTMLLinkElement => {
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: fPath })
  link.setAttribute('f-forigin', String(fOrigin))
  link.setAttribute('f-origin', String(origin))
  return link
}

const requestFont = (font: LottieFont, container: Element): void => {
  const path = font.fPath!
  switch (fontOriginOf(font)) {
    case 'file':
      // A face that the page already has counts as loaded at once. Otherwise the flag turns true
      // when the shared load succeeds, and a failure leaves it false.
      font.loaded = hasFontFace(font)
      // The player's build reports the files that fail.
      if (!font.loaded)
        loadFontFile(font).then(
          () => (font.loaded = true),
          () => {},
        )
      break
    case 'stylesheet': {
      const links = document.querySelectorAll<HTMLLinkElement>(
        'link[f-forigin="g"], link[f-origin="1"]',
      )
      // One marked link whose address contains the path is enough, so players that want the same
      // stylesheet do not add it again.
      if ([...links].some(({ href }) => href.includes(path))) break
      document.body.append(Object.assign(stylesheetLinkOf(font), { type: 'text/css' }))
      break
    }
    case 'script': {
      const scripts = document.querySelectorAll<HTMLScriptElement>(
        'script[f-forigin="t"], script[f-origin="2"]',
      )
      if (![...scripts].some(({ src }) => src === path)) container.append(stylesheetLinkOf(font))
    }
  }
}

/**
 * Changes the font object in place and returns the same one, so later writes to loaded are seen
 * through the manager's list as well.
 */
const measured = (font: LottieFont): LottieFont =>
  Object.assign(font, { helper: lottieFontMeasurer(font), cache: {} })

export function loadLottieFonts(
  this: FontManager,
  fontData: { list?: LottieFont[] } | undefined,
  container: Element,
): void {
  // Given chars, even an empty list, or no body to hold the probes, nothing is requested: the
  // fonts only get their measurers and the manager is loaded at once.
  if (!fontData || this.chars || !document.body) {
    if (fontData) this.fonts = fontData.list?.map(measured)
    this.isLoaded = true
    return
  }
  if (!Array.isArray(fontData.list)) throw new Error('Lottie data failed')
  for (const font of fontData.list) {
    this.fonts?.push(measured(font))
    // A font without a path has nothing to wait for. One with a path starts as false, and
    // requestFont may correct that.
    font.loaded = !font.fPath
    font.monoCase = createFontProbe(String(font.fFamily), 'monospace')
    font.sansCase = createFontProbe(String(font.fFamily), 'sans-serif')
    requestFont(font, container)
  }
  // An empty list passes this test, so it needs no later check.
  if (fontData.list.every(({ loaded }) => loaded)) this.isLoaded = true
  else setTimeout(() => this.checkLoadedFonts(), FIRST_CHECK_MS)
}

/** New words may need letters that the document brings no glyphs for; the page's font has them. */
export function glyphOrMeasured(
  this: FontManager,
  letter: string,
  style?: string,
  family?: string,
): Pick<Glyph, 'w'> {
  const isOfFont = (font: { style?: string; fFamily?: string }): boolean =>
    font.style === style && font.fFamily === family
  const glyph = this.chars?.find((each) => each.ch === letter && isOfFont(each))
  if (glyph) return glyph
  const font = this.fonts?.find(({ fStyle, fFamily }) => isOfFont({ style: fStyle, fFamily }))
  // Only a width is made up here, with no outline. If no font has this style and family, the name
  // passed on is undefined.
  return { w: this.measureText(letter, font?.fName, 100) }
}
