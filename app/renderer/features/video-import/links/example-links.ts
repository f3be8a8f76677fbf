// In the interface's languages: people write in one, whatever the interface is in.
const LIKE = [
  // "I'd like …" and "as you like" ask for it.
  String.raw`(?<!(?:would|['’]d|\bi|we|you)(?: \p{L}+)? )like`,
  'similar to',
  String.raw`same (?:\p{L}+ )?as`,
  'inspired by',
  'such as',
  '(?:style|look|feel|pace) (?:of|as)',
  'como',
  'estilo d[eoa]l?',
  'parecid[oa]s? (?:a|com)',
  'similar(?:es)? a',
  'igual(?:es)? (?:que|a)',
  'inspirad[oa]s? (?:en|em|por)',
  'semelhantes? a',
  'comme',
  'style de',
  '(?:semblable|similaire)s? à',
  String.raw`ressembl\p{L}+ à`,
  'inspirée?s? (?:de|par)',
  'come(?! from)',
  'stile di',
  'simil[ei] a',
  'ispirat[oaie] (?:a|da)',
]
/** "For example" names one of several. */
const EXAMPLE = [
  '(?<!(?:for|por|par|per) )(?:examples?|ejemplos?|exemples?|esempi[oi]?|exemplos?)',
  'references?|referencias?|références?|riferiment[oi]|referências?',
  'inspiration|inspiración|ispirazione|inspiração',
]
const POINTING = [
  'the|this|that|these|those|ones?|in|on|from|of|is|videos?|clips?|film|reel',
  'el|la|los|las|est[eao]s?|es[eao]s?|del?|en|es|vídeos?',
  'le|les|ce|ces|cette|celui|celle|ci|là|dans|sur|est|vidéos?',
  'il|lo|i|gli|quest[oaei]|quell[oaei]|nel|di|è',
  'o|a|os|as|n?ess[ea]s?|n?est[ea]s?|aquel[ea]|d[oa]|n[oa]|em|é',
]

const wordOf = (words: string[]) => String.raw`(?<!\p{L})(?:${words.join('|')})(?!\p{L})`
const APART = String.raw`[^\p{L}\p{N}]+`
const BEFORE = new RegExp(
  `${wordOf([...LIKE, ...EXAMPLE])}(?:${APART}${wordOf(POINTING)}){0,3}(?:${APART})?$`,
  'iu',
)
const AFTER = new RegExp(String.raw`^(?:${APART}\p{L}+){0,3}${APART}${wordOf(EXAMPLE)}`, 'iu')

/** "In the style of …", "like …", "… as a reference": a video that is named so is to be followed, and not to be cut. */
export const isExampleBetween = (before: string, after: string): boolean =>
  BEFORE.test(before) || AFTER.test(after)
