const COUNT = String.raw`(?:two|three|four|five|six|[2-6])`
const EDGE = '(?:first|last)'
const NOUN = String.raw` (?:clips|videos|stories|versions|sentences|lines|words|bits|parts)\b`
const NO_NAME = String.raw`(?! (?:time|week|month|year|night|and|then|in the order)\b)`
const COUNTED = new RegExp(
  String.raw`\b(the|my|our|these|those|both) (${COUNT}) (${EDGE})\b(?:( ones\b)|(?=${NOUN})|${NO_NAME})`,
  'gi',
)
/** "Put the two last" tells where they are to stand. */
const PLACING = /\b(?:put|place|move|show|have|want|bring|come|go|with)\b[^.!?;,]*$/i

/** "The two first ones" are "the first two", as most people count them. */
export const withEdgesCounted = (text: string): string =>
  text.replaceAll(
    COUNTED,
    (all, the: string, count: string, edge: string, ones: string, at: number) => {
      const isNamed =
        ones !== undefined || new RegExp(`^${NOUN}`, 'i').test(text.slice(at + all.length))
      return isNamed || !PLACING.test(text.slice(0, at)) ? `${the} ${edge} ${count}` : all
    },
  )
