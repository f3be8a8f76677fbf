/** A name that somebody gives to a clip, and the words that tell which: "it" may be any. */
export type GivenName = { clip: string; name: string }

const NUMBERED = String.raw`(?:the )?(?:first|second|third|fourth|fifth|sixth|last|new|other)(?: (?:one|clip|video))?|(?:clip|video|number) \d+`
const TOLD = String.raw`(?:the|my|that) (?:[\p{L}\d'’-]+ ){1,4}?(?:one|clip|video|summary)(?: (?:about|with) [\p{L}'’ -]+?)?`
const CLIP = String.raw`(?:${NUMBERED}|${TOLD}|["“„«][^"”»\n]+["”»]|(?:it|this|that)(?: one| clip| video)?)`

const QUOTED = String.raw`["“„«]([^"”“»\n]+)["”“»]|(?<!\w)['‘]([^\n]+?)['’](?!\w)`
/** What goes on behind a name is said of something else. */
const GOING_ON = String.raw`(?:,|,? (?:and|but|then|plus))\s+(?:please |also |then |just )?(?:${NUMBERED}|(?:make|cut|drop|delete|remove|add|put|keep|give|start|begin|end|finish|stop|shorten|let|take|bring|swap|change|leave|lose|call|rename|can|could|i|we|it|one|another|two|three|the|with|without|square|vertical|wide|upright)\b)`
const BEHIND = String.raw`(?=,?\s*(?:\b(?:pls|please|thanks|thx|thank you|instead|ok)\b\W*)*(?:$|[.!?;](?:\s|$)|\n)|${GOING_ON})`
// No title is longer, and a long message must not be searched for one without end.
const LARGE = String.raw`(\p{Lu}[^\n]{0,200}?)${BEHIND}`
const ANY = String.raw`([\p{L}\d][^\n]{0,200}?)${BEHIND}`

/** "The bit where they call it a day" gives no name, and neither does "and they call him Tim". */
const ORDERING = String.raw`(?<=^|[.!?;:,–—\n]\s*|\b(?:and|then|but|just|please|pls|now|you|lets|let['’]s|also|to)\s+)`
const CALLING = new RegExp(
  String.raw`${ORDERING}(?:call|(?:re)?name|(?:re)?title) (${CLIP})(?:\s*(?:[:=]|\b(?:to|as|into)\b))?\s+(?:${QUOTED}|${ANY})`,
  'giu',
)
const TITLED = new RegExp(
  String.raw`(?:[^.!?;,:\n]{0,80}?)\btitle\b(?: (?:of|for) ${CLIP})?(?: (?:should|could|can|must))?\s*(?:[:=,]|\b(?:be|to)\b|(?<=\bgive\b[^.!?\n]{0,80}) )\s*(?:${QUOTED}|${LARGE})`,
  'gu',
)
const AND_SO = new RegExp(
  String.raw`(?:,|,? and) ((?:${NUMBERED}|${TOLD}))(?: to)? (?:${QUOTED}|${LARGE})`,
  'uy',
)
const IDIOM = /^(?:a day|quits|off|out|up|done|even|good)\W*$/i
/** "The first one needs a better title, call it …" */
const OF_TITLE = /[^.!?;,:\n]*\btitles?\b[^.!?;,:\n]*[,:]?\s*(?:(?:and|so|just)\s+)?$/i
const ASKING =
  /\b(?:(?:can|could|would|will) you|i['’]?d (?:like|love)(?: you)? to|i (?:want|need)(?: you)? to|let['’]?s|please)\s*(?:(?:please|just|also)\s*)?$/i
const JOINED = /(?:,|\s)*(?:\b(?:and|then|but)\s*)?$/i
const A_CLIP = new RegExp(CLIP, 'iu')

const nameIn = (found: string[]): string => found.find(Boolean)!.trim()

/** The names that a message gives to clips, and all else that it says */
export function namesGivenIn(text: string): { given: GivenName[]; rest: string } {
  const given: GivenName[] = []
  let rest = text
  const take = (start: number, end: number): void => {
    const before = rest.slice(0, start).replace(ASKING, '').replace(JOINED, '')
    const behind = rest
      .slice(end)
      .replace(before ? /^\s*,\s*/ : /^[\s.,;:!?]*(?:(?:and|then|but)\s)?/i, ' ')
    rest = `${before}${behind}`
  }
  for (const match of [...text.matchAll(CALLING)].toReversed()) {
    const [all, clip = '', ...names] = match
    const name = nameIn(names)
    if (IDIOM.test(name)) continue
    let end = match.index + all.length
    const others: GivenName[] = []
    for (;;) {
      AND_SO.lastIndex = end
      const next = AND_SO.exec(text)
      if (!next) break
      others.push({ clip: next[1]!, name: nameIn(next.slice(2)) })
      end += next[0].length
    }
    const [why = ''] = OF_TITLE.exec(text.slice(0, match.index)) ?? []
    const [meant = clip] = /^(?:it|this|that)\b/i.test(clip) ? (A_CLIP.exec(why) ?? []) : []
    given.unshift({ clip: meant, name }, ...others)
    take(match.index - why.length, end)
  }
  if (given.length > 0) return { given, rest: rest.trim() }
  for (const match of [...text.matchAll(TITLED)].toReversed()) {
    const [clip = 'it'] = A_CLIP.exec(match[0].split(/["“„«]/)[0]!) ?? []
    given.unshift({ clip, name: nameIn(match.slice(1)) })
    take(match.index, match.index + match[0].length)
  }
  return { given, rest: rest.trim() }
}
