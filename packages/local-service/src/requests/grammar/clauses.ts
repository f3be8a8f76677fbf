import type { Word } from '../../english/grammar.ts'
import { abilityOf, orderOf } from '../words/abilities.ts'
import { isOpenForm } from '../words/phrases.ts'
import { isAboutIt } from '../words/topics.ts'

/** What belongs to one verb, or a few words without any, like "3 clips about bread". */
export type Clause = {
  /** Who tells something or asks a question wants nothing made of it. */
  mood: 'wish' | 'question' | 'telling'
  words: Word[]
  /** It stands behind a colon: "Two clips: the price and the oven". */
  isList: boolean
}

const SENTENCE_END = /[.!?;:–—]/
const SPEAKER = /^(?:i|we)(?:'\w+)?$/
const QUESTION_WORD = /^(?:what|how|why|who|when|where|which)(?:'?s|'re)?$/

const CONDITION = /^(?:if|because|cos|since|although|unless)$/

/** "And then please", before what is said. */
const isLeadIn = (word: Word | undefined): boolean =>
  word?.is('Conjunction', 'Expression', 'Adverb') ?? false

/** "How much will 5 clips cost", but not "how much bread we bake" */
function isAsking(words: Word[]): boolean {
  const [first, second] = words
  if (!first || !second || !QUESTION_WORD.test(first.plain)) return false
  const isDegree = /^(?:much|many|long|soon|often|fast|big|good)$/.test(second.plain)
  const verb = isDegree ? words.find((word) => word.is('Verb', 'Pronoun')) : second
  return verb !== undefined && (verb.is('Copula', 'Auxiliary', 'Modal') || verb.root === 'do')
}

/** "…, and call it “The oven”" */
export const isTitling = (word: Word | undefined, next: Word | undefined): boolean =>
  /^(?:call|name|title)$/.test(word?.plain ?? '') && /^(?:it|them|that)$/.test(next?.plain ?? '')

/** "Make it short", "I want two", "can you …", or "so it does not …" */
function opensClause([word, next]: Word[]): boolean {
  if (!word || !next) return false
  if (word.plain === 'it' && next.is('Auxiliary')) return true
  // "We are a school and have a video"
  if (/^(?:have|do|go|like|love)$/.test(word.root) && word.mark === '') return false
  if (isTitling(word, next)) return true
  if (word.is('Infinitive', 'Imperative')) return orderOf(word.root) !== undefined
  return SPEAKER.test(word.plain)
    ? word.is('Modal') || next.is('Verb') || next.plain === 'already'
    : word.is('Modal')
}

const isRefusing = ([first, ...rest]: Word[]): boolean =>
  first?.is('Negative') === true ||
  rest.slice(0, 3).some((word) => word.is('Negative') || /^(?:out|off|away)$/.test(word.plain))

const SOMEBODY = /^(?:they|he|she|everybody|everyone|nobody)$/

/** "…, my boss will kill me", "…, that's private", "…, they had a rough week" */
function opensSentence(words: Word[]): boolean {
  // "…, everyone asks about the oven" tells what it is to be about.
  if (SOMEBODY.test(words[0]?.plain ?? '') && words[1]?.is('Verb')) return !words.some(isAboutIt)
  const subject = subjectLengthOf(words)
  // "So people can follow", "so subtitles are a must"
  if (subject === 1 && words[1]!.is('Modal', 'Copula')) return true
  const isNamed =
    words[0]?.is('Possessive', 'Pronoun') ||
    /^(?:this|that|these|those)$/.test(words[0]?.plain ?? '') ||
    // "…, but the boat shouldn't be in it", and not "the boat must be in it"
    (words[0]?.plain === 'the' && isRefusing(words.slice(subject)))
  return (
    isNamed === true &&
    subject > 0 &&
    subject < 4 &&
    words[subject]!.is('Modal', 'Copula', 'Auxiliary')
  )
}

/** "Zoom in on my face, 1 clip" */
function endsStrangeOrder(words: Word[], at: number): boolean {
  const start = words.findLastIndex((word, place) => place < at && SENTENCE_END.test(word.mark))
  const first = words[Math.max(0, start)]!
  const isStrange = first.is('Infinitive', 'Imperative') && orderOf(first.root) === undefined
  const isOfClips = abilityOf(words[at + 1]?.plain ?? '') === 'clip'
  return isStrange && words[at]!.is('Cardinal') && isOfClips
}

/** "…, zoom in when he laughs", but not "…, hook in the first second" */
const opensMove = ([word, next]: Word[]): boolean =>
  word?.is('Infinitive') === true &&
  /^(?:extra|)$/.test(abilityOf(word.plain) ?? '') &&
  /^(?:in|out|up|down)$/.test(next?.plain ?? '')

/** "No politics, my boss hates it" */
function opensReason(words: Word[], at: number): boolean {
  const isRefused = words
    .slice(0, at)
    .some(
      (word) =>
        word.is('Negative') ||
        /^(?:no|without|nothing|except|out|off)$/.test(word.plain) ||
        orderOf(word.root) === 'leaveOut',
    )
  const said = words.slice(at)
  const subject = subjectLengthOf(said)
  const isOwn = said[0]!.is('Possessive') && subject > 0 && subject < 4
  return isRefused && isOwn && said[subject]!.is('PresentTense') && !said.some(isAboutIt)
}

function isSeam(words: Word[], at: number): boolean {
  const { mark, is } = words[at]!
  if (SENTENCE_END.test(mark)) return true
  // "Subtitles because it's loud there"
  const isReason = /^(?:because|cos)$/.test(words[at]!.plain)
  if (isReason && words[at + 1]?.is('Pronoun')) return true
  if (mark === '' && !is('Conjunction') && words[at]!.plain !== 'so') return false
  // "No sound, so big subtitles", "he hates it so no politics"
  const isBarred = words[at + 1]?.plain === 'no'
  if (words[at]!.plain === 'so' && (mark !== '' || isBarred)) return true
  if (mark !== '' && (endsStrangeOrder(words, at) || opensMove(words.slice(at)))) return true
  if (mark !== '' && opensReason(words, at)) return true
  const following = words.slice(at)
  const own = following.slice(following.findIndex((word) => !isLeadIn(word)))
  return (
    opensClause(own) ||
    isAsking(own) ||
    ((mark !== '' || /^(?:so|but)$/.test(words[at]!.plain)) && opensSentence(own))
  )
}

/** "My 2 bosses are waiting" */
const isOwner = (word: Word | undefined): boolean => word?.is('Possessive') ?? false

/** How many words the one has of whom something is told: two in "My dog swims", "the third is good". */
function subjectLengthOf(words: Word[]): number {
  const verb = words.findIndex((word) => word.is('Verb') && !word.is('Gerund'))
  const isNamed = words
    .slice(0, verb)
    .every((word, at) =>
      word.is('Value')
        ? isOwner(words[at - 1]) || (word.is('Ordinal') && words[at - 1]?.is('Determiner') === true)
        : word.is('Noun', 'Determiner', 'Adjective') || (at > 0 && word.is('Adverb')),
    )
  return isNamed ? Math.max(0, verb) : 0
}

/** "I've posted two of them", "I'll have a look tomorrow", but not "I'll take 3 clips" */
const isOwnDeed = ([first, ...rest]: Word[]): boolean =>
  (first!.is('PastTense') && /^(?:post|share|upload|publish|download)$/.test(first!.root)) ||
  (/^(?:i|we)'ve$/.test(first!.plain) &&
    rest[0]?.is('PastTense') === true &&
    rest[0].root !== 'get') ||
  (/^(?:i|we)'ll$/.test(first!.plain) &&
    !rest.some(
      (word) =>
        word.is('Cardinal') ||
        isOpenForm(abilityOf(word.plain)) ||
        /^(?:need|take|want|like|love|prefer|go)$/.test(word.root),
    ))

/** "2 of them are great", but not "2 of them are about bread" */
const isVerdict = (words: Word[]): boolean =>
  words[0]!.is('Cardinal') &&
  /^of (?:them|these|those)$/.test(`${words[1]?.plain} ${words[2]?.plain}`) &&
  words[3]?.is('Copula') === true &&
  !words.some(isAboutIt)

function moodOf(all: Word[]): Clause['mood'] {
  if (CONDITION.test(all[0]!.plain)) return 'telling'
  const words = all.slice(all.findIndex((word) => !isLeadIn(word)))
  const [first, second] = words
  if (first && (isOwnDeed(words) || isVerdict(words))) return 'telling'
  // "What about the oven?" proposes it.
  if (!first || first.is('Modal') || second?.plain === 'about') return 'wish'
  // "Is there something about the oven?", "Which parts are about it?"
  const isSearch =
    second?.plain === 'there' ||
    first.plain === 'which' ||
    (first.plain === 'do' && words[2]?.plain === 'have')
  if (isSearch && words.some(isAboutIt)) return 'wish'
  // "Where's the bit where he laughs?"
  const isPart = words.some(({ plain }) => abilityOf(plain) === 'moment')
  if (first.plain.startsWith('where') && isPart) return 'wish'
  const isMarked = all.at(-1)!.after.includes('?') || first.plain.endsWith('s')
  if (isAsking(words) || (QUESTION_WORD.test(first.plain) && isMarked)) return 'question'
  // "Does it work with a phone?"
  const isDoing =
    (/^(?:does|did)$/.test(first.plain) && second?.is('Pronoun')) ||
    (first.plain === 'do' && /^(?:i|we|you|they)$/.test(second?.plain ?? ''))
  if (isDoing) return 'question'
  if (first.is('Copula', 'Auxiliary') && !first.is('Negative', 'Pronoun')) return 'question'
  // "I'm a coach", but not "I'm looking for 2 clips"
  const isBeing = first.is('Pronoun') && first.is('Copula')
  const isLooking = words.some(({ root }) => /^(?:look|after|hope|search|need|want)$/.test(root))
  if (isBeing) return isLooking ? 'wish' : 'telling'
  const subject = subjectLengthOf(words)
  if (SPEAKER.test(first.plain) && first.is('Modal')) return 'wish'
  if (subject === 0) return 'wish'
  // "I don't want", "this should be"
  const isLiked = /^(?:liked|loved)$/.test(words[subject]?.plain ?? '')
  const verbs = words.slice(subject, isLiked ? subject : subject + 3).map(({ root }) => root)
  // "I would leave it out"
  const isAdvice = verbs[0] === 'would' && orderOf(verbs[1] ?? '') !== undefined
  const isWish =
    isAdvice ||
    verbs.some(
      (root) =>
        /^(?:want|need|should|could)$/.test(root) ||
        (SPEAKER.test(first.plain) && /^(?:like|love|prefer|meant?|wish)$/.test(root)),
    )
  // "I was thinking 4 clips"
  const isIdea =
    SPEAKER.test(first.plain) && words.some(({ root }) => /^(?:think|hope|say)$/.test(root))
  const isOfClips = words.some(({ plain }) => abilityOf(plain) === 'clip')
  return isWish || (isIdea && isOfClips) ? 'wish' : 'telling'
}

export function clausesOf(words: Word[]): Clause[] {
  const starts = words.flatMap((_, at) => (at === 0 || isSeam(words, at) ? at : []))
  return starts.map((start, index) => {
    const end = starts[index + 1] ?? words.length
    const clause = words.slice(start, end)
    return {
      mood: moodOf(clause),
      words: clause,
      isList: clause[0]!.mark.includes(':'),
    }
  })
}
