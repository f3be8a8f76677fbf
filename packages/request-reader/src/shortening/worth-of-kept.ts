import { joined, positive, type Sequence, sumOf, withNeighbours } from '../layers.ts'
import { readLayers } from '../saved-layers.ts'
import { storyOf, toldOfKept } from './told-of-kept.ts'

/** Each sentence is seen with the one before it and the one behind it. */
const SEEN = 3

/** Viewers have not heard the whole story before, as editors have. */
const COST_OF_LACK = 0.8

/** What a sentence has to do with an earlier one, both by their places, and what it surely lacks without that */
export type Link = { place: number; earlier: number; signs: number[]; lacking: number }

/** What is known of a story beside its words: of each sentence, and of those that hang together */
export type ToldStory = { said: string[]; signs: number[][]; links: Link[] }

type Through = ReturnType<typeof readLayers>['through']

let layers: Through | undefined

/** What the network is told of each sentence, and where its words lie; it learns from the same. */
export function toldOfSentences({ said, signs }: ToldStory): { known: Sequence; words: Sequence } {
  const { known, words } = toldOfKept(storyOf(said), [...said.keys()])
  return { known: known.map((each, at) => joined(each, Float32Array.from(signs[at]!))), words }
}

/** What is missed of a sentence where another one is left out, and how well one follows the other */
type Linked = Pick<Link, 'place' | 'earlier'> & Record<'needs' | 'wants' | 'follows', number>

/** The logarithm of how unlikely it is that something does not hold */
const unlikelihoodOf = (odds: number): number => Math.log1p(Math.exp(odds))

function linkedIn(states: Sequence, links: Link[], through: Through): Linked[] {
  const [later, earlier] = [through('later', states), through('earlier', states)]
  const signs = links.map((link) => Float32Array.from(link.signs))
  const together = through('signs', signs).map((each, at) => {
    const link = links[at]!
    const state = sumOf(each, sumOf(later[link.place]!, earlier[link.earlier]!))
    return joined(positive(state), signs[at]!)
  })
  return through('linked', together).map(([isNeeded, needs, wants, follows], at) => {
    const { place, earlier, lacking } = links[at]!
    const lack = COST_OF_LACK * unlikelihoodOf(isNeeded!) + lacking
    return {
      place,
      earlier,
      needs: unlikelihoodOf(needs!) + lack,
      wants: unlikelihoodOf(wants!),
      follows: follows!,
    }
  })
}

/**
 * Tells how well some sentences of a story tell it, by their places: an editor is 2.7 times as likely to leave those
 * that are worth 1 more.
 */
export function createWorth(story: ToldStory): (kept: number[]) => number {
  const through = (layers ??= readLayers('kept').through)
  const { known, words } = toldOfSentences(story)
  const ofWords = through('words', words)
  const own = through('known', known).map((each, at) => positive(sumOf(each, ofWords[at]!)))
  const near = through('near', withNeighbours(own, SEEN)).map(positive)
  const states = own.map((state, at) => sumOf(state, near[at]!))
  const worths = through('worth', states)
  const links = linkedIn(states, story.links, through)
  return (kept) => {
    // Typed arrays: thousands of ways are compared.
    const isKept = new Uint8Array(worths.length)
    const before = new Int32Array(worths.length).fill(-1)
    let sum = worths[kept[0]!]![1]! + worths[kept.at(-1)!]![2]!
    for (const [place, at] of kept.entries()) {
      isKept[at] = 1
      before[at] = kept[place - 1] ?? -1
      sum += worths[at]![0]!
    }
    for (const { place, earlier, needs, wants, follows } of links)
      if (isKept[place] && !isKept[earlier]) sum -= needs
      else if (!isKept[place] && isKept[earlier]) sum -= wants
      else if (before[place] === earlier) sum += follows
    return sum
  }
}
