import { loadFontFamilies } from '../text/fonts/index.ts'
import {
  allLayersOf,
  fieldOf,
  LOTTIE_TEXT_LAYER,
  type LottieIssue,
  recordsOf,
} from './document/index.ts'
import { errorOf, type LiveAnimation, type LottieFont } from './live/index.ts'
import { fontOriginOf, loadFontFile } from './text/index.ts'

const unavailable = (path: string, message: string): LottieIssue => ({
  code: 'lottie-font-unavailable',
  path,
  message,
})

const fontsOf = (document: unknown): LottieFont[] => recordsOf(fieldOf(document, 'fonts', 'list'))

const loadFont = async (font: LottieFont): Promise<LottieIssue[]> => {
  const isFile = fontOriginOf(font) === 'file'
  try {
    await (isFile ? loadFontFile(font) : loadFontFamilies([String(font.fFamily)]))
    return []
  } catch (error) {
    const subject = isFile ? `Font file ${font.fPath}` : `Hosted family ${font.fFamily}`
    // The player would ask for the file once more and wait seconds for it.
    if (isFile) font.fPath = ''
    return [
      unavailable(`fonts/${font.fName}`, `${subject} did not load: ${errorOf(error).message}`),
    ]
  }
}

/** Loads the fonts of a player's own copy of a document, before any letter is measured. */
export const prepareFonts = async (copy: unknown): Promise<LottieIssue[]> =>
  (await Promise.all(fontsOf(copy).map(loadFont))).flat()

export const unlistedFontIssuesOf = (document: unknown): LottieIssue[] => {
  const listed = new Set<unknown>(fontsOf(document).map(({ fName }) => fName))
  return allLayersOf(document)
    .filter((layer) => layer.ty === LOTTIE_TEXT_LAYER)
    .flatMap((layer) =>
      recordsOf(fieldOf(layer, 't', 'd', 'k'))
        .map((keyframe) => fieldOf(keyframe, 's', 'f'))
        .filter((name) => !listed.has(name))
        .map((name) =>
          unavailable(
            `layers/${layer.nm}`,
            `Text layer names font ${name}, which the animation does not list`,
          ),
        ),
    )
}

/** Fonts of a document with glyph data are never waited for, and have no mark. */
export const stylesheetIssuesOf = ({ renderer }: LiveAnimation): LottieIssue[] =>
  (renderer.globalData.fontManager.fonts ?? [])
    .filter(
      (font) =>
        font.loaded === false && ['stylesheet', 'script'].includes(fontOriginOf(font) ?? ''),
    )
    .map(({ fName, fFamily, fPath }) =>
      unavailable(`fonts/${fName}`, `Stylesheet font ${fFamily} (${fPath}) did not load`),
    )
