import { countNamed } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { compilationIn, isOfOneStory } from '../clips-together/compilations.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import type { NamedClips } from './clip-names.ts'
import { placesTelling } from './clips-about.ts'
import { placesNamed } from './named-clips.ts'

const LENGTH = /\b\d+(?: ?(?:-|–|to) ?\d+)?[ -]?(?:s|secs?|seconds?)\b/i
const TEASERS =
  /\b(?<number>an?|another|the|my|our|one|two|three|\d+(?![ -]?s))(?: (?:more|other|further|new))*(?<looks>(?: [\p{L}\d:-]+){0,4}?) (?:teaser|trailer)(?<several>s)?(?: (?:clips?|videos?))? (?:of|with|about|on)(?= )/iu

/** Where nobody says how long it is to be */
const USUAL = 'about 10 seconds'

/** Whether a single finished clip surely tells of something */
const isToldIn = (story: string, clips: NamedClips): boolean =>
  placesTelling(story, clips).length > 0 && placesNamed(story, clips).length === 1

/** "Turn the ring one into a teaser", "the ring one as a trailer" */
const OF_CLIP =
  /\b(?:(?:turn|make|cut|edit|trim|shorten) (?<clip>[^.,;!?]{2,40}?) (?:in)?to|(?<as>(?:the|that|this) [^.,;!?]{2,40}? (?:one|clip)) as) an? (?:[\p{L}]+ )?(?:teaser|trailer)\b/iu

function withClipShortened(text: string, clips: NamedClips): string {
  const found = OF_CLIP.exec(text)
  const { clip, as = clip ?? '' } = found?.groups ?? {}
  return found && placesNamed(as, clips).length === 1
    ? text.replace(found[0], `another version, ${USUAL}, of ${as}`)
    : text
}

/** Beside finished clips, a teaser about one story is a short clip of that, or a short version of the one that tells it. */
export function withTeasersOrdered(text: string, there: Wish, facts: Facts): string {
  if (!there.isDone || !there.results || formOf(there) === 'edit') return text
  const clips = presentOf(there, facts)
  const ordered = compilationIn(text)
  if (!ordered || !isOfOneStory(ordered)) return withClipShortened(text, clips)
  return text.replace(TEASERS, (words: string, ...found: unknown[]) => {
    const { number = '', looks = '', several = '' } = found.at(-1) as Record<string, string>
    const [story = ''] = text
      .slice(text.indexOf(words) + words.length)
      .split(/[,.;:!?]| (?:for|in|as|please|pls)\b/)
    const own = LENGTH.exec(looks)?.[0]
    const look = looks
      .replace(own ?? '', '')
      .replaceAll(/ {2,}/g, ' ')
      .trimEnd()
    const length = own ?? (LENGTH.test(text) ? undefined : USUAL)
    if (isToldIn(story.trim(), clips))
      return `another${look} version${length ? `, ${length},` : ''} of`
    const count = countNamed(number) ?? (several ? 2 : 1)
    const each = count > 1 ? ' each' : ''
    const lasting = length ? ` of ${length}${each}` : ''
    return `${count === 1 ? 'one' : count} more${look} clip${several}${lasting} about`
  })
}
