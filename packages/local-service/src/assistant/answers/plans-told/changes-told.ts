import { isDeepStrictEqual } from 'node:util'

import { type Asked, askedOf } from '../../../requests/index.ts'
import { type Brief, clipsThat, levelOf } from '../../../runs/brief.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import { filled, REPLIES } from '../../replies.ts'
import { resultIn } from '../../wish/finished-clips/clips-there.ts'
import type { Wish } from '../../wish/wish.ts'
import { namesOf } from '../clips-told/clips-told.ts'
import { lengthTold } from './new-looks-told.ts'
import { type Feature, listed, toldOnce } from './told-once.ts'

const { those, shapes, ways } = REPLIES

/** What else a plan may change, and tells in its own words */
const restOf = ({ places, isPauseless, isRetakeless }: Asked) => [places, isPauseless, isRetakeless]

/** What becomes of the clip that there is: whoever gets another shape is to know */
type End = 'beside' | 'instead'
const ENDS = new Set<string>(['beside', 'instead'] satisfies End[])

/** What a plan does with a finished clip, in the shapes that it gets */
function changeOf(id: string, brief: Brief, wish: Wish) {
  const own = brief.clips!.filter(({ projectId }) => projectId === id)
  const { cut, lasting, isAsLong, isBeside } = own[0]!
  const before = resultIn(wish, id)?.shape
  const next = own.map(({ aspect = brief.format.aspect }) => aspect)
  const isReshaped = next.some((aspect) => aspect !== before)
  const shape = new Intl.ListFormat('en').format(next.map((each) => shapes[each]))
  const end: End | undefined = isBeside ? 'beside' : isReshaped ? 'instead' : undefined
  const length = isAsLong ? undefined : (lasting ?? askedOf(brief.request).length?.phrase)
  return { cut, length, shape: isReshaped ? shape : undefined, end }
}

type Change = ReturnType<typeof changeOf>

const featuresOf = ({ cut, length, shape, end }: Change, isOfOneEnd: boolean): Feature[] => {
  const endTold = (count: number): string => those[end!][count > 1 ? 'many' : 'one']
  return [
    ...(cut ? [{ key: cut.told, told: () => cut.told }] : []),
    ...lengthTold(length),
    // One that comes beside the old one isn't told with one that takes its place.
    ...(shape ? [{ key: isOfOneEnd ? shape : `${shape} ${end}`, told: () => shape }] : []),
    ...(end ? [{ key: end, told: endTold }] : []),
  ]
}

/** What a plan does with all clips that it changes */
function featuresOfAll(brief: Brief, asMade: Brief): Feature[] {
  const way = levelOf(brief)
  const quotes = askedOf(brief.request).without?.phrase
  // What stays out of new clips is said of those.
  const isOfOthers = (brief.clips ?? []).every(({ becomes, cut }) => becomes !== 'changed' || cut)
  const isAsBefore = quotes === askedOf(asMade.request).without?.phrase
  return [
    ...(way === levelOf(asMade) ? [] : [{ key: way, told: () => ways[way] }]),
    ...(quotes && !isOfOthers && !isAsBefore
      ? [{ key: quotes, told: () => filled(those.cutOut, { quotes }) }]
      : []),
  ]
}

type Told = { id: string; features: Feature[] }

/** What holds of all clips is told first, and then what only some have beside it. */
function toldTogether(clips: Told[], wish: Wish): string {
  const { ofAll, ofSome } = toldOnce(clips.map(({ features }) => features))
  // "“Bread”, square; “Salt”, horizontal, in place of those that you have"
  const isEnd = ofAll.length > 0 && ofAll.every(({ key }) => ENDS.has(key))
  const isOfEach = ofSome.flatMap(({ places }) => places).length === clips.length
  const isFirst = !isOfEach || (ofAll.length > 0 && !isEnd)
  const common = listed(ofAll, clips.length)
  const own = ofSome.map(({ places, features }) => {
    const ids = places.map((at) => clips[at]!.id)
    const look = listed(features, places.length)
    const told = isFirst && common ? filled(those.also, { features: look }) : look
    return `${namesOf(ids, wish)}, ${told}`
  })
  const all = clips.map(({ id }) => id)
  const first = isFirst ? [namesOf(all, wish), common].filter(Boolean).join(', ') : []
  const told = [first, own].flat().join('; ')
  return isFirst || !common ? told : `${told}, ${common}`
}

/**
 * Which of the clips that are there a plan changes, and what of them: “The letter”, square. Nothing
 * where others may take their place.
 */
export function clipsTold(brief: Brief, asMade: Brief, wish: Wish): string | undefined {
  const changed = clipsThat(brief, 'changed')
  if (changed.length === 0) return undefined
  const [asked, before] = [brief, asMade].map(({ request }) => restOf(askedOf(request)))
  // What is said in a clip is all there is to tell of one that is cut anew.
  const isCut = brief.clips!.some(({ cut }) => cut)
  if (!isCut && !isDeepStrictEqual(asked, before)) return undefined
  // A clip that gets two shapes is named once.
  const changes = [...new Set(changed)].map((id) => ({ id, ...changeOf(id, brief, wish) }))
  const isOfOneEnd = new Set(changes.map(({ end }) => end)).size === 1
  const ofAll = featuresOfAll(brief, asMade)
  const told = changes.map((change): Told => {
    return { id: change.id, features: [...featuresOf(change, isOfOneEnd), ...ofAll] }
  })
  const others = told.filter(({ features }) => features.length > 0)
  if (others.length > 0) return toldTogether(others, wish)
  // "I need 5 altogether" changes none of the three that are there.
  return changed.length < brief.outputs ? undefined : toldTogether(told, wish)
}

/** Which clips a plan takes out, and which it brings back: nobody pays for that without knowing. */
export function movesTold(
  brief: Brief,
  wish: Wish,
  titleOf: (id: string) => string,
): { replaced: string; moves: string[] } {
  const { projectIds = [] } = wish.results ?? {}
  const out = clipsThat(brief, 'replaced').filter((id) => projectIds.includes(id))
  const back = brief.clips?.flatMap(({ projectId, isBack }) => (isBack && projectId) || []) ?? []
  const isSame = (one: string, other: string): boolean =>
    uncounted(titleOf(one)) === uncounted(titleOf(other))
  // An earlier version comes in the place of the one that followed it.
  const restored = back.filter((id) => out.some((each) => isSame(id, each)))
  const gone = out.filter((id) => !restored.some((each) => isSame(id, each)))
  const quoted = (ids: string[]): string =>
    new Intl.ListFormat('en').format(ids.map((id) => `“${titleOf(id)}”`))
  const move = (text: typeof those.back, ids: string[], names = quoted): string[] =>
    ids.length > 0 ? [filled(text[ids.length > 1 ? 'many' : 'one'], { names: names(ids) })] : []
  const isReplaced = gone.length > 0 && brief.outputs > clipsThat(brief, 'changed').length
  const namesThere = (ids: string[]): string => namesOf(ids, wish)
  return {
    replaced: isReplaced ? filled(those.replaced, { names: namesThere(gone) }) : '',
    moves: [
      ...move(those.before, restored),
      ...move(
        those.back,
        back.filter((id) => !restored.includes(id)),
      ),
      ...(isReplaced ? [] : move(those.gone, gone, namesThere)),
    ],
  }
}
