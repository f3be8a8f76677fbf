/** "The goat clip itself must not go", but not "it must not go on like this" */
const NOT_GOING =
  /(?: (?:itself|themselves))? (?:(?:must|should|ca|is|are)n['’]?t|(?:must|should|can|may|is|are) ?not)(?: (?:supposed|meant))?(?: to)? (?:go(?: away)?|disappear|be (?:removed|deleted|dropped|thrown (?:out|away)))(?= *(?:$|[.,;:!?]|(?:please|pls|and|but)\b))/giu

/** A message that forbids to take something out, in the words of one that keeps it */
export const withStayingTold = (text: string): string => text.replaceAll(NOT_GOING, ' stays')
