import { isExampleBetween } from './example-links.ts'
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

function tokenOf(text: string, before: string, after: string) {
  const lead = OPENING.exec(text)![0]
  let end = text.length
  while (end > lead.length && CLOSING.has(text[end - 1]!)) end -= 1
  const core = text.slice(lead.length, end)
  const isPlatformLink = isVideoPlatformLink(core)
  const link = isPlatformLink ? parseVideoLink(core) : null
  const isExample = link !== null && isExampleBetween(before, after)
  return {
    text,
    lead,
    trail: text.slice(end),
    link: isExample ? null : link,
    isNoVideo: isPlatformLink && !link,
    isWord: !isPlatformLink && /[\p{L}\p{N}]/u.test(text),
  }
}

type Token = ReturnType<typeof tokenOf>

/** An example may stand in another line than what names it. */
function linesOf(text: string) {
  let end = 0
  return text.split('\n').map((line) => {
    const tokens = line.split(/(\s+)/).map((token) => {
      const start = end
      end += token.length
      return tokenOf(token, text.slice(0, start), text.slice(end))
    })
    end += 1
    return { line, tokens }
  })
}

function lineWithoutLinks(tokens: Token[], placeholder: string, isSent: boolean): string {
  const firstWord = tokens.findIndex(({ isWord }) => isWord)
  const lastWord =
    isSent && firstWord >= 0 ? Infinity : tokens.findLastIndex(({ isWord }) => isWord)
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

/**
 * Takes the video links out of a text, but for those that are named as examples. The placeholder
 * keeps a sentence around a link whole; in a text that is being sent, one that ends with it, too.
 */
export function extractVideoLinks(
  text: string,
  placeholder: string,
  isSent = false,
): ExtractedVideoLinks {
  const lines = linesOf(text)
  const all = lines.flatMap(({ tokens }) => tokens)
  const kept = lines.flatMap(({ line, tokens }) => {
    // Tidying mends the gap that a link leaves; other lines stay as their writer meant them.
    if (!tokens.some(({ link }) => link)) return line
    return lineWithoutLinks(tokens, placeholder, isSent) || []
  })
  return {
    links: all.flatMap(({ link }) => link ?? []),
    rest: kept.join('\n').trim(),
    hasNonVideoPlatformLink: all.some(({ isNoVideo }) => isNoVideo),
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
