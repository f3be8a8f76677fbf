import {
  askedOf,
  type AskedTopic,
  isClause,
  namesHeld,
  type Place,
  sharesOf,
  topicsTogether,
  type WantedTopic,
} from '../../../requests/index.ts'
import { type Brief, clipsThat } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { newLooksTold } from './new-looks-told.ts'

const { plans } = REPLIES

function editPlanOf({ outputs, media }: Clips): string {
  if (media.length === 1) return plans.whole
  return filled(outputs === 1 ? plans.joined : plans.wholes, { count: media.length })
}

/** "from 5:00 to 8:00", "without the last 5 minutes" */
function placesTold(places: Place[]): string {
  const told = (isOut: boolean): string[] => {
    const phrases = places.filter((place) => place.isOut === isOut).map(({ phrase }) => phrase)
    const place = new Intl.ListFormat('en').format(phrases)
    return place ? [filled(isOut ? plans.placeLeftOut : plans.place, { place })] : []
  }
  return [...told(false), ...told(true)].join(', ')
}

type Clips = Pick<Brief, 'goal' | 'outputs' | 'request' | 'media' | 'clips' | 'results'>

const LIST = new Intl.ListFormat('en')

/** "About bread"; nothing of what may be about anything */
function aboutTold(topics: AskedTopic[]): string {
  const topic = topicsTogether(topics)?.phrase
  if (!topic) return ''
  if (isClause(topic) && !topic.startsWith('everything')) return topic
  return filled(namesHeld(topic) ? plans.holding : plans.topic, { topic })
}

/** What clips are like and about, and what some of them are beside the others */
type Subject = { like: string; topic: string; some: string }

function subjectOf(wanted: WantedTopic[], clips: number): Subject {
  const shares = sharesOf(wanted, clips)
  const { topics, like } = shares.at(-1)!
  const isOfOne = shares.every((share) => aboutTold(share.topics) === aboutTold(topics))
  const isAlike = shares.every((share) => share.like === like)
  const ofAll = (isAlike && like) || ''
  const told = shares.map((share) => ({
    count: share.count,
    topic: [!isAlike && share.like, !isOfOne && aboutTold(share.topics)].filter(Boolean).join(' '),
  }))
  // "Clips about bread, one of them about the oven", but "one about the oven, the others about bread"
  const isTheme = topics.every(({ phrase }) => phrase === wanted[0]!.phrase)
  const isRest = (isAlike || !like) && (isOfOne || (isTheme && !topics[0]?.count))
  if (isRest) {
    const some = told
      .slice(0, -1)
      .map(({ count, topic }, at) =>
        filled(at === 0 ? plans.some : plans.shared, { count: count === 1 ? 'one' : count, topic }),
      )
    const others = aboutTold(topics) || (ofAll ? '' : plans.strongest)
    return { like: ofAll, topic: others, some: some.length > 0 ? `, ${LIST.format(some)}` : '' }
  }
  const isList = isAlike && told.every(({ count }) => count === 1)
  const names = LIST.format(shares.map((share) => topicsTogether(share.topics)?.phrase ?? ''))
  const list = LIST.format(told.map((each) => filled(plans.shared, each)))
  const parts = isList ? filled(plans.each, { topic: names }) : `, ${list}`
  return { like: ofAll, topic: `${isOfOne ? aboutTold(topics) : ''}${parts}`, some: '' }
}

/**
 * What a brief makes, as it was understood: "3 clips about the price of breakfast". None at all are
 * as many as somebody will still say.
 */
export function planOf(brief: Clips, isMute = false): string {
  const { goal, outputs, request } = brief
  const asked = askedOf(request)
  const { wanted, isSummary, isPauseless, isRetakeless, isMore } = asked
  const cuts = [isPauseless && plans.pauseless, isRetakeless && plans.retakeless]
  const tidiness = isMute ? '' : cuts.filter(Boolean).join('')
  const place = placesTold(asked.places)
  if (goal === 'EDIT') return `${editPlanOf(brief)}${place && `, ${place}`}${tidiness}`
  const isOne = goal === 'TEASER' || outputs === 1
  const within = isSummary ? wanted.filter(({ count }) => count) : []
  const ofAll = wanted.filter((each) => !within.includes(each))
  const subject = subjectOf(ofAll, outputs || Infinity)
  // "A summary", "3 clips from the last 5 minutes"
  const isBare = ofAll.length === 0 && (isSummary || place !== '')
  const clips = isSummary ? plans.summary : isOne ? plans.clip : plans.clips
  const isReplacing = brief.clips?.some(({ becomes }) => becomes === 'replaced')
  const plan = filled(goal === 'TEASER' ? plans.teaser : clips, {
    count: outputs || '',
    more: [isMore && plans[isReplacing ? 'new' : 'more'], !isMute && subject.like]
      .filter(Boolean)
      .join(' '),
    topic: isMute ? plans.even : isBare ? '' : subject.topic,
    place: place && (isSummary || ofAll.length > 0 ? `, ${place}` : place),
    length: newLooksTold(brief).ofAll,
  })
  const names = LIST.format(within.map(({ phrase }) => phrase))
  const some = names ? filled(plans.within, { topic: names }) : subject.some
  return `${plan.replaceAll(/ +(?=[ ,]|$)/g, '').trim()}${isMute ? '' : some}${tidiness}`
}

/** With what is to stay out of it. */
export function wholePlanOf(brief: Clips, isMute = false): string {
  const { without } = askedOf(brief.request)
  const isLimited = without && !isMute && brief.goal !== 'EDIT'
  const limit = isLimited ? filled(plans.without, { topic: without.phrase }) : ''
  return `${planOf(brief, isMute)}${limit}${newLooksTold(brief).ofSome}`
}

/** What a plan makes beside the clips that it only changes; nothing where it makes no others. */
export function newPlanOf(brief: Brief, isMute = false): string | undefined {
  const outputs = brief.outputs - clipsThat(brief, 'changed').length
  const clips = brief.clips?.filter(({ becomes }) => becomes !== 'changed')
  return outputs > 0 ? wholePlanOf({ ...brief, outputs, clips }, isMute) : undefined
}
