import { tellingStemsIn } from '../../../english/words.ts'
import { messageLineOf, ordersSaidIn, readingOf } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import { IT } from '../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { formOf, type Wish } from '../wish.ts'
import { clipsCalledOf, namesIn } from './clips-called.ts'
import { type ClipCut, cutOf, type SpokenClip } from './cut-told.ts'
import { wishWithCuts } from './cut-wish.ts'

const EXCHANGES = [
  /^(?<coming>.+?) (?:instead of|rather than|in place of) (?<going>.+)$/i,
  /^.*?\b(?:swap|replace|exchange|switch) (?<going>.+?) (?:for|with|by) (?<coming>.+)$/i,
]

/** The sentence that says the most of what some words name, if a single one does */
function placeSaying(
  words: string,
  { sentences }: SpokenClip,
  among: number[],
): number | undefined {
  const stems = tellingIn(words)
  const worths = among.map((at) => {
    const said = tellingStemsIn(sentences[at]!.text)
    return stems.filter((stem) => said.includes(stem)).length
  })
  const most = Math.max(1, ...worths)
  const [place, other] = among.filter((_, at) => worths[at] === most)
  return other === undefined ? place : undefined
}

/** "The goat one with the hat" may be all that a clip is called by, and may want the hat in it. */
function nameEndOf(text: string, { start, end }: { start: number; end: number }): number {
  const [own = ''] = /^.*?\b(?:one|clip|video)\b(?= with\b)/i.exec(text.slice(start, end)) ?? []
  return tellingIn(own).length > 0 ? start + own.length : end
}

/** "The husband one with the kiss instead of the lift", where the story of that clip tells both */
function exchangeIn(order: string, there: Wish, facts: Facts): ClipCut | undefined {
  const said = readingOf(order, presentOf(there, facts).present)
  const [name] = namesIn(said, clipsCalledOf(there, facts), facts)
  const [projectId, ...others] = name?.projectIds ?? []
  const sentences = projectId && facts.spokenNear(projectId)
  if (!sentences || others.length > 0) return undefined
  const clip = { projectId, name: '', sentences }
  const text = said.text.slice(nameEndOf(said.text, name!))
  const found = EXCHANGES.map((each) => each.exec(text)).find((each) => each !== null)
  const { coming = '', going = '' } = found?.groups ?? {}
  const places = [...sentences.keys()]
  const shown = places.filter((at) => sentences[at]!.isThere)
  const hidden = places.filter((at) => !sentences[at]!.isThere && !sentences[at]!.isBeyond)
  // What it shows already only stays.
  const added = placeSaying(coming, clip, hidden) ?? placeSaying(coming, clip, shown)
  const gone = placeSaying(going, clip, shown)
  if (added === undefined || gone === undefined || added === gone) return undefined
  return cutOf(
    clip,
    places.filter((at) => at === added || (shown.includes(at) && at !== gone)),
  )
}

/** What is said of a clip that a message names is looked for in that clip's own story first. */
export function wishOfLinesExchanged(
  there: Wish,
  text: string,
  facts: Facts,
  wishAfter: (wish: Wish, order: string) => Wish,
): Wish | undefined {
  if (!there.isDone || !there.results || formOf(there) !== 'clips') return undefined
  const line = messageLineOf(text)
  if (!EXCHANGES.some((each) => each.test(line))) return undefined
  const orders = ordersSaidIn(line, presentOf(there, facts).present)
  const found = orders.map((order) => exchangeIn(order, there, facts))
  const cuts = found.filter((cut) => cut !== undefined)
  if (cuts.length === 0) return undefined
  const numberOf = ({ projectId }: ClipCut): string =>
    filled(REPLIES.which.name, { number: there.results!.projectIds.indexOf(projectId) + 1 })
  // "And make it square" is said of the clip that was named before.
  const left = orders.flatMap((order, at) => {
    const before = found[at - 1]
    if (found[at]) return []
    return (before ? order.replace(IT, numberOf(before)) : order).trim()
  })
  const latest = changedWish(there, text, facts).latest!
  const beside = { orders: left, rest: left.join(' '), isBefore: !found[0] }
  return wishWithCuts(there, latest, { cuts, ...beside }, facts, wishAfter)
}
