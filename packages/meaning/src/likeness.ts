/** What a sentence means, with how alike it is to everyday words: their mean, and their spread. */
export type Meaning = { direction: Float32Array; usual: number; spread: number }

/** What stands beside a sentence tells what it is about, too. */
const SHARE_OF_NEIGHBOUR = 0.5

/** A plain loop: for an hour of talk it runs 80,000 times. */
function alike(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

export function meaningOf(direction: Float32Array, everyday: Float32Array[]): Meaning {
  const all = everyday.map((word) => alike(direction, word))
  const usual = all.reduce((sum, each) => sum + each, 0) / all.length
  const spread = Math.sqrt(all.reduce((sum, each) => sum + (each - usual) ** 2, 0) / all.length)
  return { direction, usual, spread }
}

/**
 * How much each sentence has to do with a topic, more than with anything else. The measure holds
 * from talk to talk: below 1 it is hardly about it.
 */
export function likenessesOf(meanings: Meaning[], topic: Float32Array): number[] {
  const own = meanings.map(
    ({ direction, usual, spread }) => (alike(direction, topic) - usual) / spread,
  )
  return own.map((likeness, at) => {
    const neighbours = [own[at - 1], own[at + 1]].filter((each) => each !== undefined)
    const beside = neighbours.reduce((sum, each) => sum + each, 0)
    return (likeness + SHARE_OF_NEIGHBOUR * beside) / (1 + SHARE_OF_NEIGHBOUR * neighbours.length)
  })
}
