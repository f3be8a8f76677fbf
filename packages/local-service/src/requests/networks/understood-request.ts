import { understandingOf } from '@kavrix/request-reader'

import type { Form } from '../grammar/asked-form.ts'
import type { GrammarReading } from '../grammar/grammar-reading.ts'
import { LONGEST_CLIP_MS } from '../words/asked-length.ts'
import type { Looks } from '../words/looks.ts'
import type { AskedTopic } from '../words/topics.ts'
import { leftAsideIn } from './left-aside.ts'
import { withParts } from './partial-topics.ts'
import { topicNamed } from './topic-passages.ts'
import { bareLengthIn, lengthTold } from './understood-length.ts'
import { countTold, formTold, isOrder, OTHER_KINDS } from './understood-order.ts'
import { topicsTold } from './understood-topics.ts'
import { type Unmet, unmetIn } from './unmet-wishes.ts'

/** What one message asks for, whatever was said before it. */
export type Understood = GrammarReading &
  Unmet & {
    /** Nobody can tell whether these are to be in it or to stay out. */
    unclear: AskedTopic[]
    /** What may have been meant, and is in no part of the reading. */
    leftAside: string[]
    /** "A 5 minute clip" */
    isTooLong: boolean
  }

/** "An interview of about 7 minutes" wishes for none. */
const SURE_LENGTH = 0.7

/** "His best stories in one film, and the one about the election separately" */
const APART =
  /\b(?:and|plus|also)\b[^.!?]*\b(?:one|story|part|bit|clip) (?:about|of|with|where)\b[^.!?]*\bseparate(?:ly)?\b/i

/** "A teaser and 2 clips": the clips come first, and before clips the summary. */
function otherKindIn(text: string, form?: Form, count = 1): Form | undefined {
  if (form === 'summary' && APART.test(text)) return 'clips'
  const isOfClips = form === 'clips' && count > 1
  return isOfClips ? OTHER_KINDS.find(([, words]) => words.test(text))?.[0] : undefined
}

/** "Nothing about music" is no wish for silence. */
const NOTHING_ABOUT =
  /\b(?:nothing|no word|not a word) about (?:the |any |his |her |my |our )?([\p{L}-]+)(?=\s*(?:$|[.,!?;)]|(?:and|or|please|pls)\b))/iu

function unsaidIn(text: string, known: AskedTopic[]): AskedTopic[] {
  const [, topic] = NOTHING_ABOUT.exec(text) ?? []
  const isKnown = known.some(({ phrase }) => topic && phrase.includes(topic))
  return topic && !isKnown ? [topicNamed(topic)] : []
}

const OF_WAY = /\bprofessional (?:edit|way|one|version|style|look)\b|^\W*professional\W*$/i

/** "He has a way of pausing before the punchline, that should stay" */
const PAUSES_KEPT =
  /\bpaus\p{L}+[^.!?]*\b(?:should stay|must stay|can stay|leave (?:it|them|that|those)|keep (?:it|them|that|those)|(?:that|them|it) gone)\b|\b(?:keep|leave) (?:\p{L}+ )?pauses\b|\b(?:don't|do not) tighten\b/iu

/** "A fun look", but not "fun ones" */
const OF_LOOK = /\b(?:looks?|styles?|design|captions?|subtitles?|fonts?)\b/i

/** "Keep it professional" and "you choose" say nothing of the look of clips. */
const looksOfClips = <Told extends Looks>(text: string, looks: Told): Told => ({
  ...looks,
  family: looks.family === 'auto' || !OF_LOOK.test(text) ? undefined : looks.family,
  level: looks.level === 'advanced' && !OF_WAY.test(text) ? undefined : looks.level,
})

/** What somebody wants, by the grammar and by the networks, and what has to be said of it. */
export function understood(said: string, grammar: GrammarReading): Understood {
  // "It's seven minutes, get it down to 3" counts nothing.
  const reading: GrammarReading =
    bareLengthIn(said) && !grammar.form
      ? { ...grammar, count: undefined, impliedForm: 'summary' }
      : grammar
  const understanding = understandingOf(said)
  const { about: wanted, ...topics } = topicsTold(said, understanding, reading)
  const about = withParts(said, reading, wanted)
  const forms = formTold(understanding, reading, about.length)
  const count = countTold(said, understanding, reading, about.length)
  // Of several teasers, each is a clip.
  if (forms.form === 'teaser' && count !== undefined && count > 1) forms.form = 'clips'
  // Whoever wants all of it need not be asked what to show.
  const isWhole = (forms.form ?? forms.impliedForm) === 'edit'
  const { unclear } = topics
  const without = [...topics.without, ...unsaidIn(said, topics.without)]
  const limits = isWhole
    ? { without: [...without, ...unclear], unclear: [] }
    : { ...topics, without }
  const unmet = unmetIn(said, understanding, reading)
  const isWished = understanding.wishes.some(
    ({ manner, likelihood }) => manner === 'length' && likelihood >= SURE_LENGTH,
  )
  const longest = isWished ? lengthTold(said, understanding, 'summary') : undefined
  const isOfClips = (forms.form ?? forms.impliedForm) === 'clips'
  const isAbout = about.length > 0
  return {
    ...reading,
    ...limits,
    about,
    ...forms,
    later: reading.later ?? otherKindIn(said, forms.form, count),
    length: lengthTold(said, understanding, forms.form),
    isTooLong: forms.form === 'clips' && (longest?.leastMs ?? 0) > LONGEST_CLIP_MS,
    looks: isOfClips ? looksOfClips(said, reading.looks) : reading.looks,
    count,
    isPauseless: reading.isPauseless && !PAUSES_KEPT.test(said),
    // "All her mistakes" are no takes.
    isRetakeless:
      reading.isRetakeless &&
      !/\bmy (?:mistake|bad)\b/i.test(said) &&
      !about.some(({ phrase }) => /mistake/i.test(phrase)),
    ...unmet,
    // "No ads" is a limit that is kept.
    beyond: unmet.beyond.filter(
      (wish) => !NOTHING_ABOUT.test(wish) && !without.some(({ phrase }) => wish === `no ${phrase}`),
    ),
    isOfSeveralLengths: unmet.isOfSeveralLengths && isOfClips && count !== 1,
    leftAside: leftAsideIn(said, understanding, { ...topics, about }, unmet),
    // "Why is there a boat? That part"
    isQuestion: reading.isQuestion && !isOrder(said, understanding),
    isTold: reading.isTold && !isAbout,
  }
}
