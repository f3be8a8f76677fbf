const ORDINALS: [RegExp, number][] = [
  [/\b(?:first|1st) (?:one|clip|video|short)\b|\b(?:clip|video|number) (?:1|one)\b/i, 0],
  [/\b(?:second|2nd) (?:one|clip|video|short)\b|\b(?:clip|video|number) (?:2|two)\b/i, 1],
  [/\b(?:third|3rd) (?:one|clip|video|short)\b|\b(?:clip|video|number) (?:3|three)\b/i, 2],
  [/\b(?:fourth|4th) (?:one|clip|video|short)\b|\b(?:clip|video|number) (?:4|four)\b/i, 3],
  [/\b(?:fifth|5th) (?:one|clip|video|short)\b|\b(?:clip|video|number) (?:5|five)\b/i, 4],
  [/\blast (?:one|clip|video|short)\b/i, -1],
]

/** "2 and 3 are the same" */
const SEVERAL =
  /^\W*(?:(?:clips?|numbers?|nr\.?) )?([1-5])(?:(?:, ?| and | ?& ?)[1-5])+ (?:are|look|seem|have|both)\b/i

const severalIn = (text: string): number | undefined => {
  const [, first] = SEVERAL.exec(text) ?? []
  return first === undefined ? undefined : Number(first) - 1
}

/** The place of the result that somebody speaks of: "the second one"; the last one is at -1. */
export const resultNamedIn = (text: string): number | undefined =>
  ORDINALS.find(([words]) => words.test(text))?.[1] ?? severalIn(text)
