import { doMeet } from '../../../choosing/index.ts'
import { shapeIn } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import type { Wish } from '../wish.ts'
import type { NamedClips } from './clip-cuts.ts'

const SAME =
  /^\W*(?:(?:and|ok(?:ay)?|now|then|please|do) )*(?:the )?same (?:thing )?(?:for|with|to|in|on) (?<clips>[^.!?]+)/i

/** What orders say of sentences, for any clip */
export const saidOfAny = (text: string, orders: string[], names: NamedClips): string =>
  orders
    .map((order) =>
      names.reduce((left, { start, end }) => left.replace(text.slice(start, end), ''), order),
    )
    .join(' ')
    .replace(/^\W*?(?=["“'‘]?[\p{L}\d])/u, '')

/** The places of the clips in a shape that tell what some others do */
function placesShaped({ results }: Wish, words: string, others: string[], facts: Facts): number[] {
  const aspect = shapeIn(words)
  const told = others.flatMap((id) => facts.partsOf(id))
  const isTold = (id: string): boolean =>
    facts.partsOf(id).some((part) => told.some((each) => doMeet(each, part)))
  return results!.projectIds.flatMap((id, at) =>
    results!.shapes[at] === aspect && !others.includes(id) && isTold(id) ? at : [],
  )
}

/** "Same for the vertical one", with what was said last of the sentences of another clip */
export function sameCut(wish: Wish, text: string, facts: Facts): string {
  const { clips = '' } = SAME.exec(text)?.groups ?? {}
  const there = wish.isDone ? wish : wish.before
  if (!clips || !wish.saidOfCut || !there?.results) return text
  const cut = wish.isDone ? (wish.newest ?? []) : clipsThat(wish, 'changed')
  const shaped = placesShaped(there, clips, cut, facts)
  const places = shaped.length > 0 ? shaped : placesNamed(clips, presentOf(there, facts))
  const names = places.map((at) => filled(REPLIES.which.name, { number: at + 1 }))
  return names.length > 0 ? `${names.join(' and ')}: ${wish.saidOfCut}` : text
}
