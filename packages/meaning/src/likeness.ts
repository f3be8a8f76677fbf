/** What all of a talk is about tells its stories apart less than what is said of it. */
const SHARE_OF_THEME = 1 / 2
/** How alike any sentence is to any topic, and how far that varies: both are the same in all talks. */
const USUAL = { likeness: 0.08, spread: 0.06 }

/** A plain loop: for an hour of talk it runs a thousand times for each topic. */
function alike(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

function meanOf(directions: Float32Array[]): Float32Array {
  const mean = new Float32Array(directions[0]?.length ?? 0)
  for (const direction of directions) {
    for (let at = 0; at < mean.length; at++) mean[at]! += direction[at]!
  }
  const length = Math.hypot(...mean)
  return mean.map((value) => value / length)
}

/** How much each sentence of a talk has to do with a topic, in any wordings: below 1 hardly anything. */
export function likenessesOf(talk: Float32Array[], wordings: Float32Array[]): number[] {
  const [theme, topic] = [meanOf(talk), meanOf(wordings)]
  const topicOfTheme = alike(topic, theme)
  return talk.map((sentence) => {
    const ofTheme = alike(sentence, theme)
    const length = Math.sqrt(1 - (1 - (1 - SHARE_OF_THEME) ** 2) * ofTheme ** 2)
    const own = (alike(sentence, topic) - SHARE_OF_THEME * ofTheme * topicOfTheme) / length
    return (own - USUAL.likeness) / USUAL.spread
  })
}
