import { type Group, groupsIn, type Told } from './groups.ts'
import { requestNetworks } from './request-networks.ts'
import { tokensIn } from './tokens.ts'
import {
  FORMS,
  MANNERS,
  NOTHING,
  type Part,
  PARTS,
  type Passage,
  type Understanding,
  type Wish,
} from './understanding.ts'

/** Each takes four milliseconds, and who writes more says what is wanted at the start or the end. */
const MOST_WORDS = 300

const readOf = <Token>(tokens: Token[]): Token[] =>
  tokens.length > MOST_WORDS
    ? [...tokens.slice(0, MOST_WORDS / 2), ...tokens.slice(-MOST_WORDS / 2)]
    : tokens
const OPPOSITES: Partial<Record<Part, Part>> = { wanted: 'unwanted', unwanted: 'wanted' }
/** From here on a word may play a part, or tell of a manner. */
const HINT = { part: 0.2, manner: 0.45 }

const likeliestOf = (likelihoods: number[]): number => likelihoods.indexOf(Math.max(...likelihoods))

/** What is probably nothing may be something: better a question too many than a topic too few. */
const labelOf = ([none = 0, ...others]: number[]): number =>
  none > 0.6 ? 0 : 1 + likeliestOf(others)

const passageOf = ({ likeliest, text, start, likelihoodOf }: Group): Passage => {
  const part = PARTS[likeliest] as Passage['part']
  const opposite = OPPOSITES[part]
  const contrary = opposite ? likelihoodOf(PARTS.indexOf(opposite)) : 0
  return { part, text, start, likelihood: likelihoodOf(likeliest), contrary }
}

const wishOf = ({ likeliest, text, start, likelihoodOf }: Group): Wish => ({
  manner: MANNERS[likeliest] as Wish['manner'],
  text,
  start,
  likelihood: likelihoodOf(likeliest),
})

type Words = (isMeant: (word: string) => boolean, likelihoodIn: (all: number[]) => number) => number

const highestIn =
  (told: Told[]): Words =>
  (isMeant, likelihoodIn) =>
    Math.max(
      0,
      ...told.flatMap(({ text, likelihoods }) => (isMeant(text) ? likelihoodIn(likelihoods) : [])),
    )

/** What somebody wants of a video, by networks that have learnt from thousands of requests. */
export function understandingOf(text: string): Understanding {
  const tokens = readOf(tokensIn(text))
  const likelihoods = requestNetworks.likelihoodsOf(tokens.map((token) => token.text))
  if (!likelihoods) return NOTHING
  const { parts, manners, forms, single } = likelihoods
  const toldBy = (all: number[][]): Told[] =>
    tokens.map((token, at) => ({ ...token, likelihoods: all[at]!, likeliest: labelOf(all[at]!) }))
  const [ofParts, ofManners] = [toldBy(parts), toldBy(manners)]
  const hinted = tokens.map((token, at): Told => {
    const [part, manner] = [1 - parts[at]![0]!, 1 - manners[at]![0]!]
    const isHint = part >= HINT.part || manner >= HINT.manner
    return { ...token, likelihoods: [], likeliest: Number(isHint) }
  })
  const form = likeliestOf(forms)
  return {
    passages: groupsIn(text, ofParts).map(passageOf),
    wishes: groupsIn(text, ofManners).map(wishOf),
    hints: groupsIn(text, hinted).map((group) => group.text),
    form: FORMS[form]!,
    formLikelihood: forms[form]!,
    singleLikelihood: single[1]!,
    likelihoodOf: (part, isMeant) =>
      highestIn(ofParts)(isMeant, (all) => all[PARTS.indexOf(part)]!),
    mannerLikelihoodOf: (isMeant) => highestIn(ofManners)(isMeant, ([none = 1]) => 1 - none),
  }
}
