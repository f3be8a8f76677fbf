import { askedOf, type Place } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import { REPLIES } from './replies.ts'

const { plans } = REPLIES

const filled = (text: string, values: Record<string, string | number>): string =>
  text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))

function editPlanOf({ outputs, media }: Brief): string {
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

/** What a brief makes, as it was understood: "3 clips about the price of breakfast". */
export function planOf(brief: Brief, isMute = false): string {
  const { goal, outputs, request } = brief
  const { topic, shares, some, length, ...asked } = askedOf(request, outputs)
  const { isSummary, isPauseless, isRetakeless, isMore } = asked
  const cuts = [isPauseless && plans.pauseless, isRetakeless && plans.retakeless]
  const tidiness = isMute ? '' : cuts.filter(Boolean).join('')
  const place = placesTold(asked.places)
  if (goal === 'EDIT') return `${editPlanOf(brief)}${place && `, ${place}`}${tidiness}`
  const about = shares?.length === outputs ? plans.each : plans.topic
  const spoken = topic ? filled(about, { topic: topic.phrase }) : place ? '' : plans.strongest
  const isOne = goal === 'TEASER' || outputs === 1
  const clips = isSummary ? plans.summary : isOne ? plans.clip : plans.clips
  const plan = filled(goal === 'TEASER' ? plans.teaser : clips, {
    count: outputs,
    more: isMore ? plans.more : '',
    topic: isMute ? plans.even : isSummary && !topic ? '' : spoken,
    place: place && (isSummary || topic ? `, ${place}` : place),
    length: length ? filled(isOne ? plans.length : plans.lengths, { length: length.phrase }) : '',
  })
  const names = isMute ? [] : (some ?? []).map(({ phrase }) => phrase)
  const part =
    names.length === 0
      ? ''
      : isSummary
        ? filled(plans.within, { topic: new Intl.ListFormat('en').format(names) })
        : filled(plans.some, { topic: names.join(plans.another) })
  return `${plan.replace(/ (?=,|$)/, '')}${part}${tidiness}`
}

/** With what is to stay out of it. */
export function wholePlanOf(brief: Brief, isMute = false): string {
  const { without } = askedOf(brief.request)
  const isLimited = without && !isMute && brief.goal !== 'EDIT'
  const limit = isLimited ? filled(plans.without, { topic: without.phrase }) : ''
  return `${planOf(brief, isMute)}${limit}`
}
