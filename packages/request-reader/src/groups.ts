import type { Token } from './tokens.ts'

/** A word with how likely each label suits it, and the one that it gets; 0 is none. */
export type Told = Token & { likelihoods: number[]; likeliest: number }

/** Words that belong together. */
export type Group = {
  likeliest: number
  text: string
  start: number
  likelihoodOf: (label: number) => number
}

/** Items of a list are topics of their own. */
const PARTING = /^[•;⏎]$/

/** "People who want to move to the mountains" are one topic, even if these are doubted. */
const LINK = /^(?:to|of|off|in|on|for|from|at|with|the|a|an|his|her|my|their)$/i

function withLinks(told: Told[]): Told[] {
  let isQuoted = false
  return told.map((token, at) => {
    if (/^["“”]$/.test(token.text)) isQuoted = !isQuoted
    const [before, after] = [told[at - 1]?.likeliest, told[at + 1]?.likeliest]
    // "Forty-five"
    const isLinking =
      LINK.test(token.text) || token.text === '-' || (isQuoted && token.text === ',')
    const isLink = token.likeliest === 0 && before === after && isLinking
    return isLink ? { ...token, likeliest: before ?? 0 } : token
  })
}

/** Neighbours with the same label. */
export function groupsIn(text: string, alone: Told[]): Group[] {
  const told = withLinks(alone)
  const groups: Told[][] = []
  for (const [at, token] of told.entries()) {
    if (token.likeliest === 0 || PARTING.test(token.text)) continue
    const isJoined = !PARTING.test(told[at - 1]?.text ?? ';')
    if (isJoined && told[at - 1]!.likeliest === token.likeliest) groups.at(-1)!.push(token)
    else groups.push([token])
  }
  return groups.map((group) => {
    const [{ likeliest, start }, { end }] = [group[0]!, group.at(-1)!]
    const likelihoodOf = (label: number): number =>
      group.reduce((sum, { likelihoods }) => sum + likelihoods[label]!, 0) / group.length
    return { likeliest, text: text.slice(start, end), start, likelihoodOf }
  })
}
