/*
 * Turns a sentence that calls one shape of a clip enough into an order to drop its other shapes.
 * Each sentence is taken by itself: it has to name exactly one shape, and its other words have to
 * lead to a single title. The clips of that title in other shapes are then called by their
 * numbers, and whatever is in doubt leaves the sentence as it was.
 */
import { tellingStemsIn } from '../../../english/words.ts'
import { shapeIn, shapesSaidIn } from '../../../requests/index.ts'
import { uncounted } from '../../../runs/clips/counted-titles.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { clipsNumbered } from './clips-described.ts'
import { tellingIn } from './telling-words.ts'

const SENTENCE = /[^.!?;]+/g
const ENOUGH = /\b(?:is|are|['’]s) (?:(?:more than|quite|just|really) )?(?:enough|plenty)\b/i
const ALL = /\b(?:all|both|each|every\w*)\b/i

/** The only story that some words tell of, or else the only one that is there in several shapes */
function titleMeant(words: string, { titles, topics = [], said }: PresentPlan): string | undefined {
  const heard = said?.() ?? []
  // Versions of a story share a title once it is uncounted, so their titles, topics and spoken
  // words are pooled below and a word from one of them counts for all.
  const all = [...new Set(titles.map(uncounted))]
  const stemsOf = (title?: string): string[] =>
    titles.flatMap((each, at) =>
      uncounted(each) === title ? tellingStemsIn([each, topics[at], heard[at]].join(' ')) : [],
    )
  const told = all.map(stemsOf)
  // Words that no clip knows are dropped. If none is left, as in “the wide one is enough”, the
  // only title with more than one clip is taken instead.
  const telling = tellingIn(words).filter((stem) => told.some((stems) => stems.includes(stem)))
  const isSeveral = (title?: string): boolean =>
    titles.filter((each) => uncounted(each) === title).length > 1
  const meant = all.filter((title, at) =>
    telling.length > 0 ? telling.some((stem) => told[at]!.includes(stem)) : isSeveral(title),
  )
  // A word that fits two titles decides for neither.
  return meant.length === 1 ? meant[0] : undefined
}

/** "One goat is enough, the wide one": what goes are the other versions of that clip, and none else. */
export function withVersionEnough(text: string, clips: PresentPlan): string {
  const { titles, shapes = [] } = clips
  if (!ENOUGH.test(text) || new Set(shapes).size < 2) return text
  return text.replaceAll(SENTENCE, (sentence) => {
    const isOfOne = ENOUGH.test(sentence) && !ALL.test(sentence)
    if (!isOfOne || shapesSaidIn(sentence).length !== 1) return sentence
    const shape = shapeIn(sentence)
    const title = titleMeant(sentence, clips)
    const versions = [...titles.keys()].filter((at) => uncounted(titles[at]) === title)
    const going = versions.filter((at) => shapes[at] !== shape)
    // Something has to go and something has to stay. With the ring at places 0 and 2, upright and
    // wide, “wide” gives “clip 1 can go”; a clip with a single version is never dropped.
    const isThere = going.length > 0 && going.length < versions.length
    // The match takes in the space behind the last full stop, so one is put back, also at the very
    // start of a text.
    return isThere ? ` ${clipsNumbered(going)} can go` : sentence
  })
}
