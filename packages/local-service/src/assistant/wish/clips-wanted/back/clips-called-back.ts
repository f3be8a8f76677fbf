import type { ClipSet } from '../../clip-set/clip-set.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import type { Latest, Wish } from '../../wish.ts'
import { isOrder, partsSaidIn, type Said } from '../named/parts-said.ts'
import type { Story } from '../there/stories-known.ts'
import { type Known, namesIn, storiesCalled, storiesWanted } from './stories-called.ts'
import { storyNamesOf } from './story-names.ts'
import { versionMeant } from './version-meant.ts'

/** A clip that comes back, and the one that is there in its place */
export type Back = { id: string; now?: string }

export type CalledBack = {
  back: Back[]
  /** What else the message orders */
  rest: string
  /** Whether that names clips itself */
  isNaming: boolean
}

/** What tells that a clip which is there is wanted as it was: "the mop back in" only misses a sentence. */
const AS_BEFORE =
  /\b(?:how|as|like|what) (?:it|they|that|those|he|she) (?:was|were)\b|\b(?:before|originals?|originally|previous|earlier|old(?:er)?|former|versions?|again|undo|restore|revert|better|long(?:er)?|short(?:er)?|full|whole|uncut|start|beginning)\b/i
/** "The van one back to the long cut" */
const BACK_TO = /\bback to\b/i

/** But not sentences that are missing in one */
const isOfClips = ({ read: { text, subjects } }: Said): boolean =>
  (subjects.includes('back') || BACK_TO.test(text)) && !subjects.includes('cut')

/** The clip that was there last of a story of which none is there */
const lastOf = ({ former }: Story, sets: ClipSet[]): string | undefined =>
  sets.flat().findLast((id) => former.some(({ projectId }) => projectId === id))

function backFor(story: Story, words: string, { there, facts }: Known): Back | undefined {
  const { clips, former } = story
  const { successors = {}, sets = [] } = there
  const wasBefore = (id: string): boolean =>
    former.some((each) => successors[each.projectId] === id)
  const now = clips.findLast(({ projectId }) => wasBefore(projectId)) ?? clips.at(-1)
  const last = lastOf(story, sets)
  const from = now ?? former.find(({ projectId }) => projectId === last)
  if (!from) return undefined
  const versions = former.filter((each) => each !== from)
  const meant = versionMeant(words, versions, from, successors, facts)
  if (now)
    return meant && AS_BEFORE.test(words) ? { id: meant.projectId, now: now.projectId } : undefined
  return { id: from.projectId }
}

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

/**
 * The clips that a message wants back, where it names them: each in the version that its words describe, or else in the
 * one before. Nothing where it isn't sure which are meant.
 */
export function clipsCalledBack(
  there: Wish,
  { said }: Latest,
  all: Story[],
  facts: Facts,
): CalledBack | undefined {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const wanted = parts.filter(isOfClips)
  if (wanted.length === 0) return undefined
  const stories = all.filter(({ clips, former }) => clips.length + former.length > 0)
  const known = { there, stories, names: storyNamesOf(stories, facts), facts }
  const words = new Map<number, string>()
  for (const part of wanted) {
    const before = parts
      .slice(0, parts.indexOf(part))
      .map(({ read }) => read.text)
      .join(' ')
    const places = storiesWanted(part, before, known)
    if (!places) return undefined
    for (const at of places) words.set(at, `${words.get(at) ?? ''} ${part.read.text}`)
  }
  const back = [...words].map(([at, text]) => backFor(stories[at]!, text, known))
  if (back.length === 0 || back.some((each) => !each)) return undefined
  // "The van makes no sense without Dominic. Old version back": what was said of it before is why.
  const isReason = (part: Said): boolean =>
    parts.indexOf(part) < parts.indexOf(wanted[0]!) &&
    (storiesWanted(part, '', known) ?? []).some((at) => words.has(at))
  const rest = parts.filter(
    (part) => !wanted.includes(part) && isOrder(part) && !isOfGone(part, known) && !isReason(part),
  )
  return {
    back: back as Back[],
    rest: rest
      .map(({ read }) => read.text)
      .join(' ')
      .trim(),
    isNaming: rest.some((part) => namesIn(part).length > 0),
  }
}
