import { type MarkedPassage, messageReadingOf } from '@kavrix/request-reader'

import type { Form } from './grammar/asked-form.ts'
import { grammarReadingOf, wordsOfItsOwn } from './grammar/grammar-reading.ts'
import { type Place, placesNamed } from './marked/film-parts.ts'
import { isLength, lengthNamed } from './marked/lengths.ts'
import { withoutPlaces } from './marked/marked-places.ts'
import { plainMarksIn } from './marked/plain-marks.ts'
import { isGiven } from './networks/given-wishes.ts'
import { topicNamed, topicPhraseOf } from './networks/topic-passages.ts'
import { isAskingHowMany } from './networks/understood-order.ts'
import { understood, type Understood } from './networks/understood-request.ts'
import { type OwnReply, ownReplyIn } from './own-replies.ts'
import type { Reading } from './reading-record.ts'
import { type AskedLength, LONGEST_CLIP_MS } from './words/asked-length.ts'
import { messageLineOf, withoutScript } from './words/message-text.ts'
import { inEnglish } from './words/own-sentences.ts'
import type { AskedTopic } from './words/topics.ts'

/** "Some clips out of these two, please" counts videos, and no clips. */
const SOURCES =
  /\b(?:out of|from|of) (?:these|those|both|the) (?:two|three|four|[2-9])(?: (?:videos|films|recordings))?(?=\s*(?:$|[,.!?]|please))/gi
const LIKELY = 0.5
/** Of a number without a unit */
const USUAL_MS = { clips: 30_000, teaser: 10_000, summary: 120_000, edit: 600_000 }

const FORMS: Form[] = ['clips', 'summary', 'teaser', 'edit']

/** Nothing that the assistant would have to ask or say */
const NOTHING_OPEN = {
  unclear: [],
  tastes: [],
  captionLooks: [],
  vagueLengths: [],
  isOfSeveralLengths: false,
  leftAside: [],
  isTooLong: false,
}

function ownReading({ looks, passages, ...own }: OwnReply, text: string): Reading {
  const nothing = grammarReadingOf('')
  return {
    ...nothing,
    ...NOTHING_OPEN,
    ...own,
    subjects: [],
    looks: { ...nothing.looks, ...looks },
    places: passages.flatMap((each) => (each.mark === 'from' ? placesNamed(each.text, false) : [])),
    text,
  }
}

/**
 * 1. The assistant's own replies are known, and nobody reads them.
 * 2. Networks mark what counts: lengths, limits and places in the video.
 * 3. Places are taken out of it: to any other reader they would be numbers.
 * 4. The rest is read twice: in `grammar`, by its clauses, and in `networks`, which learnt from
 *    first messages. Both know the vocabulary in `words`.
 */
function read(message: string): Reading {
  const known = ownReplyIn(message)
  if (known) return ownReading(known, message)
  const text = withoutScript(inEnglish(message)).replaceAll(/https?:\/\/\S+/g, ' ')
  const reading = messageReadingOf(text, { state: 'none' })
  const { acts = [], subjects = [], passages: marks = [] } = reading ?? {}
  const passages = plainMarksIn(marks, text)
  const { places, rest } = withoutPlaces(
    wordsOfItsOwn(messageLineOf(message)).replace(SOURCES, 'from them'),
    passages,
  )
  const marked = { acts, subjects, places, text }
  const grammar = grammarReadingOf(rest)
  if (grammar.isForeign) return { ...grammar, ...NOTHING_OPEN, ...marked }
  const told = understood(rest, grammar)
  const length = lengthIn(told, passages)
  const others = othersIn(passages, told)
  // "One video for each experiment" may be many.
  const isOfEach = others.some((wish) => EACH.test(wish)) || ONE_EACH.test(text)
  const count = told.count === 1 && isOfEach ? undefined : told.count
  const forms = FORMS.filter((form) => acts.includes(form))
  const whole = {
    ...told,
    ...marked,
    length,
    count,
    // "A teaser, and then 3 clips"
    later: told.later ?? otherFormIn(forms, told),
    without: [...told.without, ...leftOutIn(passages, told)],
    beyond: [...told.beyond, ...others],
  }
  if (isAskingHowMany(message)) {
    return { ...whole, ...NOTHING_OPEN, form: undefined, count: undefined, isQuestion: true }
  }
  return places.length > 0 ? withFormOfPlaces(whole) : whole
}

/** "A summary, and also 3 clips": several belong to clips, whatever else is named. */
const otherFormIn = (forms: Form[], { form, count = 1 }: Understood): Form | undefined =>
  forms.length > 1 || (form === 'clips' && count > 1)
    ? forms.find((each) => each !== form && (forms.length > 1 || each !== 'edit'))
    : undefined

/** "One for each experiment" is a wish, even if the other readers have passed it over. */
const SURE = 0.7

/** "Don't give away who the guest is" is a limit, even if the other readers have passed it over. */
const leftOutIn = (passages: MarkedPassage[], told: Understood): AskedTopic[] => {
  const known = [...told.about, ...told.without, ...told.unclear].flatMap(({ stems }) => stems)
  return passages
    .filter(({ mark, likelihood }) => mark === 'unwanted' && likelihood >= SURE)
    .map(({ text }) => topicNamed(topicPhraseOf(text)))
    .filter(({ stems }) => stems.length > 0 && !stems.some((stem) => known.includes(stem)))
}
const EACH = /\b(?:each|per|every)\b/i
const ONE_EACH =
  /\b(?:one|a|an) (?:\p{L}+ )?(?:clip|video|short|reel) (?:for each|for every|per)\b/iu
const othersIn = (passages: MarkedPassage[], told: Understood): string[] =>
  passages
    .filter(({ mark, likelihood }) => mark === 'other' && likelihood >= SURE)
    .map(({ text }) => text)
    // Three topics for three clips are one for each.
    .filter((wish) => !isGiven(wish, told) && !(told.about.length > 1 && EACH.test(wish)))
    .filter((wish) => {
      const known = [told.beyond, told.tastes, told.captionLooks, told.leftAside, told.vagueLengths]
      const topics = [...told.about, ...told.without].map(({ phrase }) => phrase)
      return ![...known.flat(), ...topics].some(
        (other) => wish.includes(other) || other.includes(wish),
      )
    })

/** "For the under 11s" and "my 10 minute talk" name none: only what is marked as a length is one. */
function lengthIn(
  { length, form, impliedForm }: Understood,
  passages: MarkedPassage[],
): AskedLength | undefined {
  const lengths = passages.filter(isLength).filter(({ likelihood }) => likelihood >= LIKELY)
  // Of a summary, any length is one that it is to have.
  if (lengths.length === 0) return (form ?? impliedForm) === 'summary' ? length : undefined
  const marked = length ?? lengthNamed(lengths, USUAL_MS[form ?? 'clips'])
  return marked && form === 'clips' && marked.leastMs > LONGEST_CLIP_MS ? undefined : marked
}

const isOfClipLength = ({ from, to }: Place): boolean =>
  from.share === to.share && to.ms - from.ms <= LONGEST_CLIP_MS

/** Who names a part of the video wants that part, or else all of it without that part. */
function withFormOfPlaces(reading: Reading): Reading {
  if (reading.form ?? reading.impliedForm) return reading
  const wanted = reading.places.filter(({ isOut }) => !isOut)
  return wanted.some(isOfClipLength)
    ? { ...reading, form: 'clips', count: reading.count ?? wanted.length, isQuestion: false }
    : { ...reading, impliedForm: 'edit', isQuestion: false }
}

/** A conversation is read again with every message. */
const MOST_KEPT = 500
const kept = new Map<string, Reading>()

/** Nobody needs more letters to say what they want. */
const MOST_LETTERS = 8_000

/** What a first message asks for. */
export function readingOf(whole: string): Reading {
  const message = whole.slice(0, MOST_LETTERS).replace(/ {2,}/g, ' ')
  const reading = kept.get(message) ?? read(message)
  kept.delete(message)
  kept.set(message, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
