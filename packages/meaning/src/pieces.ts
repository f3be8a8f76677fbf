/** The parts of words that the encoder knows, with how usual each is. */
export type Vocabulary = readonly (readonly [piece: string, usualness: number])[]

/** Parts a text into the pieces that the encoder has learnt, and answers their numbers. */
export type Parting = (text: string) => number[]

/** Stands for a blank, and before every text. */
const BLANK = '▁'
const UNKNOWN = 0
const COST_OF_UNKNOWN = -20

type Way = { worth: number; from: number; id: number }

/** The likeliest way to put a text together from the pieces. */
export function createParting(vocabulary: Vocabulary): Parting {
  const pieces = new Map(vocabulary.map(([piece, usualness], id) => [piece, { id, usualness }]))
  const longest = Math.max(...vocabulary.map(([piece]) => piece.length))
  return (text) => {
    const whole = BLANK + text.normalize('NFKC').trim().replace(/\s+/g, BLANK)
    const ways: Way[] = [{ worth: 0, from: 0, id: UNKNOWN }]
    for (let end = 1; end <= whole.length; end++) {
      let best: Way = { worth: ways[end - 1]!.worth + COST_OF_UNKNOWN, from: end - 1, id: UNKNOWN }
      for (let from = Math.max(0, end - longest); from < end; from++) {
        const piece = pieces.get(whole.slice(from, end))
        const worth = piece ? ways[from]!.worth + piece.usualness : -Infinity
        if (piece && worth > best.worth) best = { worth, from, id: piece.id }
      }
      ways.push(best)
    }
    const ids: number[] = []
    for (let end = whole.length; end > 0; end = ways[end]!.from) {
      // Neighbours that nobody knows are one.
      if (ways[end]!.id !== UNKNOWN || ids[0] !== UNKNOWN) ids.unshift(ways[end]!.id)
    }
    return ids
  }
}
