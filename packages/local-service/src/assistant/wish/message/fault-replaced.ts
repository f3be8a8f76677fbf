const NAME = String.raw`(?<name>(?:the|my|our|that|number|clip) (?:[\p{L}\d'’-]+ ){0,4}?[\p{L}\d'’-]+)`
const FAULT = String.raw`(?:is|are|was|were)(?:n['’]?t| not| too) [^.,;:!?\p{Extended_Pictographic}]+`
const TAKING = String.raw`(?:take|use|do|make|put|have|give me|bring|i(?:['’]d| would)? (?:like|want|prefer|rather have))`
const OTHER = String.raw`(?:the|my|our|an?|one|something|number|clip) [^.,;:!?]+?`
const REPLACED = new RegExp(
  String.raw`\b${NAME} ${FAULT}[^\p{L}\d]+(?<order>(?:(?:so|please|pls|then) )*${TAKING} ${OTHER}) instead\b(?! of\b)`,
  'giu',
)

/** "The piano isn't sad, take the dress instead": what somebody finds fault with is what gives way, whatever else is ordered. */
export const withFaultReplaced = (text: string): string =>
  text.replace(REPLACED, '$<order> instead of $<name>')
