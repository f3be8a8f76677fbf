import { type Present, readingOf } from '../../../requests/index.ts'
import { markedIn } from '../marked.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Offer } from '../offer.ts'
import { placeOffered } from './offered-parts.ts'

/** "Otherwise ok", "the others yes" */
const OTHERS_FINE =
  /\b(?:otherwise|apart from that|the (?:others?|other \w+|rest))\b\W*(?:(?:is|are|all|sounds?|looks?)\W+)*(?:yes|ok|okay|fine|good|great|perfect)\b/i

/**
 * The order of somebody who takes several parts that were offered, but for some: "the northern lights
 * instead of your third one, otherwise ok".
 */
export function othersTaken(written: string, parts: Partial<Offer>[]): string | undefined {
  if (parts.length < 2 || !OTHERS_FINE.test(written)) return undefined
  const text = written.replace(OTHERS_FINE, '')
  const markedBeside = (state: Present['state']) =>
    markedIn(readingOf(text, { state, form: 'clips', count: parts.length }))
  const titles = parts.map(({ label = '' }) => label)
  const out = markedBeside('made')('results').flatMap((words) => placesNamed(words, { titles }))
  const marked = markedBeside('plan')
  const [wanted, unwanted] = [marked('wanted'), marked('unwanted')]
  const gone = Math.max(out.length, unwanted.length)
  const count = parts.length - gone + wanted.length
  if (gone === 0 || count < 1) return undefined
  return [
    `${count} clips of the best moments`,
    ...wanted.map((topic) => `one of them about ${topic}`),
    ...unwanted.map((topic) => `without ${topic}`),
    ...out.map((at) => `without the part ${placeOffered(parts[at]!)}`),
  ].join(', ')
}
