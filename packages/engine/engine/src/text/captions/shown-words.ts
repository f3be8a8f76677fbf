import type { CaptionWord, ResolvedCaptions } from '@kavrix/editor-document'

import { auditFontCoverage } from '../fonts/index.ts'
import { layoutGeneration } from '../raster/index.ts'

type Shown = { words: CaptionWord[]; auditedFor?: string }

/** Clips that are cut from one video share its transcript. */
const SPANS_KEPT = 16

const shownByTranscript = new WeakMap<CaptionWord[], Map<string, Shown>>()
const identities = new WeakMap<object, number>()
let lastIdentity = 0

/** The same list for the same words and span, so that a frame costs the same for any transcript. */
export function shownWordsOf(captions: ResolvedCaptions): CaptionWord[] {
  const { words, fromTicks, toTicks } = captions
  const spans = shownByTranscript.get(words) ?? new Map<string, Shown>()
  shownByTranscript.set(words, spans)
  const key = `${fromTicks}:${toTicks}`
  const shown = spans.get(key) ?? {
    words: words.filter(({ startTicks }) => startTicks >= fromTicks && startTicks < toTicks),
  }
  spans.set(key, shown)
  if (spans.size > SPANS_KEPT) spans.delete(spans.keys().next().value!)
  auditFonts(shown, captions)
  return shown.words
}

/** Stands for a list of words in a cache key. */
export function identityOf(words: readonly CaptionWord[]): number {
  if (!identities.has(words)) identities.set(words, ++lastIdentity)
  return identities.get(words)!
}

function auditFonts(shown: Shown, { settings: { style, activeWord } }: ResolvedCaptions): void {
  const fonts = [style, { ...style, ...activeWord }].map(
    ({ fontFamily, fontWeight, fontStyle }) => [fontFamily, fontWeight, fontStyle] as const,
  )
  const signature = JSON.stringify([layoutGeneration(), fonts])
  if (shown.auditedFor === signature) return
  shown.auditedFor = signature
  const text = shown.words.map((word) => word.text).join(' ')
  for (const font of fonts) auditFontCoverage(text, ...font)
}
