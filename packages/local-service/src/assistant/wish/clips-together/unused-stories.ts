const NOT = String.raw`(?:have|has|are|is|were|was|did)(?:n['’]?t| not)(?: been)?`
/** "From the ones we haven't used", "of stories that aren't in yet" */
const UNUSED = new RegExp(
  String.raw`,? (?:from|of|out of|with|using) (?:the )?(?:(?:ones|stories|moments|parts|people|rest)(?: (?:that|which|who))?|what) (?:(?:we|i|you) )?(?:${NOT}|never) (?:use[sd]?|show[ns]?|in|there|made|had|taken)\b(?: (?:there|it|yet|so far|before|until now|already))*`,
  'iu',
)
const TEASERS =
  /\b(?<count>two|three|four|five|\d+) (?<short>(?:(?:short|little|quick|new) )*)(?:teasers|trailers)\b/iu

/**
 * "Two short teasers, 10 seconds each, from stories that we haven't used yet" are short new clips: each tells another story,
 * and new clips show none that is there.
 */
export function withUnusedTold(text: string): string {
  const left = text.replace(UNUSED, '')
  return left === text ? text : left.replace(TEASERS, '$<count> more clips')
}
