import { tellingStemsIn } from '../../../english/words.ts'
import {
  askedOf,
  countNamed,
  isLength,
  isOnlyAsking,
  type MarkedPassage,
  type Present,
  type Reading,
  readingOf,
  takenOutOf,
} from '../../../requests/index.ts'
import { FURTHER, namedIn } from '../../questions/question-words.ts'
import { isOfWholeClips } from '../clips-spoken-of/whole-clips.ts'
import type { Offer } from '../offer.ts'
import { changesPlan, type Wish } from '../wish.ts'
import { placesChosen } from './chosen-clips.ts'
import { placeOffered } from './offered-parts.ts'
import { othersTaken } from './others-taken.ts'

/** "That one", "those two", "this part", "the nearest thing" */
const THING =
  /\b(?:(?:that|this|those|these|it|them|both)(?: (?:two|three|ones?|bits?|parts?|moments?|stor(?:y|ies)|places?))?|the (?:nearest|closest) (?:thing|one))\b(?!['’])/gi
/** "That'll do, 20 seconds" */
const SUBJECT = /\b(?:that|this|those|these)(?=['’])/gi
const PERSON = /\b(?:he|she|him|her|they)\b(?!['’])/gi
const THEM = /\bthem\b(?!['’])/gi
const NUMBERED = /\bthe (?:first|second|third|last)(?: (?:one|part|bit|moment|story))?\b/i
const SEVERAL = /\b(?:those|these|them|both)\b/i
/** Beside finished clips, "it" and "that one" are one of these, and "that bit" is none. */
const OF_CLIPS = /\b(?:it|them|ones?|clips?)\b/i
/** Who wants something besides may mean what was taken out. */
const ADDING = /\b(?:after all|too|also|as well|back)\b/i
/** "I'd like to have that one too, but gently": nobody has to add what is there. */
const ADDED =
  /\b(?:have|want|like|add|include|need|take) (?:that|this|those|these|it|him|her|them)(?: \w+)? (?:too|as well|also|after all)\b/i
const NAMES = new Set(['wanted', 'unwanted', 'from', 'leftOut', 'results', 'kept'])
const OTHER_FORMS = new Set(['summary', 'edit', 'teaser'])

type Spoken = Pick<Wish, 'options' | 'asked' | 'request' | 'before' | 'last'>

const isNaming = ({ passages }: Reading): boolean =>
  passages.some(
    ({ mark, text }) =>
      NAMES.has(mark) &&
      tellingStemsIn(text.replaceAll(THING, ' ').replaceAll(PERSON, ' ')).length > 0,
  )

/** "Add that too", but not "make it 4 clips" */
const isOnlyPointing = ({ passages, looks }: Reading): boolean =>
  (looks.aspect ?? looks.length ?? looks.level) === undefined &&
  !passages.some((each) => each.mark === 'count' || isLength(each))

/** "Make it shorter" */
const isOfClips = ({ text, acts, looks }: Reading, { state }: Present): boolean =>
  state === 'made' &&
  OF_CLIPS.test(text) &&
  (acts.includes('tool') ||
    (acts.includes('change') && (looks.aspect ?? looks.length) !== undefined))

/** The parts that a message points at: "make a clip of that", "2 of those" */
function partsMeant(options: Partial<Offer>[], { text, passages }: Reading): string | undefined {
  const parts = options.flatMap((offer) => placeOffered(offer) ?? [])
  const counted = passages.flatMap(({ mark, text: words }) =>
    /^(?:count|some|further)$/.test(mark) ? (countNamed(words, parts.length) ?? []) : [],
  )
  const [count = SEVERAL.test(text) ? parts.length : 1] = counted
  if (parts.length === 0 || count > parts.length) return undefined
  return `the ${count > 1 ? 'parts' : 'part'} ${parts.slice(0, count).join(' and ')}`
}

/** What somebody asks who says "no, I meant other moments" after an answer from the film */
const WHAT_ELSE = 'And what else is in there?'

/** What agrees to a plan in so many words */
const AGREED = 'Yes, go ahead'

/** What came into a plan last: whoever says "then bring them back" agrees, and takes nothing back. */
function broughtIn({ request, before, last }: Spoken): string | undefined {
  const known = askedOf((before ?? last)?.request ?? '').wanted.map(({ phrase }) => phrase)
  return askedOf(request).wanted.findLast(({ phrase }) => !known.includes(phrase))?.phrase
}

/** "Ok, do it" orders the only thing that was offered. */
function isTaken(written: string): boolean {
  const { acts, passages } = readingOf(written, { state: 'made', form: 'clips' })
  return passages.length === 0 && acts.length > 0 && acts.every((act) => act === 'go')
}

/**
 * The places of the clips that are spoken of after an answer: where nobody has named one, a single one that
 * it names, or as many of the best as were asked for.
 */
export function spokenOfAfter(answer: string, wish: Wish): number[] | undefined {
  const { isDone, latest, results, spokenOf } = wish
  const isAnswer = isDone && latest && (latest.missed || !changesPlan(latest.acts))
  const titles = (isAnswer && results?.titles) || []
  const placeOf = (at: number): number => answer.indexOf(`“${titles[at]}”`)
  const named = [...titles.keys()]
    .filter((at) => placeOf(at) >= 0)
    .toSorted((one, other) => placeOf(one) - placeOf(other))
  const isOfBest = latest?.said.subjects.includes('best')
  const count = isOfBest ? (countNamed(latest!.text) ?? 1) : 1
  return spokenOf ?? (isOfBest || named.length === 1 ? named.slice(0, count) : undefined)
}

/**
 * With a name in the place of the last word that may stand for it, as long as the message wants it then:
 * “her mother said yes, so put her back”
 */
function withName(
  written: string,
  name: string,
  pointing: RegExp[],
  present: Present,
): string | undefined {
  const places = pointing.flatMap((words) => [...written.matchAll(words)].toReversed())
  // In a long message, a bare name may be missed.
  const named = [name, `a clip about ${name}`].flatMap((each) =>
    places.map(
      ({ 0: { length }, index }) => written.slice(0, index) + each + written.slice(index + length),
    ),
  )
  // "Forget it" wants nothing.
  const isWanted = ({ mark }: MarkedPassage): boolean => mark === 'wanted' || mark === 'from'
  return named.find((text) => readingOf(text, present).passages.some(isWanted))
}

/**
 * A message with the name of what it points at. Whoever orders something and names nothing means what was
 * spoken of last: what an answer has quoted or offered, what the film was asked about, or else what was
 * taken out of the plan.
 */
export function messageMeant(
  written: string,
  { options = [], asked = '', ...plan }: Spoken,
  present: Present = { state: 'none' },
): string {
  const [offer, ...others] = options
  if (options.some(({ reply }) => reply === written)) return written
  if (offer?.reply && others.length === 0 && isTaken(written)) return offer.reply
  const said = readingOf(written, present)
  // "Put her back" means a clip, and nothing that was asked about.
  const isOfClip = present.state === 'made' && options.length === 0 && isOfWholeClips(said)
  if (isOnlyAsking(said) || isOfClip) return written
  // Before there are any clips, only the film has others.
  if (present.state === 'none' && asked && FURTHER.test(written) && said.passages.length === 0)
    return WHAT_ELSE
  const isOrder = changesPlan(said.acts) && !said.acts.some((act) => OTHER_FORMS.has(act))
  const isAdded = ADDED.test(written)
  if ((isAdded || (isOrder && !isOfClips(said, present))) && !isNaming(said)) {
    const parts = partsMeant(options, said)
    const isPlain = isOnlyPointing(said) && said.passages.length === 0 && !SEVERAL.test(written)
    const named = parts && withName(written, parts, [THING, SUBJECT], present)
    if (named) return isPlain ? options.find(placeOffered)!.reply! : named
    const isBack = present.state === 'plan' && said.subjects.includes('back')
    const agreed = isBack ? broughtIn(plan) : undefined
    // A single plan is no "them", and none is a person.
    const pointing = present.count === 1 ? [THEM, PERSON] : [PERSON]
    if (agreed && pointing.some((words) => written.search(words) >= 0))
      return isOnlyPointing(said)
        ? AGREED
        : (withName(written, agreed, pointing, present) ?? written)
    const topic = namedIn(asked) ?? (ADDING.test(written) ? takenOutOf(plan.request) : undefined)
    if (!parts && topic && (isAdded || isOnlyPointing(said)))
      return withName(written, topic, [THING, PERSON], present) ?? written
  }
  const moments = options.filter(placeOffered)
  const allBut = present.state === 'none' && othersTaken(written, moments)
  if (allBut) return allBut
  const [place, ...further] = placesChosen(written, moments)
  const isAlone = place !== undefined && further.length === 0
  if (isAlone && isOnlyPointing(said)) return moments[place]!.reply!
  // "The first, and the one about the ferry"
  if (further.length > 0 && isOnlyPointing(said)) {
    const parts = [place!, ...further].map((at) => placeOffered(moments[at]!))
    const more = present.state === 'made' ? 'more ' : ''
    return `${parts.length} ${more}clips ${parts.join(' and ')}`
  }
  // "The second one, but only 20 seconds"
  return written.replace(NUMBERED, (words) => {
    const [at = moments.length === 1 ? 0 : NaN] = placesChosen(words, moments)
    return moments[at] ? `the part ${placeOffered(moments[at])}` : words
  })
}
