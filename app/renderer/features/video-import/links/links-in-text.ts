import { isVideoPlatformLink, parseVideoLink, type VideoLink, videoLinkKey } from './video-links.ts'

const OPENING = /^[("'«¿¡]*/
const CLOSING = new Set(')"\'».,;:!?…')

export type ExtractedVideoLinks = {
  links: VideoLink[]
  /** The text without its video links. */
  rest: string
  /** It holds a YouTube or Twitch address that is no video, which stays in the rest. */
  hasNonVideoPlatformLink: boolean
}

function tokenOf(text: string) {
  const lead = OPENING.exec(text)![0]
  let end = text.length
  while (end > lead.length && CLOSING.has(text[end - 1]!)) end -= 1
  const core = text.slice(lead.length, end)
  const isPlatformLink = isVideoPlatformLink(core)
  return {
    text,
    lead,
    trail: text.slice(end),
    link: isPlatformLink ? parseVideoLink(core) : null,
    isPlatformLink,
    isWord: !isPlatformLink && /[\p{L}\p{N}]/u.test(text),
  }
}

type Token = ReturnType<typeof tokenOf>

function lineWithoutLinks(tokens: Token[], placeholder: string): string {
  const firstWord = tokens.findIndex(({ isWord }) => isWord)
  const lastWord = tokens.findLastIndex(({ isWord }) => isWord)
  return tokens
    .map(({ text, lead, trail, link }, index) => {
      if (!link) return text
      return lead + (firstWord < index && index < lastWord ? placeholder : '') + trail
    })
    .join('')
    .replace(/\s{2,}/g, ' ')
    .replace(/\s([)».,;:!?…])/g, '$1')
    .replace(/^[\s)».,;:!?…]+/, '')
    .trim()
}

/** Takes the video links out of a text. The placeholder keeps a sentence around a link whole. */
export function extractVideoLinks(text: string, placeholder: string): ExtractedVideoLinks {
  const lines = text.split('\n').map((line) => ({ line, tokens: line.split(/(\s+)/).map(tokenOf) }))
  const all = lines.flatMap(({ tokens }) => tokens)
  const kept = lines.flatMap(({ line, tokens }) => {
    // Tidying mends the gap that a link leaves; other lines stay as their writer meant them.
    if (!tokens.some(({ link }) => link)) return line
    return lineWithoutLinks(tokens, placeholder) || []
  })
  return {
    links: all.flatMap(({ link }) => link ?? []),
    rest: kept.join('\n').trim(),
    hasNonVideoPlatformLink: all.some(({ isPlatformLink, link }) => isPlatformLink && !link),
  }
}

/** The links whose video is not among the known ones, each video once. */
export function newVideoLinks(
  links: readonly VideoLink[],
  known: readonly VideoLink[],
): VideoLink[] {
  const seen = new Set(known.map(videoLinkKey))
  return links.filter((link) => !seen.has(videoLinkKey(link)) && seen.add(videoLinkKey(link)))
}
