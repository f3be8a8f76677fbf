import { clipsJoinedIn, partsTogether } from '@kavrix/service-records'

import type { Part } from '../../../choosing/index.ts'
import type { ShownPart } from '../../../runs/record/taken.ts'
import type { Facts } from '../facts.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'
import { BAKERS, finishedClips } from './finished-clips.ts'

/** Four stories of a bakery */
const SINGLES = {
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.', 'Then the hat.'],
  loaf: ['My first loaf was hard as a brick.', 'The neighbour built a wall with it.'],
}
const TOGETHER = ['ring', 'roof', 'goat'] as const

const { made, facts: known } = finishedClips({
  ...SINGLES,
  long: TOGETHER.flatMap((id) => SINGLES[id]),
})
const LONG = partsTogether(TOGETHER.map((id) => known.partsOf(id)))
const shownIn = (id: string): ShownPart[] => (id === 'long' ? LONG : known.partsOf(id))
const singleOf = ({ startMs }: Part): string | undefined =>
  Object.keys(SINGLES).find((id) => known.partsOf(id)[0]!.startMs === startMs)
const saidWithin = (part: Part): string => {
  const single = singleOf(part)
  return single ? known.saidIn(single) : known.saidWithin(part)
}
/** A clip of each, and one that shows the first three */
export const MADE = made
export const FACTS: Facts = { ...known, shownIn, partsOf: shownIn, saidWithin }

export const storyOf = ([part]: [ShownPart?]): string =>
  part ? (singleOf(part) ?? saidWithin(part)) : 'any'

/** What becomes of the clips: of one that was put together, what it shows, its shape and its length */
export function planTold({ clips = [], made = [], aspect: ofAll }: Wish): string {
  const told = clips.flatMap((clip) => {
    const { projectId, becomes, aspect = ofAll, lasting, isBeside, cut, joins } = clip
    if (becomes === 'kept') return []
    const pieces =
      joins?.map(({ parts }) => parts) ?? clipsJoinedIn((cut?.parts ?? []) as ShownPart[])
    const shows = pieces.map((own) => storyOf(own as [ShownPart])).join(' + ')
    const look = [aspect !== '9:16' && aspect, lasting, isBeside && 'beside']
    const isJoined = projectId === 'long' || joins
    const name = isJoined ? shows || `long ${becomes}` : `${projectId ?? 'another'} ${becomes}`
    return [[name, ...look].filter(Boolean).join(' ')]
  })
  return clips.length > 0 ? told.join(', ') : made.join(' ')
}

const { made: four, facts: ofFour } = finishedClips(SINGLES)
/** A clip of each, and none that shows several */
export const SINGLY = { there: four, facts: ofFour }
/** The film before anybody has made a clip of it */
const unseen: Facts = {
  ...ofFour,
  saidWithin,
  titleWithin: (part) => saidWithin(part).split('.')[0]!,
  storiesTold: () => [
    ...Object.keys(SINGLES).map((id) => known.partsOf(id)[0]!),
    ...known.storiesTold(),
  ],
}

const nothing: Wish = { request: '', links: [] }
export const UNSEEN = { there: nothing, facts: unseen }

/** What is planned after some messages, each of which is written beside the card of the plan before it */
export const planAfter = (
  texts: string[],
  { there, facts } = { there: MADE, facts: FACTS },
): string =>
  planTold(texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, facts), there))
