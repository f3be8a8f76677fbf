/** How much a pause tells that is longer than the teller's usual one, and how much at most. */
const WORTH_OF_PAUSE = 3
export const MOST_OF_PAUSE = 6
/** Words are heard a little longer or shorter than they are. */
const BLURRED_MS = 100
/** So many times as far apart as the pauses of either kind, short and long ones are two kinds. */
const TWO_KINDS = 4.5
/** Most sentences go on with a story. */
const LEAST_SHORT = 2 / 3
const FEWEST_LONG = 2
/** A smaller difference than this share is heard by nobody. */
const UNHEARD = 0.03
const WORTH_OF_KIND = 6

const meanOf = (values: number[]): number =>
  values.reduce((sum, each) => sum + each, 0) / values.length

const squaresIn = (values: number[]): number => {
  const mean = meanOf(values)
  return values.reduce((sum, each) => sum + (each - mean) ** 2, 0)
}

/** The shortest of the long pauses, where a teller has two kinds of them */
function longFrom(pauses: number[]): number | undefined {
  const sorted = pauses.toSorted((left, right) => left - right)
  let [from, most] = [undefined as number | undefined, TWO_KINDS]
  const last = sorted.length - FEWEST_LONG
  for (let at = Math.ceil(sorted.length * LEAST_SHORT); at <= last; at++) {
    const [short, long] = [sorted.slice(0, at), sorted.slice(at)]
    const varying = (squaresIn(short) + squaresIn(long)) / sorted.length
    const apart = (meanOf(long) - meanOf(short)) / Math.hypot(Math.sqrt(varying), UNHEARD)
    if (apart > most) [from, most] = [sorted[at], apart]
  }
  return from
}

/** What the pause before each sentence tells of it: whether another story begins, or the same one goes on. */
export function toldByPauses(sentences: { startMs: number; endMs: number }[]): number[] {
  const pauses = sentences.map(({ startMs }, at) =>
    Math.log(startMs - (sentences[at - 1]?.endMs ?? startMs) + BLURRED_MS),
  )
  const long = longFrom(pauses.slice(1))
  if (long !== undefined)
    return pauses.map((pause) => (pause >= long ? WORTH_OF_KIND : -WORTH_OF_KIND))
  const usual = pauses.toSorted((left, right) => left - right)[Math.floor(pauses.length / 2)]!
  return pauses.map((pause) => Math.min(MOST_OF_PAUSE, WORTH_OF_PAUSE * (pause - usual)))
}
