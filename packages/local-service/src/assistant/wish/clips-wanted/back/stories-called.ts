import { wordsIn } from '../../../../english/words.ts'
import { shapesSaidIn } from '../../../../requests/index.ts'
import { formerNamed } from '../../clip-set/clip-set.ts'
import { ALL, IT } from '../../clips-spoken-of/clips-meant.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { NamedClips } from '../../named-clips/clip-names.ts'
import { placesAbout, placesInTurn, placesTelling } from '../../named-clips/clips-about.ts'
import { OLD } from '../../named-clips/clips-grouped.ts'
import { placesMentioned } from '../../named-clips/clips-mentioned.ts'
import { namesPlace, placesCounted, placesNamed } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Wish } from '../../wish.ts'
import { isClear } from '../named/orders-named.ts'
import type { Said } from '../named/parts-said.ts'
import { isOfOther } from './in-place-of.ts'
import { storiesDescribed } from './stories-described.ts'
import { storiesShown, type StoryShown } from './stories-shown.ts'
import { storyNamesOf } from './story-names.ts'
import { mentionedIn } from './those-back.ts'

/** "The long one with the scones": what comes behind tells of the version, and names no other clip. */
const WITHIN = /\b(?:with|including|has|had|miss\w*|lacks?|without)\b[^.!?:;]*$/i

export type Known = { there: Wish; stories: StoryShown[]; names: NamedClips; facts: Facts }

export function knownOf(there: Wish, facts: Facts): Known {
  const stories = storiesShown(there, facts)
  return { there, stories, names: storyNamesOf(stories, facts), facts }
}

/** Whether a story tells all of a name that any does, and most of it */
const isSure = (name: string, place: number, names: NamedClips): boolean =>
  isClear(name, place, names) &&
  wordsIn(name).every((word) => {
    const telling = placesTelling(word, names)
    return telling.length === 0 || telling.includes(place)
  })

/** The stories that some words mean, by what they tell or by the place of a clip that is there */
export function storiesCalled(words: string, { there, stories, names }: Known): number[] {
  if (tellingIn(words).length > 0) {
    const places = placesNamed(words, names)
    return places.length > 1 || places.every((at) => isSure(words, at, names)) ? places : []
  }
  const { projectIds } = there.results!
  // "The old second one" is what stood there before.
  const gone = OLD.test(words) ? formerNamed([...(there.sets ?? []), projectIds], words) : []
  const counted = placesCounted(words, projectIds.length).map((at) => projectIds[at]!)
  return (gone.length > 0 ? gone : counted).map((id) =>
    stories.findIndex(({ clips, former }) =>
      [...clips, ...former].some(({ projectId }) => projectId === id),
    ),
  )
}

const BOTH = /\bboth\b/i
const THEY = /\b(?:they|them|those|these)\b/i
/** Behind a sentence, it makes that a name of a single clip. */
const ONE = 'clip'

export const namesIn = ({ read: { text, passages } }: Said): string[] =>
  passages
    .filter(
      ({ mark, text: words, start }) =>
        (mark === 'results' || mark === 'wanted') &&
        (tellingIn(words).length > 0 || namesPlace(words)) &&
        !WITHIN.test(text.slice(0, start)) &&
        !isOfOther(text, start),
    )
    .map(({ text: words }) => words)

/** "The long one should be upright again": those of the clips that are there and called so */
function storiesMentioned(text: string, { there, stories, facts }: Known): number[] | undefined {
  const places = mentionedIn(text, presentOf(there, facts)).flatMap((name) => name.places)
  const ids = places.map((at) => there.results!.projectIds[at]!)
  const meant = [...stories.keys()].filter((at) =>
    stories[at]!.clips.some(({ projectId }) => ids.includes(projectId)),
  )
  return meant.length > 0 ? meant : undefined
}

/** The stories that a part of a message wants back; nothing where nobody can tell */
export function storiesWanted(part: Said, before: string, known: Known): number[] | undefined {
  const { names: clips, stories } = known
  const places = namesIn(part).map((words) => storiesCalled(words, known))
  if (places.length > 0 && places.every(({ length }) => length > 0))
    return [...new Set(places.flat())]
  // "Both, the upright and the square one" are of a single story.
  const isOfBoth = BOTH.test(part.read.text) && shapesSaidIn(part.read.text).length < 2
  if (ALL.test(part.read.text) || isOfBoth) {
    const changed = stories.flatMap((each, at) =>
      each.clips.length > 0 && each.former.length > 0 ? at : [],
    )
    return isOfBoth && changed.length !== 2 ? undefined : changed
  }
  if (places.length > 0) return undefined
  const { text: own } = part.read
  // "Pepper and the father are still needed upright. Could they come back?"
  const those = THEY.test(own) ? placesInTurn(before, clips) : []
  if (those.length > 1) return those
  // "I'd like to send the pumpkin one. Can it be as it was?": "it" is the clip that was named last.
  const mentioned = (IT.test(own) ? [`${before} ${own}`] : [own, before])
    .map((text) => placesMentioned(text, clips))
    .find((each) => each !== undefined)
  if (mentioned) return mentioned.length > 0 ? mentioned.slice(-1) : storiesMentioned(own, known)
  const described = storiesDescribed(own, stories, known.there, known.facts)
  // "Old version back for the van", "The van makes no sense now. Old version back for that one"
  return (
    (described ? undefined : storiesMentioned(own, known)) ??
    [own, before]
      .map((text) => placesAbout(`${text} ${ONE}`, clips))
      .find(({ length }) => length === 1) ??
    described
  )
}
