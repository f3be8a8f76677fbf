import { placesInTurn } from '../../named-clips/clips-about.ts'
import { isOrder, type Said } from '../named/parts-said.ts'
import { tellsPlace } from './in-place-of.ts'
import { type Known, namesIn, storiesCalled, storiesWanted } from './stories-called.ts'
import type { StoryShown } from './stories-shown.ts'
import type { Back } from './version-meant.ts'

/** An order: whether it stands before the one for clips that come back, and whether it names clips itself */
export type Beside = { text: string; isBefore: boolean; isNaming: boolean }

export const isNaming = (part: Said): boolean => namesIn(part).length > 0

/** "The telly one stays binned": nothing is to be done about a clip that is gone. */
function isOfGone(part: Said, known: Known): boolean {
  const names = namesIn(part)
  const places = names.flatMap((words) => storiesCalled(words, known))
  return (
    part.read.subjects.includes('delete') &&
    names.length > 0 &&
    places.length >= names.length &&
    places.every((at) => known.stories[at]?.clips.length === 0)
  )
}

const storiesOf = (part: Said, known: Known): number[] =>
  [storiesWanted(part, '', known) ?? [], placesInTurn(part.read.text, known.names)].flat()

export const isAbout = (part: Said, story: number, known: Known): boolean =>
  storiesOf(part, known).includes(story)

/** Whether it wants clips gone, and doesn't only keep some */
export const isTakingOut = ({ read: { subjects, passages } }: Said): boolean =>
  subjects.includes('delete') &&
  (passages.length === 0 || passages.some(({ mark }) => mark !== 'kept'))

/** What a message orders beside that the clips of some stories come back */
export function restOf(parts: Said[], wanted: Said[], stories: number[], known: Known): Said[] {
  // "The van makes no sense without Dominic. Old version back": what was said of it before is why.
  const isReason = (part: Said): boolean => {
    const own = storiesOf(part, known)
    const isBefore = parts.indexOf(part) < parts.indexOf(wanted[0]!)
    return (
      isBefore && !isTakingOut(part) && own.length > 0 && own.every((at) => stories.includes(at))
    )
  }
  return parts.filter(
    (part) =>
      !wanted.includes(part) &&
      isOrder(part) &&
      !isOfGone(part, known) &&
      !isReason(part) &&
      !tellsPlace(part),
  )
}

const POINTING = /\b(?:it|that|them|those|these)\b/i

/** "My sister is mad about the car one. Delete it": an order with the clips that were named for it just before */
export function besideOf(part: Said, parts: Said[], wanted: Said[]): Beside {
  const at = parts.indexOf(part)
  const before = parts.slice(0, at)
  const talk = before.slice(before.findLastIndex(isOrder) + 1).filter(isNaming)
  const isOfTalk = !isNaming(part) && POINTING.test(part.read.text)
  const own = isOfTalk ? [...talk, part] : [part]
  return {
    text: own.map(({ read }) => read.text).join(' '),
    isBefore: at < parts.indexOf(wanted[0]!),
    isNaming: own.some(isNaming),
  }
}

/** Whoever says which clip goes loses no other one for a clip of another story that comes back. */
export const withOthersKept = (back: Back[], stories: StoryShown[]): Back[] =>
  back.map((each) => {
    const isVersion = stories.some(
      ({ clips, former }) =>
        clips.some(({ projectId }) => projectId === each.now) &&
        former.some(({ projectId }) => projectId === each.id),
    )
    return isVersion ? each : { id: each.id }
  })
