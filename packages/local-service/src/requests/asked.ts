import type { Form } from './grammar/asked-form.ts'
import type { Place } from './places.ts'
import { type Reading, readingOf } from './reading.ts'
import type { AskedLength } from './words/asked-length.ts'
import { withoutScript } from './words/message-text.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

/** What a request says of the clips that it wants, in one message or several. */
export type Asked = {
  topic?: AskedTopic
  /** One of them for each clip; there may be several clips about one. */
  shares?: WantedTopic[]
  /** One of these is in one of the clips or in a part of the summary; the rest is about the topic or anything. */
  some?: AskedTopic[]
  /** Nobody is to speak of it. */
  without?: AskedTopic
  /** Each thing in it */
  barred: AskedTopic[]
  length?: AskedLength
  /** One clip that is put together from all parts of the video. */
  isSummary: boolean
  isPauseless: boolean
  isRetakeless: boolean
  /** Other moments than those that were delivered. */
  isMore: boolean
  /** Parts of the video that are to be shown, or to be left out. */
  places: Place[]
}

type Said = Omit<Asked, 'topic' | 'shares' | 'some' | 'without' | 'barred'> & {
  form?: Form
  about: Reading['about']
  without: AskedTopic[]
  /** Of these the assistant asks whether somebody wants to see them. */
  unclear: AskedTopic[]
}

const isSame = (left: AskedTopic, right: AskedTopic): boolean =>
  right.stems.every((stem) => left.stems.includes(stem))

export function topicsTogether(topics: AskedTopic[]): AskedTopic | undefined {
  if (topics.length === 0) return undefined
  const details = [...new Set(topics.flatMap((topic) => topic.details ?? []))]
  return {
    phrase: new Intl.ListFormat('en').format(topics.map(({ phrase }) => phrase)),
    stems: [...new Set(topics.flatMap(({ stems }) => stems))],
    ...(details.length > 0 && { details }),
  }
}

/** Who names another part wants that one; what is to be left out stays out. */
const placesAfter = (earlier: Place[], next: Place[]): Place[] =>
  next.some(({ isOut }) => !isOut)
    ? [...earlier.filter(({ isOut }) => isOut), ...next]
    : [...earlier, ...next]

/** The latest wish counts; what is to be left out stays out until somebody asks for it. */
function after(said: Said, next: Reading): Said {
  const form = next.form === 'edit' && next.impliedForm === 'summary' ? 'summary' : next.form
  const isShortening = next.impliedForm === 'summary' && (said.form ?? 'edit') === 'edit' && !form
  const newForm = isShortening ? 'summary' : (form ?? said.form)
  const isOther = said.form !== undefined && (newForm === 'summary') !== (said.form === 'summary')
  // "3 clips of the best moments instead"
  const isOpen = next.isOpen || (next.isBest && said.form !== undefined && next.form !== undefined)
  const earlier = isOpen || (isOther && !isShortening) ? [] : said.about
  const told = earlier.length > 0 ? earlier : next.told
  // "And another one about the oven", before any of them is made
  const isPart = next.isPart || next.about.every(({ isOfSome }) => isOfSome)
  const isAdding = (next.isMore || isPart) && next.about.length > 0 && said.form !== undefined
  const isAnswer = next.about.some((topic) => said.unclear.some((asked) => isSame(topic, asked)))
  const cancelled = (topic: AskedTopic): boolean => next.without.some((each) => isSame(topic, each))
  // "Forget the dog, do winter instead"
  const isReplacing = earlier.some(cancelled)
  const kept = isAdding || isAnswer || isReplacing ? earlier : []
  const about = next.about.length > 0 ? [...kept, ...next.about] : told
  return {
    form: newForm,
    about: about.filter((topic) => next.about.includes(topic) || !cancelled(topic)),
    without: [
      ...said.without.filter((topic) => !next.about.some((wanted) => isSame(wanted, topic))),
      ...next.without.filter(
        (topic) => !said.about.some((earlierOne) => isSame(earlierOne, topic)),
      ),
    ],
    unclear: [...said.unclear, ...next.unclear],
    length: next.length ?? said.length,
    isSummary: newForm === 'summary',
    isPauseless: said.isPauseless || next.isPauseless,
    isRetakeless: said.isRetakeless || next.isRetakeless,
    // "Can you do one about the oven?" is a wish of its own.
    isMore:
      (next.isMore && !isAdding) ||
      (said.isMore && !next.isOfSame && !(next.about.length > 0 && next.count !== undefined)),
    places: placesAfter(said.places, next.places),
  }
}

const NOTHING: Said = {
  about: [],
  without: [],
  unclear: [],
  isSummary: false,
  isPauseless: false,
  isRetakeless: false,
  isMore: false,
  places: [],
}

/** Where there are no more clips than things that only some are to show, these are what all show. */
export function askedOf(request: string, clips = Infinity): Asked {
  const lines = withoutScript(request).split('\n')
  const {
    form: _form,
    about,
    without,
    unclear: _unclear,
    ...asked
  } = lines.reduce((said, line) => after(said, readingOf(line, said.form !== undefined)), NOTHING)
  const parts = about.filter(({ isOfSome }) => isOfSome)
  const some = !asked.isSummary && parts.length >= clips ? [] : parts
  const ofAll = about.filter((topic) => !some.includes(topic))
  return {
    ...asked,
    topic: topicsTogether(ofAll),
    shares: ofAll.length > 1 ? ofAll : undefined,
    some: some.length > 0 ? some : undefined,
    without: topicsTogether(without),
    barred: without,
  }
}
