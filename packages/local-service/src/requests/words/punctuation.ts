const FEWEST_WORDS = 10

const OPENERS = [
  String.raw`please (?:don't|do not|cut|leave|make|skip|remove|avoid|no|keep)`,
  String.raw`(?:don't|do not|never|skip|avoid|remove|delete|drop|exclude|ignore) \S+`,
  String.raw`(?:i|we) (?:want|need|hate|would|don't|run|post|open|have|talk)`,
  String.raw`(?:i|we)'(?:d|m|re)`,
  String.raw`(?:can|could|would) (?:you|we|i|it)`,
  String.raw`(?:get|give|find|pull|make|cut) (?:me|us|an?|\d+|one|two|three|four|five|six|exactly|just|up) \S+`,
  String.raw`(?:they|it) (?:should|must|can't|have to|has to)`,
  String.raw`the \S+(?: \S+)? (?:should|must|can|has to) (?:stay|be|go)`,
  String.raw`take (?:it|that) out`,
  String.raw`(?:stay|keep) away from`,
  String.raw`lose the \S+`,
  String.raw`the \S+(?: \S+)? (?:is|are) not for`,
  String.raw`keep (?:each|them|it|every)`,
  String.raw`none of (?:them|these)`,
  String.raw`(?:nothing|nobody|without|no) \S+`,
].join('|')
/** These hold on to what follows. */
const HOLDERS =
  'where|when|how|what|why|who|that|which|if|because|and|or|so|to|than|as|but|then|think|thinks|say|says|is|are|was|the|an?|please|with|about|of|i|we|you|he|she|they|just|also'

const SEAM = new RegExp(String.raw`(?<!\b(?:${HOLDERS})) (?=(?:${OPENERS})\b)`, 'gi')

/** Whoever dictates says no full stops; a new wish shows by the words that open it. */
export const punctuated = (line: string): string =>
  /[.,!?;:–—]/.test(line.trim().slice(0, -1)) || line.split(/\s+/).length < FEWEST_WORDS
    ? line
    : line.replace(SEAM, '. ')
