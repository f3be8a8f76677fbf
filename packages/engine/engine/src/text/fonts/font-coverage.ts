/*
 * Remembers which characters, weights and styles the faces of a family offer, and warns on the
 * console when a text asks for more. Coverage has to be recorded before an audit can find
 * anything; a family without a record is passed over in silence. Each gap is reported once for as
 * long as the module lives.
 */
import { familyListOf, type FontFamilyValue } from './family-names.ts'
import { resolveFontFamily } from './font-catalogue.ts'

type CodePointRange = [first: number, last: number]

export type FontCoverage = {
  /** Absent where one face covers every code point. */
  ranges?: CodePointRange[]
  weights: Set<number>
  italic: boolean
}

type FaceFacts = Pick<FontFace, 'weight' | 'style' | 'unicodeRange'>

const LAST_CODE_POINT = 0x10ffff
const KEYWORD_WEIGHTS: Record<string, number> = {
  bold: 700,
  bolder: 700,
  normal: 400,
  lighter: 300,
}

const FONT_AUDIT_SCRIPTS = [
  'Latin',
  'Greek',
  'Cyrillic',
  'Armenian',
  'Hebrew',
  'Arabic',
  'Devanagari',
  'Bengali',
  'Thai',
  'Georgian',
  'Hangul',
  'Hiragana',
  'Katakana',
  'Han',
]

/**
 * Keyed by the exact family name. The audit looks it up under the resolved spelling, so faces must
 * be recorded under that one.
 */
const fontCoverageRegistry = new Map<string, FontCoverage>()
const reportedFontGaps = new Set<string>()

export function recordFontCoverage(family: string, faces: readonly FaceFacts[]): void {
  fontCoverageRegistry.set(family, fontCoverageOf(faces))
}

export function fontCoverageOf(faces: readonly FaceFacts[]): FontCoverage {
  // Every weight of a family repeats the same ranges.
  const pieces = new Set(faces.flatMap(({ unicodeRange }) => unicodeRange.split(',')))
  const ranges = [...pieces].map(rangeOf)
  // One range over all of Unicode makes the others irrelevant, and the character check can then be
  // skipped.
  const isComplete = ranges.some(([first, last]) => first === 0 && last >= LAST_CODE_POINT)
  return {
    ranges: isComplete ? undefined : ranges,
    weights: new Set(faces.map(({ weight }) => weightOf(weight))),
    italic: faces.some(({ style }) => style !== 'normal'),
  }
}

function rangeOf(piece: string): CodePointRange {
  // A single code point is its own end, so U+20AC covers just itself.
  const [first = '', last = first] = piece.trim().replace(/^U\+/i, '').split('-')
  // Question marks stand for any hex digit: U+4?? runs from 400 to 4FF.
  return [parseInt(first.replaceAll('?', '0'), 16), parseInt(last.replaceAll('?', 'F'), 16)]
}

/**
 * Keywords become numbers, so bold and 700 compare as equal. Another word gives NaN, which the
 * audit does not check.
 */
const weightOf = (weight: string | number = 'normal'): number =>
  KEYWORD_WEIGHTS[weight] ?? Number(weight)

/** Tells developers, once for each gap, what the browser makes up or borrows from the system. */
export function auditFontCoverage(
  text: string,
  fontFamily: FontFamilyValue,
  fontWeight?: string | number,
  fontStyle?: string,
): void {
  // Only the first family of a list is audited, not its fallbacks.
  const family = resolveFontFamily(familyListOf(fontFamily)[0] ?? '')?.family
  const coverage = family && fontCoverageRegistry.get(family)
  if (!coverage) return
  const warn = (gap: string, message: string): void => {
    if (reportedFontGaps.has(`${family}|${gap}`)) return
    reportedFontGaps.add(`${family}|${gap}`)
    console.warn(`Font ${family} ${message}`)
  }

  const weight = weightOf(fontWeight)
  if (Number.isFinite(weight) && !coverage.weights.has(weight)) {
    const shipped = [...coverage.weights].join(', ')
    warn(
      `weight|${weight}`,
      `ships no weight ${weight} (${shipped}): the browser draws it with another weight or synthesizes it`,
    )
  }
  if ((fontStyle === 'italic' || fontStyle === 'oblique') && !coverage.italic) {
    warn(`style|${fontStyle}`, `ships no ${fontStyle} face: the browser synthesizes it`)
  }
  // The gap is named by script, so a text in an uncovered script gives one warning with its first
  // character, not one for each letter.
  for (const character of uncoveredCharacters(text, coverage)) {
    const script = scriptOf(character)
    const code = character.codePointAt(0)!.toString(16).toUpperCase().padStart(4, '0')
    warn(
      `script|${script}`,
      `has no ${script} characters (first: U+${code}): the browser draws them with a system font`,
    )
  }
}

function uncoveredCharacters(text: string, { ranges }: FontCoverage): string[] {
  if (!ranges) return []
  // Spreading splits by code point, so an emoji outside the basic plane stays in one piece. Spaces
  // and control characters, up to 32, need no glyph and are ignored.
  return [...new Set(text)].filter((character) => {
    const code = character.codePointAt(0)!
    return code > 32 && !ranges.some(([first, last]) => code >= first && code <= last)
  })
}

function scriptOf(character: string): string {
  // Asked first, because pictographs belong to none of the listed scripts and would end up as
  // other.
  if (/\p{Extended_Pictographic}/u.test(character)) return 'emoji'
  const isOf = (script: string) => new RegExp(`\\p{Script=${script}}`, 'u').test(character)
  return FONT_AUDIT_SCRIPTS.find(isOf) ?? 'other'
}
