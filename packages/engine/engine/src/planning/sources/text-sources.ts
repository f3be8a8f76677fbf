/*
 * Turns the state of a text's fonts into an answer or a status line. The fonts state of the store
 * is kept per caller, so both functions need the same caller key.
 */
import { prepareTextFonts } from '../../text/clips/index.ts'
import { fontFamiliesLoaded, FontUnknownError } from '../../text/fonts/index.ts'
import type { TextDemand } from '../plans/index.ts'
import type { SourceStore } from './source-store.ts'
import type { SourceAnswer, SourceIssue } from './visual-source.ts'

/**
 * An unknown family will not appear by asking again, whereas a failed load may succeed later;
 * `retryable` tells them apart.
 */
function fontIssueOf({ key, families }: TextDemand, cause: Error): SourceIssue {
  if (cause instanceof FontUnknownError) {
    return { code: 'font-unknown', message: `${key}: ${cause.message}`, cause, retryable: false }
  }
  const message = `Could not load the fonts of ${key} (${families.join(', ')}): ${cause.message}`
  return { code: 'font-load', message, cause, retryable: true }
}

export function resolveText(store: SourceStore, caller: string, demand: TextDemand): SourceAnswer {
  const { ready, layout, error } = prepareTextFonts(store.text, caller, demand)
  if (ready) return { source: { kind: 'text', layout } }
  // An empty answer means that the fonts are still loading.
  return error ? { error: fontIssueOf(demand, error) } : {}
}

export function fontsStatusOf(store: SourceStore, caller: string, demand: TextDemand): string {
  const entry = store.text.entries.get(caller)
  if (entry?.error) return `fonts failed: ${entry.error.message}`
  // A caller without an entry can still be ready, when its families were loaded for another text.
  if (entry?.loaded || fontFamiliesLoaded(demand.families)) return 'fonts ready'
  return `fonts loading (${demand.families.join(', ')})`
}
