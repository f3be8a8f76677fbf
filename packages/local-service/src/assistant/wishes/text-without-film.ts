import type { Mention } from '../../film-names/film-mentions.ts'

const CLIPS =
  /^ (?:[\p{L}]+ )?(?:clips?|ones?|shorts?|reels?|teasers?|summar(?:y|ies)|recaps?|edits?|first|second|third|last|two|three|\d)\b/iu
const LINK = /,? ?\b(?:(?:now |and )?back to|from|of|out of|for|in) $/i
const VERB = /^ (?:wants?|needs?|likes?|loves?|hates?|says?|asked|would)\b/i

/** "Make the second one of last week square" is "make the second one square", where last week's are meant. */
export function withoutFilm(text: string, mention: Mention, clips: string): string {
  return (
    withoutWords(text, mention, clips)
      .trim()
      // "The ones can go"
      .replace(/\bthe ones\b(?! (?:about|with|that|where|from|on)\b)/i, 'all of them')
  )
}

function withoutWords(text: string, { start, end }: Mention, clips: string): string {
  const before = text.slice(0, start)
  const owner = /^['’]s?(?![\p{L}])/u.exec(text.slice(end))?.[0] ?? ''
  const behind = text.slice(end + owner.length)
  if (owner && CLIPS.test(behind)) return `${before}the${behind}`
  const link = LINK.exec(before)
  if (link) return before.slice(0, link.index) + behind
  if (/^\s*[:,]/.test(behind)) return before + behind.replace(/^\s*[:,]\s*/, '')
  if (CLIPS.test(behind)) return `${before}the${behind}`
  return `${before}${VERB.test(behind) ? 'they' : clips}${behind}`
}
