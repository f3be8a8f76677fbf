import { countNamed, isMood, type Reading, topicPhraseOf } from '../../../requests/index.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { presentOf, type PresentPlan } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { OTHERS } from '../named-clips/clips-grouped.ts'
import { shapesPosted } from '../named-clips/clips-posted.ts'
import { isAnyone, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import { changesPlan, type Latest, type Wish } from '../wish.ts'
import { namesSaidIn } from './named/names-said.ts'
import { ITS_PLACE } from './named/sure-changes.ts'

/** "The one with him" */
const WITH_PERSON = /\b(?:with|of|about|showing) (?:him|her|them)$/i
/** Who that is, where somebody speaks of their own people */
const OWN_PERSON = /\b(?:my|our) (\p{L}+)/giu

/** "My uncle is shy, so the one with him has to go", where no clip calls anybody an uncle: nobody can tell which it is. */
export function isOfUnknownPerson(there: Wish, { acts, said }: Latest, facts: Facts): boolean {
  if (!changesPlan(acts) && !acts.includes('tool')) return false
  const clips = presentOf(there, facts)
  return said.passages.some(({ mark, text, start }) => {
    if (mark !== 'results' || !WITH_PERSON.test(text)) return false
    const [, person] = [...said.text.slice(0, start).matchAll(OWN_PERSON)].at(-1) ?? []
    return person !== undefined && placesTelling(person, clips).length === 0
  })
}

/** "The other two", of three, where nobody can tell which one is left: none is changed that may be that one. */
export function isOfUnknownOthers(there: Wish, { acts, said }: Latest, facts: Facts): boolean {
  const clips = presentOf(there, facts)
  if (!changesPlan(acts) || clips.titles.length < 3) return false
  const { places } = namesSaidIn(said, clips)
  return [...places].some(([{ text }, found]) => {
    const count = OTHERS.test(text) ? (countNamed(text) ?? clips.titles.length) : Infinity
    return count < clips.titles.length && found.length === 0
  })
}

/** "The pub isn't for us, put the soup in its place", where nobody can tell which clip that is: no other one goes. */
export function isOfUnknownGoing(there: Wish, { acts, said }: Latest, facts: Facts): boolean {
  if (!changesPlan(acts) || !ITS_PLACE.test(said.text)) return false
  const { names, places } = namesSaidIn(said, presentOf(there, facts))
  return names.length > 0 && places.values().every(({ length }) => length === 0)
}

/** So much has a clip to do with a name by which it goes, though nobody says that in it. */
const SURELY_MEANT = 3.5

/** Whether no clip is called so, or says it, or surely means it */
function isOfNone(words: string, clips: PresentPlan): boolean {
  const isSaid = (): boolean =>
    placesTelling(words, clips).length > 0 ||
    placesNamed(words, { ...clips, meant: undefined }).length > 0
  if (tellingIn(words).length === 0 || isMood(words) || isSaid()) return false
  const likenesses = clips.meant?.(topicPhraseOf(words)) ?? []
  return likenesses.length > 0 && Math.max(...likenesses) < SURELY_MEANT
}

/**
 * "Drop the one with the snowstorm", which none shows: no other one goes for it. What else a message orders tells more of
 * what it means.
 */
export function isOfNoneGoing(there: Wish, { said }: Latest, facts: Facts): boolean {
  const [name, ...others] = said.passages
  if (name?.mark !== 'results' || others.length > 0 || !said.subjects.includes('delete'))
    return false
  return !isKept(said, name) && isOfNone(name.text, presentOf(there, facts))
}

/** "The YouTube ones", where none has the shape for that */
export function isOfUnknownPlace(there: Wish, { said }: Latest, facts: Facts): boolean {
  const posted = said.passages.filter(({ mark, text }) => mark === 'results' && shapesPosted(text))
  const clips = presentOf(there, facts)
  return posted.length > 0 && posted.every(({ text }) => placesNamed(text, clips).length === 0)
}

const ALIKE = /\b(?:same|identical|alike|twice|duplicates?)\b/i

/** "Drop one of them", where nothing tells which */
export function isOfUnknownOne(there: Wish, { said }: Latest): boolean {
  const names = said.passages.filter(({ mark }) => mark === 'results')
  const isOfAny = names.length > 0 && names.every(({ text }) => isAnyone(text))
  const isOfSeveral = (there.results?.projectIds.length ?? 0) > 1
  return isOfSeveral && isOfAny && said.subjects.includes('delete') && !ALIKE.test(said.text)
}

/** What is to be done once it is known which clip it is: what somebody wants beside takes its place. */
export const orderLeft = (said: Reading): Reading =>
  said.passages.some(({ mark }) => mark === 'wanted')
    ? { ...said, acts: ['others'], subjects: [] }
    : said
