import { isAsWanted, lengthOf } from '../../../choosing/index.ts'
import { askedOf, lengthToldIn } from '../../../requests/index.ts'
import type { Brief, PlannedClip } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { type Feature, listed, toldOnce } from './told-once.ts'

const { plans, those, shapes } = REPLIES

export const lengthTold = (length?: string): Feature[] =>
  length
    ? [
        {
          key: length,
          told: (count) => filled(those[count > 1 ? 'lengths' : 'length'], { length }),
        },
      ]
    : []

/** Whether the new clips of a plan became as long as that, as far as anybody has looked: a story may have less to tell. */
function areAsLong(length: string, results: Brief['results'] = []): boolean {
  const wanted = lengthToldIn(length)
  return results.every(({ projectId, parts }) => {
    const lengthMs = parts.reduce((sum, part) => sum + lengthOf(part), 0)
    return projectId !== undefined || !wanted || isAsWanted(lengthMs, wanted)
  })
}

/** How long the new clips of a plan are, and their shape where others have another one: all of them, and some. */
export function newLooksTold({
  clips = [],
  request,
  outputs,
  results,
}: Pick<Brief, 'clips' | 'request' | 'outputs' | 'results'>): { ofAll: string; ofSome: string } {
  const asked = askedOf(request).length?.phrase
  const named = clips.filter(({ becomes }) => becomes === 'new')
  const news: Partial<PlannedClip>[] = named.length > 0 ? named : [{}]
  const { ofAll, ofSome } = toldOnce(
    news.map(({ aspect, lasting = asked, isAsLong }) => [
      ...lengthTold(isAsLong || !lasting || !areAsLong(lasting, results) ? undefined : lasting),
      ...(aspect ? [{ key: aspect, told: () => shapes[aspect] }] : []),
    ]),
  )
  return {
    ofAll: ofAll.length > 0 ? `, ${listed(ofAll, outputs)}` : '',
    ofSome: ofSome
      .map(({ places: { length: count }, features }) =>
        filled(plans.look, { number: count === 1 ? 'one' : count, look: listed(features, count) }),
      )
      .join(''),
  }
}
