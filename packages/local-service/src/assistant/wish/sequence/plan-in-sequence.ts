import { messageLineOf, type Reading, readingOf } from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { tellsPlace } from '../clips-together/place-told.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted, isNew } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import type { NamedClips } from '../named-clips/clip-names.ts'
import { asChange } from '../open-plan/open-plan.ts'
import type { Wish } from '../wish.ts'
import { type Ordered, orderTold } from './order-told.ts'

/** The clips that there are once a plan is carried out, by all that they are called and tell */
function namesIn(clips: PlannedClip[], { shows = [] }: Wish, facts: Facts): NamedClips {
  const left = [...shows]
  const told = clips.map(({ projectId }) => {
    if (projectId) {
      const { titles, shapes } = facts.resultsOf([projectId])
      return { title: titles[0] ?? '', shape: shapes[0] ?? '9:16', said: facts.saidIn(projectId) }
    }
    const story = left.shift()
    const said = story ? facts.saidWithin(story) : ''
    return { title: story?.title ?? '', shape: undefined, said }
  })
  return { titles: told.map(({ title }) => title), said: () => told.map(({ said }) => said) }
}

/** What stands where once that is done: new ones in the places of those that go */
function standingIn(clips: PlannedClip[]): PlannedClip[] {
  const news = clips.filter(isNew)
  const there = clips
    .filter((clip) => !isNew(clip))
    .flatMap((clip) => (clip.becomes === 'replaced' ? news.splice(0, 1) : clip))
  return [...there, ...news]
}

const AT_FRONT = /\b(?:first|top|start|beginning|front)\b/i

/** "One more, and put it first": where no clip is named, it is said of the new ones. */
function orderOfNew(text: string, clips: PlannedClip[]): number[] | undefined {
  const places = [...clips.keys()]
  const [news, there] = [true, false].map((isOfNew) =>
    places.filter((at) => isNew(clips[at]!) === isOfNew),
  ) as [number[], number[]]
  if (news.length === 0 || !tellsPlace(text)) return undefined
  return AT_FRONT.test(text) ? [...news, ...there] : [...there, ...news]
}

/** Whether a message tells in which order clips are to stand, and orders nothing else */
export const isOnlyOfSequence = ({ subjects, passages, looks }: Reading): boolean =>
  subjects.length > 0 &&
  subjects.every((subject) => subject === 'sequence') &&
  (looks.aspect ?? looks.length ?? looks.level) === undefined &&
  passages.every(({ mark }) => mark !== 'further')

/**
 * An open plan beside finished clips once a message tells in which order all of them are to stand, the new ones
 * included. Nothing where it names none of them.
 */
export function planInSequence(plan: Wish, message: string, facts: Facts): Wish | undefined {
  const { clips, before } = plan
  // What is said of the order of clips that are put together is done with these.
  if (plan.isDone || !clips || !before?.isDone || clips.some(({ joins }) => joins)) return undefined
  const said = readingOf(messageLineOf(message), presentOf(before, facts).present)
  if (!isOnlyOfSequence(said)) return undefined
  const all = clipsWanted(plan)
  const standing = standingIn(all)
  const names = namesIn(standing, plan, facts)
  const ordered: Ordered = { names, usual: [...standing.keys()], isSet: true }
  const order = orderTold(said.text, ordered) ?? orderOfNew(said.text, standing)
  if (!order) return undefined
  const inOrder = order.map((at) => standing[at]!)
  const news = standing.filter(isNew)
  const shows = plan.shows?.length === news.length ? plan.shows : undefined
  const read = { ...said, passages: [], subjects: [] }
  const latest = asChange(changedWish(plan, message, facts, read).latest!)
  return {
    ...plan,
    clips: [...inOrder, ...all.filter((clip) => !standing.includes(clip))],
    shows: shows && inOrder.filter(isNew).map((clip) => shows[news.indexOf(clip)]!),
    latest: { ...latest, isOfPlanned: true, isInSequence: true },
    last: { ...plan, last: undefined },
  }
}
