/*
 * Matches a result's title and excerpt against a typed query by folding accents and case on both
 * sides and looking for a substring.
 */
import type { CollectionResult } from './collection-result.ts'

export function matchesResultSearch({ title, excerpt }: CollectionResult, query: string): boolean {
  return foldForSearch(`${title} ${excerpt ?? ''}`).includes(foldForSearch(query.trim()))
}

function foldForSearch(text: string): string {
  // NFD must come first: it splits 'é' into 'e' and a combining mark, which the next step can then
  // remove.
  return text
    .normalize('NFD')
    .replaceAll(/\p{Diacritic}/gu, '')
    .toLocaleLowerCase()
}
