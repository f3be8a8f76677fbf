import { echoesIn } from './echoes.ts'
import { valueOf } from './values.ts'

/** What there is when somebody writes. */
export type Present = {
  state: 'none' | 'plan' | 'made'
  form?: 'clips' | 'summary' | 'teaser' | 'edit'
  /** How many clips */
  count?: number
  /** How long each of them is, or the one video */
  seconds?: number
  /** What it is about, in pieces of which a message may strike some: "the garden", "without the pond" */
  about?: string[]
}

const STATES: Present['state'][] = ['none', 'plan', 'made']
const FORMS: NonNullable<Present['form']>[] = ['clips', 'summary', 'teaser', 'edit']

const apartFrom = (value: number, figure: number | undefined): number =>
  figure ? Math.max(-2, Math.min(2, Math.log(value / figure) / 2)) : 0

const NEAR = 0.9

/**
 * What the network is told beside a word: "45" is near to 30 seconds, and far from 2 clips. The
 * first words are those of the plan.
 */
export function knownBeside(
  words: string[],
  { state, form, count, seconds }: Present,
  ofPlan: number,
): Float32Array[] {
  const clips = form === 'clips' ? count : 1
  const common = [
    ...STATES.map((each) => Number(each === state)),
    ...FORMS.map((each) => Number(each === form)),
    clips ? Math.log(clips) / 3 : 0,
    seconds ? Math.log(seconds) / 6 : 0,
    Number(!seconds),
  ]
  const echoes = echoesIn(words, ofPlan)
  return words.map((word, at) => {
    const value = valueOf(word)
    const isOfPlan = Number(at < ofPlan)
    if (!value) return Float32Array.from([...common, 0, 0, 0, 0, 0, isOfPlan, ...echoes[at]!])
    const isNear = seconds !== undefined && Math.abs(Math.log(value / seconds)) < NEAR
    const apart = [apartFrom(value, seconds), apartFrom(value, clips)]
    return Float32Array.from([
      ...common,
      1,
      Math.log(value) / 5,
      ...apart,
      Number(isNear),
      isOfPlan,
      ...echoes[at]!,
    ])
  })
}
