import { LONG_TEASER_MS } from '../../../choosing/index.ts'
import { countNamed, isLength, lengthNamed, readingOf } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { formOf, type Wish } from '../wish.ts'
import type { NamedClips } from './clip-names.ts'
import { placesTelling } from './clips-about.ts'
import { placesNamed } from './named-clips.ts'
import { withTeaserNumbered } from './teasers-named.ts'

const NUMBER = String.raw`an?|another|the|my|our|one|two|three|four|five|\d+(?![ -]?(?:s|secs?|seconds?)\b)`
const FURTHER = '(?:more|others?|further|new|different|extra|additional)'
const FILM =
  '(?:film|video|talk|interview|podcast|episode|show|conversation|recording|thing|evening)'
const LENGTH = String.raw`\d+(?: ?(?:-|–|to) ?\d+)?[ -]?(?:s|secs?|seconds?)`
/** "Two more", "another 10 second", but neither "turn it into a" nor "the", where that is one that is there */
const COUNTED = String.raw`(?<!\b(?:into|as|it|them|is|no|not|without|called) )\b(?<number>${NUMBER})(?<further>(?: ${FURTHER})*)(?<looks>(?: (?:${LENGTH}|(?!(?:${NUMBER}) )[\p{L}:-]+)){0,3}?) `
/** "And teasers for Instagram" */
const UNCOUNTED = String.raw`(?<=^|[.,;:!?] |\b(?:and|plus|also|now|need|want|make) )`
const OF_FILM = String.raw`(?: (?:of|for|about|from) (?:the|this|my|our) (?:whole |entire |full |complete )?${FILM}\b)?`
const TEASERS = new RegExp(
  String.raw`(?:${COUNTED}|${UNCOUNTED})(?:teaser|trailer)(?<several>s)?(?: (?:clips?|videos?|reels?|ones?))?\b(?! \w*(?:text|title)s?\b)${OF_FILM}(?<of> (?:of|with|about|on)(?= ))?`,
  'giu',
)
/** "Like that one" is said of a teaser that is there. */
const ALIKE =
  / like (?:that|this|it|the (?:last|first|other|others|short))(?: (?:ones?|teasers?|trailers?))?\b/i

/** Where nobody says how long a teaser is to be */
export const USUAL_TEASER = 'about 10 seconds'
const SHAPES = { '9:16': 'upright', '16:9': 'wide', '1:1': 'square' } as const

/** Whether a single finished clip surely tells of something */
const isToldIn = (story: string, clips: NamedClips): boolean =>
  placesTelling(story, clips).length > 0 && placesNamed(story, clips).length === 1

type Names = Record<string, string | undefined>

const numberOf = ({ number, several }: Names): number =>
  countNamed(number ?? '') ?? (several ? 2 : 1)

/** Once there is a teaser, "the teaser" is that one, but not "the other teaser". */
const isThere = ({ number = '', further }: Names, { teasers = [], goal }: Wish): boolean =>
  /^(?:the|my|our)$/i.test(number) && !further && (teasers.length > 0 || goal === 'TEASER')

/** How many teasers a message orders beside finished clips, each of which is one short clip */
function teasersOrderedIn(text: string, there: Wish, facts: Facts): number {
  if (!there.isDone || !there.results || formOf(there) === 'edit') return 0
  const names = [...text.matchAll(TEASERS)].filter(({ groups }) => !isThere(groups!, there))
  if (names.length === 0) return 0
  const { acts, passages } = readingOf(text, presentOf(there, facts).present)
  if (acts.includes('summary') || !acts.some((act) => act === 'more' || act === 'teaser')) return 0
  const isOfStory = passages.some(({ mark }) => mark === 'wanted')
  const length = lengthNamed(passages.filter(isLength), 0)
  if (!isOfStory && (length?.bestMs ?? 0) >= LONG_TEASER_MS) return 0
  return names.reduce((sum, { groups }) => sum + numberOf(groups!), 0)
}

/** Beside finished clips, a teaser is one more clip, and a short one: as long as the last teaser where it is to be like that. */
export function withTeasersOrdered(text: string, there: Wish, facts: Facts): string {
  if (teasersOrderedIn(text, there, facts) === 0) return text
  const { projectIds, shapes, lengthsMs = [] } = there.results!
  const last = projectIds.findLastIndex((id) => there.teasers?.includes(id))
  const isAlike = last >= 0 && ALIKE.test(text)
  const clips = presentOf(there, facts)
  const { passages } = readingOf(text, clips.present)
  const isTold = passages.some(({ mark }) => /^(?:length|most|least)$/.test(mark))
  const seconds = Math.round((lengthsMs[last] ?? 0) / 1_000)
  const lasting = isAlike && seconds > 0 ? `about ${seconds} seconds` : USUAL_TEASER
  const shape = isAlike ? ` ${SHAPES[shapes[last]!]}` : ''
  return text
    .replaceAll(TEASERS, (words: string, ...found: unknown[]) => {
      const groups = found.at(-1) as Names
      if (isThere(groups, there)) return words
      const end = text.indexOf(words) + words.length
      const [story = ''] = text.slice(end).split(/[,.;:!?]| (?:for|in|as|please|pls)\b/)
      // A teaser of what a clip tells is a short version of that.
      const isOfClip = groups.of && isToldIn(story.trim(), clips)
      const { looks = '', several = '', of: about } = groups
      const count = numberOf(groups)
      const [length = isTold ? undefined : lasting] = new RegExp(LENGTH, 'i').exec(looks) ?? []
      const look = looks.replace(length ?? '', '').replaceAll(/ {2,}/g, ' ')
      if (isOfClip) return `another${look.trimEnd()} version${length ? `, ${length},` : ''} of`
      const news = `${count === 1 ? 'one' : count} more${shape}${look.trimEnd()} clip${several}`
      const each = count > 1 ? ' each' : ''
      return `${news}${length ? ` of ${length}${each}` : ''}${about ? ' about' : ''}`
    })
    .replace(isAlike ? ALIKE : /$^/, '')
}

/** A plan that knows how many teasers it adds: they are called so once they are made. */
export function withTeasersCounted(next: Wish, earlier: Wish, text: string, facts: Facts): Wish {
  const there = earlier.results ? withTeaserNumbered(text, earlier) : text
  const planned = earlier.isDone ? undefined : earlier.teasersOrdered
  const ordered = teasersOrderedIn(there, earlier, facts) || (next.teasersOrdered ?? planned)
  return { ...next, teasersOrdered: ordered }
}
