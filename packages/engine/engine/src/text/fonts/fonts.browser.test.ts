/*
 * These browser tests run the font service against real stylesheets and font files, and look at
 * what reaches `document.fonts`. They follow a family from its name through stylesheet and file to
 * the loaded state, then through the per-picture state that remembers failures. The page's fonts
 * and the engine configuration are shared by all tests, so each test loads families of its own and
 * the configuration is set again before each one.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { fontFacesGeneration } from '../../compositor/index.ts'
import { configureEngine, engineConfiguration } from '../../configuration/index.ts'
import { configureTestFonts } from '../../testing/test-fonts.ts'
import { fontCoverageOf } from './font-coverage.ts'
import {
  auditFontCoverage,
  beginTextFontsPass,
  createTextFontsState,
  demandTextFonts,
  endTextFontsPass,
  fontCatalog,
  fontFamiliesLoaded,
  hostedFontCatalog,
  hostedFontWeights,
  loadFontFamilies,
  registerCustomFont,
  styleFontFamilies,
  textFontsReady,
} from './index.ts'

const FONT_FILE = '/kavrix-static/fonts/komika-axis.ttf'
/**
 * The quotes are removed because a browser may report a family name with or without them.
 */
const facesOf = (family: string) =>
  [...document.fonts].filter((face) => face.family.replaceAll('"', '') === family)

beforeEach(configureTestFonts)

test('the service knows every family of the catalogue', async () => {
  // The catalogue begins with the hosted families, so as many entries as there are hosted ones are
  // taken from its start.
  const hosted = fontCatalog.slice(0, hostedFontCatalog.length)
  const sheets = await Promise.all(hosted.map(async ({ cssUrl }) => (await fetch(cssUrl)).text()))
  // Comparing the families left over with an empty list makes a failure name them.
  expect(hosted.filter((_, index) => !sheets[index]!.includes('@font-face'))).toEqual([])
  // Lower case finds Lato too, and a name such as Other gets the weights 400 and 700.
  expect(['lato', 'Komika Axis', 'Other'].map(hostedFontWeights)).toEqual([
    [400, 700, 900],
    [400],
    [400, 700],
  ])
})

test('a family loads once, however it is spelt and however many ask', async () => {
  const generation = fontFacesGeneration()
  // The two calls overlap, so the second has to join the load that the first began.
  await Promise.all([
    loadFontFamilies([" 'jersey 10' ", 'Komika Axis']),
    loadFontFamilies(['Jersey 10']),
  ])
  // By now the load is over, so this call takes the path for families already loaded.
  await loadFontFamilies(['"JERSEY 10"'])
  // A second load would add the same faces again, and their ranges would appear twice.
  const ranges = facesOf('Jersey 10').map(({ unicodeRange }) => unicodeRange)
  expect(ranges).toEqual([...new Set(ranges)])
  expect(ranges.length).toBeGreaterThan(0)
  expect(fontFamiliesLoaded(['jersey 10', 'komika axis'])).toBe(true)
  expect(fontFacesGeneration()).toBeGreaterThan(generation)
})

test('each failure says what failed, adds nothing, and a later try succeeds', async () => {
  await expect(loadFontFamilies(['Nope'])).rejects.toMatchObject({
    name: 'FontUnknownError',
    family: 'Nope',
  })
  // A style without a family ends up as the empty name, which has a message of its own.
  await expect(loadFontFamilies(styleFontFamilies([{}]))).rejects.toThrow('names no font family')

  // The closing # of the data addresses turns whatever is appended to the base into a fragment, so
  // the stylesheet stays as written. In the case with two faces the first one is good, which shows
  // that one bad file keeps the whole family out.
  const failures: [base: string, message: string][] = [
    ['data:text/css,@font-face { font-weight: 400 }#', 'Font stylesheet Anton contains no faces'],
    ['blob:nothing', 'Font stylesheet Anton: Failed to fetch'],
    [`${location.origin}/web-fonts/anton/files`, 'Font stylesheet Anton: HTTP 404'],
    [
      `data:text/css,@font-face { src: url(${FONT_FILE}) } @font-face { src: url('data:,no-font') }#`,
      'Font file Anton is not a font the browser reads: ',
    ],
    [
      'data:text/css,@font-face { src: url(/web-fonts/anton/files/none) }#',
      'Font file Anton: HTTP 404',
    ],
  ]
  // Every round asks for the same family, which works only because a failed load is not remembered
  // here.
  for (const [fontStylesheetBase, message] of failures) {
    configureEngine({ ...engineConfiguration, fontStylesheetBase })
    await expect(loadFontFamilies(['Anton'])).rejects.toThrow(message)
  }
  expect(facesOf('Anton')).toEqual([])
  configureTestFonts()
  await loadFontFamilies(['Anton'])
  expect(fontFamiliesLoaded(['Anton'])).toBe(true)
})

test('a gap in a family is reported once', async () => {
  await loadFontFamilies(['Squada One'])
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  auditFontCoverage('Plain text', 'Squada One', 'normal')
  // Bold counts as 700. This call meets all four gaps at once: weight, italic, Han and emoji.
  auditFontCoverage('a 漢字 🙂', ['Squada One'], 'bold', 'italic')
  // The same gaps under another spelling of family and weight must add no warning.
  auditFontCoverage('字', 'squada one', '700', 'italic')
  expect(warn.mock.calls.flat()).toEqual([
    'Font Squada One ships no weight 700 (400): the browser draws it with another weight or synthesizes it',
    'Font Squada One ships no italic face: the browser synthesizes it',
    'Font Squada One has no Han characters (first: U+6F22): the browser draws them with a system font',
    'Font Squada One has no emoji characters (first: U+1F642): the browser draws them with a system font',
  ])
  // Each question mark stands for any hex digit, so U+4?? runs from 0x400 to 0x4ff. A single code
  // point is a range with equal ends, and full coverage gives undefined, meaning no limit.
  const rangesOf = (unicodeRange: string) =>
    fontCoverageOf([{ weight: 'normal', style: 'normal', unicodeRange }]).ranges
  expect([rangesOf('U+4??, u+20'), rangesOf('U+0-10FFFF')]).toEqual([
    [
      [0x400, 0x4ff],
      [0x20, 0x20],
    ],
    undefined,
  ])
})

test('a picture remembers a failure until no text has asked for the family for a pass', async () => {
  const state = createTextFontsState(() => undefined)
  // One pass in which the given owners ask for the family. Awaiting `fonts` does not throw on a
  // failed load, so the error is read from the entry afterwards.
  const pass = async (...owners: string[]) => {
    beginTextFontsPass(state)
    const entries = owners.map((owner) => demandTextFonts(state, owner, ['Own']))
    endTextFontsPass(state)
    await Promise.all(entries.map(({ fonts }) => fonts))
    return entries.map((entry) => entry.error?.message ?? textFontsReady(entry))
  }
  registerCustomFont('Own', '/web-fonts/anton/files/none')
  expect(await pass('title')).toEqual(['Font file Own: HTTP 404'])
  registerCustomFont('Own', FONT_FILE)
  // The file is good by now, but the failure is still remembered, even for another owner.
  expect(await pass('another')).toEqual(['Font file Own: HTTP 404'])
  // A pass in which nobody asks makes the state forget the failure.
  await pass()
  expect(await pass('title')).toEqual([true])
})

test('a text that stays on screen tries again for its font, but not for an unknown one', async () => {
  const state = createTextFontsState(() => undefined)
  // Gives the error before and after the wait. The time handed over moves the clock ahead without
  // any real waiting.
  const demand = async (family: string, afterMs: number) => {
    const entry = demandTextFonts(state, family, [family], performance.now() + afterMs)
    const { error } = entry
    await entry.fonts
    return [error?.message, entry.error?.message]
  }
  const failure = 'Font file Late: HTTP 404'
  registerCustomFont('Late', '/web-fonts/anton/files/none')
  expect(await demand('Late', 0)).toEqual([undefined, failure])
  registerCustomFont('Late', FONT_FILE)
  expect(await demand('Late', 1000)).toEqual([failure, failure])
  // One second was too soon, six are enough. The old failure stays readable until the new try has
  // succeeded.
  expect(await demand('Late', 6000)).toEqual([failure, undefined])
  expect(fontFamiliesLoaded(['Late'])).toBe(true)

  const { fonts } = demandTextFonts(state, 'Nope', ['Nope'])
  await fonts
  // The very same promise shows that no new try was started.
  expect(demandTextFonts(state, 'Nope', ['Nope'], performance.now() + 6000).fonts).toBe(fonts)
})
