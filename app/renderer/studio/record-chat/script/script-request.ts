import { z } from 'zod'

import { FALLBACK_LOCALE, isSupportedLocale } from '../../../foundation/locale/index.ts'
import { BEAT_DIRECTIONS, BEAT_KINDS } from '../../capture/script/index.ts'

const SCRIPT_TARGET_SECONDS = 35
const TARGET_WORDS = { min: 60, max: 140 }

/** A script is still good without a hint that cannot be read. */
const hint = <Value>(schema: z.ZodType<Value>) => schema.optional().catch(undefined)

const beatSchema = z.object({
  id: z.string(),
  kind: z.enum(BEAT_KINDS),
  text: z.string(),
  direction: hint(z.enum(BEAT_DIRECTIONS)),
  emphasis: hint(z.string()),
  showThing: hint(z.string()),
})

export const scriptSchema = z.object({
  formatId: z.string(),
  beats: z
    .array(beatSchema)
    .min(1)
    .refine((beats) => new Set(beats.map(({ id }) => id)).size === beats.length),
  scriptId: hint(z.string()),
  locale: hint(z.string()),
})

function targetWordsOf(wpm: number): number {
  const spoken = Math.round((SCRIPT_TARGET_SECONDS * wpm) / 60)
  return Math.min(TARGET_WORDS.max, Math.max(TARGET_WORDS.min, spoken))
}

function scriptLocaleOf(locale: string): string {
  const language = locale.split(/[-_]/)[0]!.trim().toLowerCase()
  return isSupportedLocale(language) ? language : FALLBACK_LOCALE
}

export function scriptRequestOf(idea: string, locale: string, wpm: number) {
  return {
    idea,
    locale: scriptLocaleOf(locale),
    targetWords: targetWordsOf(wpm),
    referenceId: null,
    useReferenceContent: false,
  }
}
